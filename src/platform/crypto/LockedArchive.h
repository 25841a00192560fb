#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Makes a ZIP archive of files (name and content) that only a password opens. The contents are encrypted with AES-256,
// as the usual programs can read it; the names and sizes aren't encrypted.
std::string LockArchive(const std::vector<std::pair<std::string, std::string>>& files, std::string_view password);
