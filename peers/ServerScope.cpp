#include "peers/ServerScope.h"

#include "platform/objects/Time.h"
#include "platform/objects/World.h"

#include <utility>

namespace {

thread_local World* s_asking = nullptr;

World* FindAsking() { return World::HasCurrent() ? &World::Current() : s_asking; }

} // namespace

ServerScope::ServerScope() : m_previous(std::exchange(s_asking, FindAsking())) {}
ServerScope::~ServerScope() { s_asking = m_previous; }

int64_t ServerScope::UtcNow()
{
    World* const asking = FindAsking();
    const World::Scope scope(asking ? *asking : World::Current());
    return Time::UtcNow();
}
