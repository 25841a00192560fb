#include "effects/screen/ScreenColorizeData.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"

std::shared_ptr<const ScreenColorizeData> ScreenColorizeData::Load(std::string_view name)
{
    const std::string path = "tints/" + std::string(name) + ".json";
    const auto file = Resources::Load(path);
    std::string fault;
    if (auto data = file ? ReadJson<ScreenColorizeData>(file->Text(), &fault) : std::nullopt)
        return std::make_shared<ScreenColorizeData>(*data);
    if (file) Debug::LogError(path + ": " + fault);
    return nullptr;
}
