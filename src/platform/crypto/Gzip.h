#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace Gzip {

std::string Compress(std::string_view data);

// Empty for anything but whole gzip streams, and when more than `limit` bytes come out: a few kilobytes can claim
// gigabytes.
std::optional<std::string> Decompress(std::string_view data, size_t limit);

} // namespace Gzip
