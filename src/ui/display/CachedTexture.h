#pragma once

#include <memory>
#include <string>

class Texture;

// A remote picture that was loaded, and its key in the cache.
struct CachedTexture {
    std::shared_ptr<const Texture> m_texture;
    std::string m_cacheKey;
};
