#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Fills a text that counts something: "Ends in {0:day;days}" becomes "Ends in 1 day" or "Ends in 3 days". A plain {0} is
// filled with the number alone.
std::string FillPlural(std::string_view format, int64_t amount);
