/*
 * Holds the current world's callbacks in a map until they are taken.
 */
#include "platform/tasks/ExpectAnswer.h"

#include "platform/objects/WorldValue.h"

#include <map>

namespace {

const WorldValue<std::map<const void*, std::shared_ptr<const void>>> s_kept; // by their addresses

} // namespace

void ExpectedAnswers::Keep(std::shared_ptr<const void> callback)
{
    // Read before the move, as the arguments below have no fixed order.
    const void* key = callback.get();
    s_kept->emplace(key, std::move(callback));
}

std::shared_ptr<const void> ExpectedAnswers::Take(const void* callback)
{
    // Removes the entry, so a second call returns null.
    const auto found = s_kept->extract(callback);
    return found.empty() ? nullptr : found.mapped();
}
