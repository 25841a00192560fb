/*
 * Evaluates the expression text while parsing it, without building a tree: Reader consumes the
 * text from the left, and each reading method returns the value of what it has consumed. ReadSum
 * calls ReadProduct, which calls ReadOperand, which returns to ReadSum for parentheses, Min and
 * Max, so that * binds tighter than +. A syntax error or an overflow of whole numbers is thrown as
 * a runtime_error, which EvaluateSeconds turns into a logged empty result.
 */
#include "realtime/connection/Expression.h"

#include "platform/log/Debug.h"

#include <charconv>
#include <cmath>
#include <functional>
#include <limits>
#include <stdexcept>
#include <type_traits>

namespace OstrelRTP::Expression {
namespace {

constexpr int MaxNesting = 50;

// Throws for values outside the range. The comparison is negated so that NaN, for which both tests
// are false, throws as well. A fraction is cut off, not rounded, so callers that want rounding do
// it first.
int32_t ToInt32(double value)
{
    if (!(value >= std::numeric_limits<int32_t>::min() && value <= std::numeric_limits<int32_t>::max()))
        throw std::runtime_error("a number is too large");
    return static_cast<int32_t>(value);
}

// The result has the wider type of the two. Whole numbers are combined as doubles, so that an overflow is noticed.
template <class Operation>
Value Combine(const Value& left, const Value& right, Operation operation)
{
    return std::visit(
        [&](auto a, auto b) -> Value {
            using Wider = std::common_type_t<decltype(a), decltype(b)>;
            // An int with a float gives a float, and a double on either side gives a double. Only
            // int with int is checked for overflow: 50000 * 50000 is 2500000000 as a double, and
            // ToInt32 throws.
            if constexpr (std::is_same_v<Wider, int32_t>)
                return ToInt32(operation(static_cast<double>(a), static_cast<double>(b)));
            else
                return static_cast<Wider>(operation(static_cast<Wider>(a), static_cast<Wider>(b)));
        },
        left, right);
}

// Converts the value to the type of `model`.
Value ConvertLike(const Value& model, const Value& value)
{
    return std::visit(
        [](auto like, auto from) -> Value {
            if constexpr (std::is_same_v<decltype(like), int32_t>)
                return ToInt32(std::nearbyint(static_cast<double>(from))); // halves to even
            else
                return static_cast<decltype(like)>(from);
        },
        model, value);
}

// Rounds halves to even.
double RoundToHundredths(double value) { return std::nearbyint(value * 100) / 100; }

// Good for one ReadAll: the text is used up on the way, and after an exception the depth isn't
// wound back.
class Reader {
public:
    Reader(std::string_view text, const Parameters& parameters) : m_text(text), m_parameters(parameters) {}

    Value ReadAll()
    {
        const Value value = ReadSum();
        // Whatever is left behind a complete sum is an error, such as the 2 in "1 2".
        if (Peek() != '\0') Fail();
        return value;
    }

private:
    Value ReadSum()
    {
        // Limits the recursion, so that deeply nested text throws instead of exhausting the stack.
        // The outermost sum counts too, which leaves 49 levels for parentheses, Min and Max.
        if (++m_depth > MaxNesting) Fail();
        Value sum = ReadProduct();
        while (Accept('+'))
            sum = Combine(sum, ReadProduct(), std::plus<>());
        --m_depth;
        return sum;
    }

    Value ReadProduct()
    {
        Value product = ReadOperand();
        while (Accept('*'))
            product = Combine(product, ReadOperand(), std::multiplies<>());
        return product;
    }

    Value ReadOperand()
    {
        if (Accept('(')) {
            const Value value = ReadSum();
            Expect(')');
            return value;
        }
        if (Accept('[')) return ReadParameter();
        if (AcceptWord("Min")) return ReadMinOrMax(std::less<>());
        if (AcceptWord("Max")) return ReadMinOrMax(std::greater<>());
        return ReadNumber();
    }

