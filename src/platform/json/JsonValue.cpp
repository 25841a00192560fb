#include "platform/json/JsonValue.h"

#include <nlohmann/json.hpp>

#include <cmath>
#include <limits>
#include <vector>

namespace {

// `Unsigned` are only those integers that are too large for an int64_t.
enum class Kind : uint8_t { Null, Bool, Integer, Unsigned, Number, Text, Array, Object };

constexpr double TwoTo63 = 9223372036854775808.0;

} // namespace

struct JsonValue::Node {
    struct Slice {
        uint32_t start;
        uint32_t size;
    };

    Kind kind = Kind::Null;
    uint32_t parent = 0;
    Slice name = {}; // of a member, in the document's texts
    union {
        bool truth;
        int64_t integer = 0;
        uint64_t unsignedInteger;
        double number;
        Slice slice; // a text in the document's texts, or the children of an array or object
    };
};

// All nodes of a document in a few flat lists: that takes few allocations, and little memory is touched while reading.
struct JsonValue::Document {
    std::vector<Node> nodes;        // the root first
    std::vector<uint32_t> children; // indices of nodes; those of one array or object stand together
    std::string texts;              // all names and texts, one after the other

    std::string_view Text(Node::Slice slice) const { return std::string_view(texts).substr(slice.start, slice.size); }
};

// Fills a document with the values that nlohmann's parser reports one by one.
class JsonValue::Builder : public nlohmann::json_sax<nlohmann::ordered_json> {
public:
    explicit Builder(Document& document) : m_document(document) {}

    const std::string& Error() const { return m_error; }

