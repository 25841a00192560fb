#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// A read-only value within a parsed JSON document. Cheap to copy; every copy keeps the whole document alive. A member
// or element that doesn't exist reads as null, so that `json["a"][0]["b"]` needs no checks.
class JsonValue {
public:
    // `Parse` refuses texts that are nested more deeply. The game's data are far below that.
    static constexpr int DepthLimit = 100;

    // Returns nothing if the text isn't valid JSON; `error` then gives the line and column.
    static std::optional<JsonValue> Parse(std::string_view text, std::string* error = nullptr);

    JsonValue() = default;

    // False for a member or element that the document doesn't have; true for one that is null.
    bool Exists() const { return m_document != nullptr; }
    bool IsNull() const;
    bool IsObject() const;
    bool IsArray() const;
    bool IsText() const;
    bool IsBool() const;
    bool IsNumber() const;
    bool IsInteger() const; // a number without a decimal point or exponent; `AsInteger` also reads 2.0

    // The elements of an array, or the members of an object in the document's order.
    size_t Size() const;
    JsonValue operator[](size_t index) const;
    std::string_view Name(size_t index) const;

    // The member of an object; the last one if several have that name.
    JsonValue operator[](std::string_view name) const;
    bool Has(std::string_view name) const { return (*this)[name].Exists(); }

    // These return the fallback if the value is of another kind, or a number that doesn't fit. The text is valid as
    // long as the document exists.
    std::string_view AsText(std::string_view fallback = {}) const;
    double AsNumber(double fallback = 0) const;
    int64_t AsInteger(int64_t fallback = 0) const;
    uint64_t AsUnsigned(uint64_t fallback = 0) const;
    bool AsBool(bool fallback = false) const;

    // The value's path in the document, for error messages: "children[2].components[0].m_duration".
    std::string Path() const;

private:
    struct Node;
    struct Document;
    class Builder;

    JsonValue(std::shared_ptr<const Document> document, uint32_t node) : m_document(std::move(document)), m_node(node)
    {
    }
    const Node& GetNode() const;
    JsonValue Child(uint32_t node) const { return {m_document, node}; }

    std::shared_ptr<const Document> m_document;
    uint32_t m_node = 0;
};

// Thrown for a value that the reading code can't use. The message begins with the value's path.
class JsonError : public std::runtime_error {
public:
    JsonError(const JsonValue& value, std::string_view fault);
};
