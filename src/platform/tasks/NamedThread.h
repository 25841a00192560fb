#pragma once

#include <functional>
#include <string>
#include <thread>

// A thread that debuggers show under its name, or what of it fits.
std::thread StartNamedThread(std::string name, std::function<void()> work);
