#include "services/settings/GameConfigMethods.h"

#include "connector/Settings.h"
#include "platform/objects/WorldValue.h"
#include "services/Methods.h"
#include "services/settings/CommonMethods.h"

#include <algorithm>

namespace {

constexpr const char* Key = "GameConfig1"; // the document's name in the settings

struct State {
    std::shared_ptr<GameConfig> config;
    bool isConfigReceived = false; // from the backend, in this run of the game
    Event<> onGameConfigReceive;
};
const WorldValue<State> s_state;

// Replaces a missing interval: with 0, the backend would be asked every frame.
void SetDefaultInterval(int32_t& seconds, int32_t fallback)
{
    if (seconds <= 0) seconds = fallback;
}

void Load()
{
    s_state->config = std::make_shared<GameConfig>(GameConfigMethods::GetConfig());
    SetDefaultInterval(s_state->config->timeForCheckingOnlineStats, 60);
    SetDefaultInterval(s_state->config->timeForCheckingChallenge, 10);
    SetDefaultInterval(s_state->config->chatRefreshRate, 10);
    if (!s_state->config->levels) return;
    int32_t sum = 0; // of experience
    for (LevelConfig& level : *s_state->config->levels) {
        level.minXp = sum;
        sum += level.deltaXP;
        level.maxXp = sum;
    }
}

// The last level that passes the test, or the first if none does. Null if there are no levels.
template <class Test>
const LevelConfig* FindLevel(Test test)
{
    const GameConfig& config = GameConfigMethods::GetGameConfig();
    if (!config.levels || config.levels->empty()) return nullptr;
    const LevelConfig* found = &config.levels->front();
    for (const LevelConfig& level : *config.levels)
        if (test(level)) found = &level;
    return found;
}

// Null if the content is always open.
const LockedContentConfig* FindLocked(std::string_view content)
{
    const auto& locked = GameConfigMethods::GetGameConfig().lockedContent;
    if (!locked) return nullptr;
    const auto found = std::ranges::find_if(*locked, [&](const auto& entry) { return entry.item == content; });
    return found == locked->end() ? nullptr : &*found;
}

} // namespace

const GameConfig& GameConfigMethods::GetGameConfig()
{
    if (!s_state->config) Load();
    return *s_state->config;
}

// Parses the document anew, unlike `GetGameConfig`.
GameConfig GameConfigMethods::GetConfig() { return CommonMethods::GetClientProperty(Key, GameConfig()); }

void GameConfigMethods::Init()
{
    Load();
    Methods::QueueExecutor()->ListenToRequests<OstrelConnector::RequestSettings>([](auto, const auto&) {
        Load();
        s_state->isConfigReceived = true;
        s_state->onGameConfigReceive();
        Methods::Persistence()->Put(Key, s_state->config); // nothing in this version of the game reads it
    });
}

bool GameConfigMethods::IsConfigReceived() { return s_state->isConfigReceived; }
void GameConfigMethods::ForgetReceived() { s_state->isConfigReceived = false; }
Event<>& GameConfigMethods::OnGameConfigReceive() { return s_state->onGameConfigReceive; }

int32_t GameConfigMethods::GetLevelForExperience(int32_t experience)
{
    return GetLevelConfigForExperience(experience).level;
}

LevelConfig GameConfigMethods::GetLevelConfigForExperience(int32_t experience)
{
    const LevelConfig* found = FindLevel([&](const LevelConfig& level) { return level.minXp <= experience; });
    return found ? *found : LevelConfig();
}

LevelConfig GameConfigMethods::GetLevelConfigForLevel(int32_t level)
{
    const int32_t wanted = std::min(level, GetGameConfig().maxLevel);
    const LevelConfig* found = FindLevel([&](const LevelConfig& other) { return other.level == wanted; });
    return found ? *found : LevelConfig();
}

// Also true if the player has already reached the level that unlocks the content.
bool GameConfigMethods::IsContentLocked(std::string_view content) { return FindLocked(content) != nullptr; }

int32_t GameConfigMethods::GetLevelForLockedContent(std::string_view content)
{
    const LockedContentConfig* found = FindLocked(content);
    return found ? found->level : -1; // -1: always open
}

std::vector<std::string> GameConfigMethods::GetItemLockedForLevel(int32_t level)
{
    std::vector<std::string> items;
    for (const LockedContentConfig& content :
         GetGameConfig().lockedContent.value_or(std::vector<LockedContentConfig>()))
        if (content.level == level && content.item) items.push_back(*content.item);
    return items;
}
