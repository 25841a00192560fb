#pragma once

#include "platform/json/Record.h"

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace OstrelConnector {

// A store of objects by key. `Get` returns the object that was put, not a copy: whoever holds it sees each change at
// once, but a later run of the game sees it only if the object has been put again.
class IPersistence {
public:
    virtual ~IPersistence() = default;

    // Returns `fallback` if nothing is stored, or nothing that can be read, but null if null was stored. Throws if the
    // object in memory is of another type.
    template <class T>
    std::shared_ptr<T> Get(std::string_view key, std::shared_ptr<T> fallback = nullptr);
    // Returns false if the object can't be written, for instance to a full disk. It is kept in memory all the same, and
    // written later.
    template <class T>
    bool Put(std::string_view key, std::shared_ptr<T> value)
    {
        return PutObject(key, Wrap(std::move(value)));
    }
    // Like `Put`, but throws if the object can't be written.
    template <class T>
    void PutWithException(std::string_view key, std::shared_ptr<T> value)
    {
        if (!Put(key, std::move(value))) throw std::runtime_error("can't store " + std::string(key));
    }
    virtual bool Remove(std::string_view key) = 0;
    virtual bool Contains(std::string_view key) const = 0;
    virtual std::vector<std::string> Keys() const = 0;

    // Whether the last attempt to write has failed for some object.
    virtual bool IsStuck() const { return false; }
    // Whether an object is still being written.
    virtual bool IsBusy() const { return false; }
    virtual void RetryWrites() {}

protected:
    struct Object {
        // Set for records that know their class: they can be read as any of their base classes.
        std::shared_ptr<AnyRecord> record;
        std::shared_ptr<void> other; // set for all other values, which can only be read as the very same `type`
        std::type_index type = typeid(void);
        std::function<std::string()> toJson;
    };

    virtual bool PutObject(std::string_view key, Object object) = 0;
    // Returns null if there is no object for the key. `read` makes the object from its stored text, and throws if it
    // can't.
    virtual const Object* GetObject(std::string_view key, const std::function<Object(std::string_view)>& read) = 0;

private:
    template <class T>
    static Object Wrap(std::shared_ptr<T> value)
    {
        Object object;
        object.toJson = [value] { return WriteJson(value); };
        if constexpr (std::derived_from<T, AnyRecord>)
            object.record = std::move(value);
        else
            object.other = std::move(value);
        object.type = typeid(T);
        return object;
    }
};

template <class T>
std::shared_ptr<T> IPersistence::Get(std::string_view key, std::shared_ptr<T> fallback)
{
    const Object* object = GetObject(key, [](std::string_view text) {
        std::string error;
        auto value = ReadJson<std::shared_ptr<T>>(text, &error);
        if (!value) throw std::runtime_error(error);
        return Wrap(std::move(*value));
    });
    if (!object) return fallback;
    if (!object->record && !object->other) return nullptr; // null was stored
    if constexpr (std::derived_from<T, AnyRecord>) {
        if (auto record = std::dynamic_pointer_cast<T>(object->record)) return record;
    } else if (object->type == typeid(T)) {
        return std::static_pointer_cast<T>(object->other);
    }
    throw std::logic_error("what is stored as " + std::string(key) + " is of another type");
}

} // namespace OstrelConnector
