#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace OstrelRTP {

// Arithmetic of the kind "Max(5, [L] * 4) + ([T] * 5)": numbers, parameters in brackets, +, *, parentheses, Min and
// Max. Whole numbers stay whole. Min and Max convert their second argument to the type of the first, and may round it.
namespace Expression {

using Value = std::variant<int32_t, float, double>;
using Parameters = std::map<std::string, Value, std::less<>>;

// Throws if the text can't be evaluated.
Value Evaluate(std::string_view text, const Parameters& parameters);

// Evaluates a time in seconds. Returns nothing if there is no text. Also returns nothing, and logs why, if the text
// can't be evaluated or gives neither an int nor a double.
std::optional<float> EvaluateSeconds(const std::optional<std::string>& text, const Parameters& parameters);

// Converts milliseconds to the parameter L, which is in seconds with two decimals.
Value LatencyParameter(int milliseconds);

} // namespace Expression
} // namespace OstrelRTP
