#pragma once

#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

// Base of the long-lived components of which one instance lives in the loaded scenes.
template <class T>
class Singleton : public Component {
public:
    // The first one found on an active object; null while there is none. Never makes one.
    static T* Instance()
    {
        Ref<T>& instance = *s_instance;
        if (!instance) instance = Scenes::FindComponent<T>();
        return instance.Get();
    }

protected:
    // Classes with hooks of their own call these first.
    void OnWake() override { Instance(); }
    void OnStart() override { Instance(); }

private:
    static inline const WorldValue<Ref<T>> s_instance;
};
