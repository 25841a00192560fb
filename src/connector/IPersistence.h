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

// A store of objects by key. It hands out the very object that was put, not a copy: a change in place is seen by
// everybody at once, and kept for the next run when the object is put again.
class IPersistence {
public:
    virtual ~IPersistence() = default;

    // The fallback when there is none, or none that can be read. Null for a stored null. Throws when the object in
    // memory is of another type.
    template <class T>
    std::shared_ptr<T> Get(std::string_view key, std::shared_ptr<T> fallback = nullptr);
    // False while the disk takes nothing: it is kept in memory then, and written as soon as there is room.
    template <class T>
    bool Put(std::string_view key, std::shared_ptr<T> value)
    {
        return PutObject(key, Wrap(std::move(value)));
    }
    // Throws instead. The object is kept all the same.
    template <class T>
    void PutWithException(std::string_view key, std::shared_ptr<T> value)
    {
        if (!Put(key, std::move(value))) throw std::runtime_error("can't store " + std::string(key));
    }
    virtual bool Remove(std::string_view key) = 0;
    virtual bool Contains(std::string_view key) const = 0;
    virtual std::vector<std::string> Keys() const = 0;

    // Whether the disk refuses what was put.
    virtual bool IsStuck() const { return false; }
    // Whether something is still on its way to the disk.
    virtual bool IsBusy() const { return false; }
    virtual void TryAgain() {}

protected:
    struct Object {
        // Set for records that know their class: they can be read as any of their base classes.
        std::shared_ptr<AnyRecord> record;
        std::shared_ptr<void> other;
        std::type_index type = typeid(void);
        std::function<std::string()> write;
    };

    virtual bool PutObject(std::string_view key, Object object) = 0;
    // Null without one. `read` makes it from its stored text, and throws when it can't.
    virtual const Object* GetObject(std::string_view key, const std::function<Object(std::string_view)>& read) = 0;

private:
    template <class T>
    static Object Wrap(std::shared_ptr<T> value)
    {
        Object object;
        object.write = [value] { return WriteJson(value); };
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
    if (!object->record && !object->other) return nullptr;
    if constexpr (std::derived_from<T, AnyRecord>) {
        if (auto record = std::dynamic_pointer_cast<T>(object->record)) return record;
    } else if (object->type == typeid(T)) {
        return std::static_pointer_cast<T>(object->other);
    }
    throw std::logic_error("what is stored as " + std::string(key) + " is of another type");
}

} // namespace OstrelConnector
