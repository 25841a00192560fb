#include "peers/ServerScope.h"

#include "platform/objects/Time.h"
#include "platform/objects/World.h"

#include <utility>

namespace {

thread_local World* s_caller = nullptr; // the world that has called the servers; null outside every scope

World* FindCaller() { return World::HasCurrent() ? &World::Current() : s_caller; }

} // namespace

ServerScope::ServerScope() : m_outerCaller(std::exchange(s_caller, FindCaller())) {}
ServerScope::~ServerScope() { s_caller = m_outerCaller; }

int64_t ServerScope::UtcNow()
{
    World* const caller = FindCaller();
    const World::Scope scope(caller ? *caller : World::Current()); // without a caller, `Current` throws
    return Time::UtcNow();
}
