#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// A read-only place in a parsed JSON document. Cheap to copy; every copy keeps the whole document alive. Reading a
// member or element that isn't there gives a value that reads as null, so that paths can be followed without checks.
class JsonValue {
public:
    // Nesting deeper than this is refused: no data of the game comes near it.
    static constexpr int DepthLimit = 100;

    // Empty when the text isn't JSON; the error then tells the line and column.
    static std::optional<JsonValue> Parse(std::string_view text, std::string* error = nullptr);

    JsonValue() = default;

    // False for a member or element that the document doesn't have. A null that it has does exist.
    bool Exists() const { return m_document != nullptr; }
    bool IsNull() const;
    bool IsObject() const;
    bool IsArray() const;
    bool IsText() const;
    bool IsBool() const;
    bool IsNumber() const;
    bool IsInteger() const;

    // Of an array or an object, in the document's order.
    size_t Size() const;
    JsonValue operator[](size_t index) const;
    std::string_view Name(size_t index) const;

    // The last of several members of the same name.
    JsonValue operator[](std::string_view name) const;
    bool Has(std::string_view name) const { return (*this)[name].Exists(); }

    // The fallback stands for any other kind, and for numbers that don't fit. Texts live as long as the document.
    std::string_view AsText(std::string_view fallback = {}) const;
    double AsNumber(double fallback = 0) const;
    int64_t AsInteger(int64_t fallback = 0) const;
    uint64_t AsUnsigned(uint64_t fallback = 0) const;
    bool AsBool(bool fallback = false) const;

    // Where in the document this is, for messages: "children[2].components[0].m_duration".
    std::string Place() const;

private:
    struct Node;
    struct Document;
    class Builder;

    JsonValue(std::shared_ptr<const Document> document, uint32_t node) : m_document(std::move(document)), m_node(node)
    {
    }
    const Node& Get() const;
    JsonValue Child(uint32_t node) const { return {m_document, node}; }

    std::shared_ptr<const Document> m_document;
    uint32_t m_node = 0;
};

// Thrown for a value that its reader can't use. The message starts with the value's place.
class JsonError : public std::runtime_error {
public:
    JsonError(const JsonValue& value, std::string_view fault);
};