    // The opening bracket is already consumed. The name is everything up to the next closing
    // bracket, spaces included, and an unknown name throws.
    Value ReadParameter()
    {
        const size_t end = m_text.find(']');
        if (end == std::string_view::npos) Fail();
        const auto found = m_parameters.find(m_text.substr(0, end));
        if (found == m_parameters.end()) Fail();
        m_text.remove_prefix(end + 1);
        return found->second;
    }

    // The first argument decides the type of the result: Max(1, 2.5) turns 2.5 into the int 2 and
    // returns it, while Max(2.5, 1) returns the double 2.5. If both are equal, the first is
    // returned.
    template <class Order>
    Value ReadMinOrMax(Order isSecondBetter)
    {
        Expect('(');
        const Value first = ReadSum();
        Expect(',');
        const Value second = ConvertLike(first, ReadSum()); // only values of the same type can be compared
        Expect(')');
        return isSecondBetter(second, first) ? second : first;
    }

    // A dot makes the number a double, even in "3.0". There are no signs: for "-1", or where an
    // operand is missing, no digits are found, and Parse fails on the empty text.
    Value ReadNumber()
    {
        Peek(); // skips spaces
        const size_t length = std::min(m_text.find_first_not_of("0123456789."), m_text.size());
        const std::string_view digits = m_text.substr(0, length);
        m_text.remove_prefix(length);
        if (digits.find('.') == std::string_view::npos) return Parse<int32_t>(digits);
        return Parse<double>(digits);
    }

    template <class Number>
    Value Parse(std::string_view digits)
    {
        Number number{};
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
        // The number must use up all of its characters: in "1.2.3" the conversion stops at the
        // second dot, and this fails. Whole numbers beyond 32 bits fail through the error code.
        if (error != std::errc() || end != digits.data() + digits.size()) Fail();
        return number;
    }

    // Skips spaces, and returns the character behind them without reading it, or 0 at the end.
    char Peek()
    {
        while (!m_text.empty() && m_text.front() == ' ')
            m_text.remove_prefix(1);
        return m_text.empty() ? '\0' : m_text.front();
    }
    bool Accept(char expected)
    {
        if (Peek() != expected) return false;
        m_text.remove_prefix(1);
        return true;
    }
    bool AcceptWord(std::string_view word)
    {
        Peek(); // skips spaces
        if (!m_text.starts_with(word)) return false;
        m_text.remove_prefix(word.size());
        return true;
    }
    void Expect(char expected)
    {
        if (!Accept(expected)) Fail();
    }
    [[noreturn]] void Fail() const
    {
        throw std::runtime_error("the expression can't be read from here on: '" + std::string(m_text) + "'");
    }

    // The part that isn't consumed yet. It is a view, so the caller's text must stay alive while
    // reading.
    std::string_view m_text;
    const Parameters& m_parameters;
    int m_depth = 0;
};

} // namespace

Value Evaluate(std::string_view text, const Parameters& parameters) { return Reader(text, parameters).ReadAll(); }

std::optional<float> EvaluateSeconds(const std::optional<std::string>& text, const Parameters& parameters)
{
    if (!text) return {};
    try {
        const Value result = Evaluate(*text, parameters);
        if (const auto* whole = std::get_if<int32_t>(&result)) return static_cast<float>(*whole);
        if (const auto* number = std::get_if<double>(&result)) {
            // Called only for its check; the converted value is dropped so that the decimals
            // survive. Then 0.375 becomes 0.38.
            ToInt32(*number); // throws if it is too large
            return static_cast<float>(RoundToHundredths(*number));
        }
        throw std::runtime_error("could not handle result, not double or int"); // a float, such as "[L]" alone
    } catch (const std::runtime_error& error) {
        Debug::LogException(error);
        return {};
    }
}

Value LatencyParameter(int milliseconds)
{
    // For example, 125 ms are 0.125 s, which is rounded to the even 0.12.
    return static_cast<float>(RoundToHundredths(static_cast<float>(milliseconds) / 1000));
}

} // namespace OstrelRTP::Expression
