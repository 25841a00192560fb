#pragma once

#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

// Base of long-lived components that exist only once in a world's loaded scenes.
template <class T>
class Singleton : public Component {
public:
    // Returns the first component of this class on an active object, and the same one from then on until it is
    // destroyed. Never creates one: returns null if there is none.
    static T* Instance()
    {
        Ref<T>& instance = *s_instance;
        if (!instance) instance = Scenes::FindComponent<T>();
        return instance.Get();
    }

protected:
    // `Instance` remembers what it finds, so a component that wakes later doesn't take the place of the first. A
    // derived class that overrides one of these hooks must first call the one here.
    void OnWake() override { Instance(); }
    void OnStart() override { Instance(); }

private:
    static inline const WorldValue<Ref<T>> s_instance;
};
