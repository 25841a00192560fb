#pragma once

#include <functional>
#include <string>
#include <thread>

// Starts a thread that debuggers show under that name, shortened if it is too long for the system.
std::thread StartNamedThread(std::string name, std::function<void()> work);
