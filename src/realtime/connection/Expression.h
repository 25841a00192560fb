#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace OstrelRTP {

// Arithmetic of the kind "Max(5, [L] * 4) + ([T] * 5)": numbers, parameters in brackets, +, *, parentheses, Min and
// Max. Whole numbers stay whole. Min and Max give the type of their first argument and round the second to it.
namespace Expression {

using Value = std::variant<int32_t, float, double>;
using Parameters = std::map<std::string, Value, std::less<>>;

// Throws when the text can't be evaluated.
Value Evaluate(std::string_view text, const Parameters& parameters);

// A time in seconds. Empty, with the reason in the log, when there is no expression or it gives no whole or double
// number.
std::optional<float> EvaluateSeconds(const std::optional<std::string>& text, const Parameters& parameters);

// Milliseconds as the parameter L: seconds with two decimals.
Value LatencyParameter(int milliseconds);

} // namespace Expression
} // namespace OstrelRTP
