/*
 * Puts an amount into a text, with the word for one or for several.
 */
#include "ui/texts/Plural.h"

#include "platform/text/Text.h"

// "{0:day;days} left" becomes "1 day left" for 1 and "3 days left" for 3.
std::string FillPlural(std::string_view format, int64_t amount)
{
    constexpr std::string_view Opening = "{0:";

    const std::string number = std::to_string(amount);
    const size_t begin = format.find(Opening), middle = format.find(';', begin), end = format.find('}', begin);
    // `middle >= end` also catches a missing semicolon, where `middle` is `npos`.
    if (begin == format.npos || middle >= end || end == format.npos) return FillText(format, {number});
    const size_t one = begin + Opening.size();
    const std::string_view word =
        amount == 1 ? format.substr(one, middle - one) : format.substr(middle + 1, end - middle - 1);
    return std::string(format.substr(0, begin)) + number + " " + std::string(word) +
           FillPlural(format.substr(end + 1), amount);
}
