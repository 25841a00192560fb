#pragma once

#include "platform/objects/WorldValue.h"

#include <memory>
#include <utility>

// Base of services that only some devices have. Until the program sets a real one with `Use`, `Current` returns one
// that does nothing, so callers needn't check.
template <class Service>
class DeviceService {
public:
    static Service& Current()
    {
        if (!*s_current) *s_current = std::make_shared<Service>();
        return **s_current;
    }
    static void Use(std::shared_ptr<Service> service) { *s_current = std::move(service); }

    virtual ~DeviceService() = default;

private:
    static inline const WorldValue<std::shared_ptr<Service>> s_current;
};
