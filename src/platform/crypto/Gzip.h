#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace Gzip {

std::string Compress(std::string_view data);

// Returns nothing unless the data are whole gzip streams with at most `limit` bytes of content. Without a limit, a few
// kilobytes could fill the memory.
std::optional<std::string> Decompress(std::string_view data, size_t limit);

} // namespace Gzip
