/*
 * Loads the build's settings record from its JSON file and hands the same constant record to later
 * callers; a null result isn't kept, so the next call tries the file again.
 */
#include "services/settings/BuildEnvironment.h"

#include "platform/files/AuthoredRecord.h"
#include "platform/objects/WorldValue.h"

#include <stdexcept>

namespace {

const WorldValue<std::shared_ptr<const BuildEnvironment>> s_instance;

} // namespace

const BuildEnvironment& BuildEnvironment::Instance()
{
    // A reference, so that the line below fills the shared slot.
    std::shared_ptr<const BuildEnvironment>& instance = *s_instance;
    if (!instance) instance = FetchEnvironment();
    if (!instance) throw std::runtime_error("the build lacks its settings/BuildEnvironment.json");
    return *instance;
}

std::shared_ptr<const BuildEnvironment> BuildEnvironment::FetchEnvironment()
{
    return LoadAuthored<BuildEnvironment>("settings/BuildEnvironment.json");
}
