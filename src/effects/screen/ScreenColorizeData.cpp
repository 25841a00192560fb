/*
 * Reads a set of tint colours by its name: "dusk" leads to tints/dusk.json.
 */
#include "effects/screen/ScreenColorizeData.h"

#include "platform/files/AuthoredRecord.h"

std::shared_ptr<const ScreenColorizeData> ScreenColorizeData::Load(std::string_view name)
{
    return LoadAuthored<ScreenColorizeData>("tints/" + std::string(name) + ".json");
}
