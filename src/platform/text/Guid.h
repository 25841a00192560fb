#pragma once

#include <string>

// A new random id as text: 8-4-4-4-12 lower-case hex digits.
std::string NewGuid();
