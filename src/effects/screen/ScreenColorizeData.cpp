#include "effects/screen/ScreenColorizeData.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/PublishedField.h"

std::shared_ptr<const ScreenColorizeData> ScreenColorizeData::Load(std::string_view name)
{
    const std::string path = "tints/" + std::string(name) + ".json";
    const auto file = Resources::Load(path);
    if (!file) return nullptr;
    std::string fault;
    const auto json = JsonValue::Parse(file->Text(), &fault);
    try {
        if (!json) throw std::runtime_error(fault);
        auto data = std::make_shared<ScreenColorizeData>();
        ReadValue((*json)["m_tintColor1"], data->m_tintColor1);
        ReadValue((*json)["m_tintColor2"], data->m_tintColor2);
        ReadValue((*json)["m_blob1Color1"], data->m_blob1Color1);
        ReadValue((*json)["m_blob2Color2"], data->m_blob2Color2);
        return data;
    } catch (const std::exception& error) {
        Debug::LogError(path + ": " + error.what());
        return nullptr;
    }
}