    bool null() override { return Add(Kind::Null, {}); }
    bool boolean(bool value) override { return Add(Kind::Bool, {.truth = value}); }
    bool number_integer(number_integer_t value) override { return Add(Kind::Integer, {.integer = value}); }
    bool number_unsigned(number_unsigned_t value) override
    {
        if (value > static_cast<uint64_t>(std::numeric_limits<int64_t>::max()))
            return Add(Kind::Unsigned, {.unsignedInteger = value});
        return Add(Kind::Integer, {.integer = static_cast<int64_t>(value)});
    }
    bool number_float(number_float_t value, const string_t&) override { return Add(Kind::Number, {.number = value}); }
    bool string(string_t& value) override { return Add(Kind::Text, {.slice = AddText(value)}); }
    bool binary(binary_t&) override { return false; } // JSON texts have none
    bool start_object(size_t) override { return Open(Kind::Object); }
    bool start_array(size_t) override { return Open(Kind::Array); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool key(string_t& value) override
    {
        m_name = AddText(value);
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& exception) override
    {
        // The message is "[json.exception.parse_error.101] parse error at line 1, column 2: …; last read: '"secret'".
        // The part after "last read" is cut off, as it may be a password and errors are logged.
        std::string_view message = exception.what();
        message = message.substr(message.find("] ") + 2);
        m_error = message.substr(0, message.find("; last read: "));
        return false;
    }

private:
    union Content { // the value of a new node
        bool truth;
        int64_t integer = 0;
        uint64_t unsignedInteger;
        double number;
        Node::Slice slice;
    };
    struct Container { // an array or object whose end hasn't been read yet
        uint32_t node;
        std::vector<uint32_t> children;
    };

    bool Add(Kind kind, Content content)
    {
        Node node;
        node.kind = kind;
        node.name = std::exchange(m_name, {});
        switch (kind) {
        case Kind::Bool:
            node.truth = content.truth;
            break;
        case Kind::Number:
            node.number = content.number;
            break;
        case Kind::Text:
            node.slice = content.slice;
            break;
        case Kind::Unsigned:
            node.unsignedInteger = content.unsignedInteger;
            break;
        default: // an integer; 0 for null, and for an array or object, whose children `Close` sets
            node.integer = content.integer;
            break;
        }
        if (m_depth > 0) {
            node.parent = m_open[m_depth - 1].node;
            m_open[m_depth - 1].children.push_back(static_cast<uint32_t>(m_document.nodes.size()));
        }
        m_document.nodes.push_back(node);
        return true;
    }

    bool Open(Kind kind)
    {
        if (m_depth == DepthLimit) {
            m_error = "nested too deeply";
            return false;
        }
        Add(kind, {});
        if (m_depth == m_open.size()) m_open.emplace_back();
        m_open[m_depth].node = static_cast<uint32_t>(m_document.nodes.size() - 1);
        m_open[m_depth].children.clear();
        ++m_depth;
        return true;
    }

    bool Close()
    {
        const Container& closed = m_open[--m_depth];
        auto& children = m_document.children;
        m_document.nodes[closed.node].slice = {static_cast<uint32_t>(children.size()),
                                               static_cast<uint32_t>(closed.children.size())};
        children.insert(children.end(), closed.children.begin(), closed.children.end());
        return true;
    }

    Node::Slice AddText(const std::string& text)
    {
        const auto start = static_cast<uint32_t>(m_document.texts.size());
        m_document.texts += text;
        return {start, static_cast<uint32_t>(text.size())};
    }

    Document& m_document;
    std::vector<Container> m_open; // the first m_depth are in use, the others keep their memory for later ones
    size_t m_depth = 0;
    Node::Slice m_name = {}; // of the member whose value comes next
    std::string m_error;
};

std::optional<JsonValue> JsonValue::Parse(std::string_view text, std::string* error)
{
    if (text.size() > std::numeric_limits<uint32_t>::max()) {
        if (error) *error = "too long";
        return {};
    }
    const auto document = std::make_shared<Document>();
    Builder builder(*document);
    if (nlohmann::ordered_json::sax_parse(text.begin(), text.end(), &builder)) return JsonValue(document, 0);
    if (error) *error = builder.Error();
    return {};
}

const JsonValue::Node& JsonValue::GetNode() const
{
    static const Node absent = {};
    return m_document ? m_document->nodes[m_node] : absent;
}

bool JsonValue::IsNull() const { return GetNode().kind == Kind::Null; }
bool JsonValue::IsObject() const { return GetNode().kind == Kind::Object; }
bool JsonValue::IsArray() const { return GetNode().kind == Kind::Array; }
bool JsonValue::IsText() const { return GetNode().kind == Kind::Text; }
bool JsonValue::IsBool() const { return GetNode().kind == Kind::Bool; }
bool JsonValue::IsNumber() const { return IsInteger() || GetNode().kind == Kind::Number; }
bool JsonValue::IsInteger() const { return GetNode().kind == Kind::Integer || GetNode().kind == Kind::Unsigned; }

size_t JsonValue::Size() const { return IsObject() || IsArray() ? GetNode().slice.size : 0; }

JsonValue JsonValue::operator[](size_t index) const
{
    if (index >= Size()) return {};
    return Child(m_document->children[GetNode().slice.start + index]);
}

std::string_view JsonValue::Name(size_t index) const
{
    if (!IsObject() || index >= Size()) return {};
    return m_document->Text(m_document->nodes[m_document->children[GetNode().slice.start + index]].name);
}

JsonValue JsonValue::operator[](std::string_view name) const
{
    if (!IsObject()) return {};
    for (size_t index = Size(); index-- > 0;) // backwards, as the last member of that name counts
        if (Name(index) == name) return (*this)[index];
    return {};
}

std::string_view JsonValue::AsText(std::string_view fallback) const
{
    return IsText() ? m_document->Text(GetNode().slice) : fallback;
}

double JsonValue::AsNumber(double fallback) const
{
    switch (GetNode().kind) {
    case Kind::Integer:
        return static_cast<double>(GetNode().integer);
    case Kind::Unsigned:
        return static_cast<double>(GetNode().unsignedInteger);
    case Kind::Number:
        return GetNode().number;
    default:
        return fallback;
    }
}

int64_t JsonValue::AsInteger(int64_t fallback) const
{
    if (GetNode().kind == Kind::Integer) return GetNode().integer;
    if (GetNode().kind != Kind::Number) return fallback; // also for `Unsigned`, which is too large
    const double number = GetNode().number;
    const bool isInteger = number >= -TwoTo63 && number < TwoTo63 && number == std::floor(number);
    return isInteger ? static_cast<int64_t>(number) : fallback;
}

uint64_t JsonValue::AsUnsigned(uint64_t fallback) const
{
    if (GetNode().kind == Kind::Unsigned) return GetNode().unsignedInteger;
    const int64_t value = AsInteger(-1);
    return value >= 0 ? static_cast<uint64_t>(value) : fallback;
}

bool JsonValue::AsBool(bool fallback) const { return IsBool() ? GetNode().truth : fallback; }

std::string JsonValue::Path() const
{
    constexpr uint32_t Root = 0;
    if (!m_document || m_node == Root) return {};
    const JsonValue parent = Child(GetNode().parent);
    const std::string above = parent.Path();
    if (parent.IsObject()) return above + (above.empty() ? "" : ".") + std::string(m_document->Text(GetNode().name));
    size_t index = 0;
    while (parent[index].m_node != m_node)
        ++index;
    return above + "[" + std::to_string(index) + "]";
}

JsonError::JsonError(const JsonValue& value, std::string_view fault)
    : std::runtime_error((value.Path().empty() ? "" : value.Path() + ": ") + std::string(fault))
{
}
