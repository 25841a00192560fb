/*
 * Remembers, for each thread, the world that was current when a scope began, so that the clock can
 * still read that world's time when none is current.
 */
#include "peers/ServersSide.h"

#include "platform/objects/Time.h"
#include "platform/objects/World.h"

#include <utility>

namespace {

thread_local World* s_asking = nullptr;

World* FindAsking() { return World::HasCurrent() ? &World::Current() : s_asking; }

} // namespace

ServersSide::ServersSide() : m_previous(std::exchange(s_asking, FindAsking())) {}
ServersSide::~ServersSide() { s_asking = m_previous; }

int64_t ServersSide::UtcNow()
{
    World* const asking = FindAsking();
    const World::Scope scope(asking ? *asking : World::Current());
    return Time::UtcNow();
}
