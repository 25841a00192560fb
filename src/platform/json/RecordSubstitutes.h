#pragma once

#include "platform/json/JsonWriter.h"

#include <concepts>
#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <typeindex>
#include <utility>

// Base of the records that are held by a pointer to their base, but written and read as their own class.
struct AnyRecord {
    virtual ~AnyRecord() = default;
    virtual std::string_view GetRecordName() const = 0;
    virtual void WriteRecord(JsonWriter& json) const = 0;
    virtual void ReadRecord(const JsonValue& json) = 0;

    // Does nothing, as `AnyRecord` has no fields. Derived records call the `VisitFields` of their base.
    template <typename Self, typename Visitor>
    static void VisitFields(Self&, Visitor&&)
    {
    }
};

// Says which classes are created when pointers to their bases are read from JSON: the connector declares a `User`, and
// the game has it read as a user class of its own. A thread uses the substitutes while a `Scope` with them exists on
// it, but not for the elements of lists.
class RecordSubstitutes {
public:
    template <std::derived_from<AnyRecord> From, std::derived_from<From> To>
    void Add()
    {
        m_makers[typeid(From)] = [] { return std::make_shared<To>(); };
    }
    bool Has(std::type_index type) const { return m_makers.contains(type); }

    template <std::derived_from<AnyRecord> T>
    static std::shared_ptr<T> Make()
    {
        if (s_current)
            if (const auto found = s_current->m_makers.find(typeid(T)); found != s_current->m_makers.end())
                return std::static_pointer_cast<T>(found->second());
        return std::make_shared<T>();
    }

    class Scope {
    public:
        // With null, no substitutes are used.
        explicit Scope(const RecordSubstitutes* substitutes) : m_previous(std::exchange(s_current, substitutes)) {}
        ~Scope() { s_current = m_previous; }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        const RecordSubstitutes* m_previous;
    };

private:
    // Those of the thread's innermost `Scope`; null: none are used.
    static inline thread_local const RecordSubstitutes* s_current = nullptr;
    std::map<std::type_index, std::function<std::shared_ptr<AnyRecord>()>> m_makers;
};
