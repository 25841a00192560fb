#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A ZIP archive that only opens with a password. The files are encrypted with AES-256, which the usual programs read;
// their names and sizes can be seen by all.
std::string LockArchive(const std::vector<std::pair<std::string, std::string>>& files, std::string_view password);
