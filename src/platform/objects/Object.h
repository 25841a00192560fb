#pragma once

#include <cstdint>

class Object;

// Tells the holders of references whether an object is still there. Lives as long as the last of them.
struct LifeRecord {
    Object* object;         // null once it is destroyed
    Object* copy = nullptr; // while its tree is being copied
    uint32_t holders = 1;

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
    Object(const Object&) {}
    Object& operator=(const Object&) { return *this; }
    virtual ~Object()
    {
        EndLife();
        if (m_life) m_life->Release();
    }

    // A destroyed object may stay in memory for a while.
    bool IsDestroyed() const { return m_destroyed; }

    // Whether any `Ref` or `Event` has ever referred to it.
    bool HasLifeRecord() const { return m_life != nullptr; }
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
