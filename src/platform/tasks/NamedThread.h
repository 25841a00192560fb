#pragma once

#include <functional>
#include <string>
#include <thread>

// Starts a thread that debuggers show under `name`, or its first 15 bytes.
std::thread StartNamedThread(std::string name, std::function<void()> work);
