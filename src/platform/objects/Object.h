#pragma once

#include <cstdint>

class Object;

// Tells all references to an object whether it still exists. Deletes itself with its last holder.
struct LifeRecord {
    Object* object;         // null once the object is destroyed
    Object* copy = nullptr; // the object's copy, only while a tree of objects is being copied
    uint32_t holders = 1;   // the object itself is the first

    void Hold() { ++holders; }
    void Release()
    {
        if (--holders == 0) delete this;
    }
};

// Base of everything that a `Ref` can refer to or that can subscribe to an `Event`. Main thread only.
class Object {
public:
    Object() = default;
    Object(const Object&) {} // a copy is another object: no `Ref` to the original refers to it
    Object& operator=(const Object&) { return *this; }
    virtual ~Object()
    {
        EndLife();
        if (m_life) m_life->Release();
    }

    // A destroyed scene object or component stays in memory until the end of the frame.
    bool IsDestroyed() const { return m_destroyed; }

    // Whether any `Ref` or `Event` has ever referred to the object.
    bool HasLifeRecord() const { return m_life != nullptr; }
    // Creates the record at the first call.
    LifeRecord* Life() const
    {
        if (!m_life) m_life = new LifeRecord{m_destroyed ? nullptr : const_cast<Object*>(this)};
        return m_life;
    }

protected:
    // From here on every `Ref` to this object is empty and no event reaches it.
    void EndLife()
    {
        m_destroyed = true;
        if (m_life) m_life->object = nullptr;
    }

private:
    mutable LifeRecord* m_life = nullptr;
    bool m_destroyed = false;
};
