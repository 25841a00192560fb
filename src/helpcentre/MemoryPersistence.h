#pragma once

#include <any>
#include <map>
#include <string>
#include <utility>

namespace ZelCenterTool {

// Keeps values by name until the game ends.
class MemoryPersistence {
public:
    // Returns null if no value of that name and type is kept.
    template <class T>
    const T* Get(const std::string& name) const
    {
        const auto found = _memcache.find(name);
        return found == _memcache.end() ? nullptr : std::any_cast<T>(&found->second);
    }
    template <class T>
    void Put(const std::string& name, T value)
    {
        _memcache[name] = std::move(value);
    }

private:
    std::map<std::string, std::any> _memcache;
};

} // namespace ZelCenterTool
