#include "social/chat/ChatMessageCell.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/text/Dates.h"
#include "profile/ProfileImage.h"
#include "services/player/UserMethods.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(ChatMessageCell)

namespace {

// Messages by the game begin with one of these.
constexpr std::string_view GameCellScoreType = "score_board";
constexpr std::string_view GameCellStartChat = "chat_started";

// Puts a space without width into each "^C" that a player has written. Otherwise it would change the text's colour.
std::string EscapeColorMarks(std::string text)
{
    for (size_t offset = text.find("^C"); offset != text.npos; offset = text.find("^C", offset))
        text.insert(offset + 1, "\u200B");
    return text;
}

std::vector<std::string> SplitAtCommas(std::string_view text)
{
    std::vector<std::string> parts;
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find(',', begin), text.size());
        parts.emplace_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
    return parts;
}

} // namespace

// ---- messages of players ----

void ChatMessageCell::SetupMessage(TWChatMessage& message, const std::shared_ptr<TarnwickUser>& sender)
{
    m_chatMessage = message;
    m_message->SetWrapWidth(m_maxWidthOfMessage - m_paddingX);
    m_message->SetText(EscapeColorMarks(message.m_chatMessage.Message));
    ScaleBackground();
    CenterMessageInBackground();
    m_height = m_background->GetDimensions().y;
    if (m_profileImage) {
        m_profileImage->GetObject().SetActive(message.m_showProfileImage);
        if (message.m_showProfileImage) {
            m_profileImage->SetProfileImage(sender, /*checkForUpdatedPicture=*/false);
            PlaceAtLowerEdge(m_profileImage->GetTransform(), m_bottomPaddingImage);
        }
    }
    m_backgroundTip->GetObject().SetActive(message.m_showTipOnBackground);
    PlaceAtLowerEdge(m_backgroundTip->GetTransform(), m_bottomPaddingTip);
    KillTweens(*m_bubble); // a reused cell may still be growing
    m_bubble->SetLocalScale(1);
    if (std::exchange(message.m_isNewMessage, false)) AnimateIn();
}

void ChatMessageCell::ScaleBackground()
{
    const Rect text = m_message->GetEstimatedBounds();
    m_background->SetDimensions({std::min(text.Width(), m_maxWidthOfMessage) + m_paddingX, text.Height() + m_paddingY});
}

void ChatMessageCell::CenterMessageInBackground()
{
    // The player's bubble has its origin at the right edge, the friend's at the left one, the game's in the middle.
    const Vector2 size = m_background->GetDimensions();
    const float x = m_chatMessage.m_cellType == ChatMessageCellType::PlayerCell   ? m_paddingX / 2 - size.x
                    : m_chatMessage.m_cellType == ChatMessageCellType::FriendCell ? m_paddingX / 2
                                                                                  : 0;
    Transform& text = m_message->GetTransform();
    text.SetLocalPosition({x, -size.y / 2, text.GetLocalPosition().z});
}

// Places a part of the bubble `distance` above the bubble's lower edge. The bubble's origin is at its upper edge.
void ChatMessageCell::PlaceAtLowerEdge(Transform& part, float distance)
{
    const Vector3 position = part.GetLocalPosition();
    part.SetLocalPosition({position.x, distance - m_background->GetDimensions().y, position.z});
}

void ChatMessageCell::AnimateIn()
{
    m_bubble->SetLocalScale(0);
    ScaleTo(*m_bubble, 1, 0.5f, Ease::OutBack);
}

// ---- timestamps ----

void ChatMessageCell::SetupTimestampCell(const TWChatMessage& message)
{
    m_chatMessage = message;
    m_message->SetText(GetTimestampMessage(message));
    m_height = m_message->GetEstimatedBounds().Height() + m_paddingY;
    m_message->GetTransform().SetLocalPosition({0, -m_height / 2, 0});
}

std::string ChatMessageCell::GetTimestampMessage(const TWChatMessage& message)
{
    const int64_t time = message.m_chatMessage.Timestamp + Time::LocalOffset();
    const int64_t now = Time::UtcNow() + Time::LocalOffset();
    const std::string locale(EnumeratorName(LanguageSelection::GetAppLanguage()));
    const auto part = [&](int64_t date, const char* pattern) { return FormatDate(date, pattern, locale); };
    if (part(time, "yyyyMMdd") == part(now, "yyyyMMdd")) return Text("ui.today") + part(time, " HH:mm");
    // As designed, a message written on the same day of the week as today shows only that day, even if it is weeks old.
    if (YearOf(time) == YearOf(now) && part(time, "e") == part(now, "e")) return part(time, "EEEE HH:mm");
    return part(time, "EEE, dd MMM, HH:mm");
}

// ---- messages by the game ----

void ChatMessageCell::SetupGameCell(const TWChatMessage& message, const TarnwickUser& chatPartner)
{
    m_chatMessage = message;
    const std::string& text = message.m_chatMessage.Message;
    const std::string name = chatPartner.GetUsernameTruncated();
    const bool isResult = text.starts_with(GameCellScoreType);
    m_message->SetText(isResult                              ? GetModifiedStatusMessage(text, name)
                       : text.starts_with(GameCellStartChat) ? Text("ui.chat_system_message.became_friends", name)
                                                             : text);
    ScaleBackground();
    CenterMessageInBackground();
    m_height = m_background->GetDimensions().y;
    if (!m_icon) return;
    // Widens the bubble for an icon to the left of the text.
    constexpr float IconWidth = 42;
    const Vector2 size = m_background->GetDimensions();
    m_background->SetDimensions({size.x + IconWidth, size.y});
    m_icon->SetSprite(isResult ? "icon_cup" : "icon_friends");
    m_icon->GetTransform().SetLocalPosition({(m_paddingX - size.x) / 2, -size.y / 2, -0.1f});
    m_message->GetTransform().SetLocalPosition({IconWidth / 2, -size.y / 2, -0.1f});
}

std::string ChatMessageCell::GetModifiedStatusMessage(std::string_view message, const std::string& friendName)
{
    constexpr std::string_view Prefix = "score_board,";
    if (message.starts_with(Prefix)) message.remove_prefix(Prefix.size());
    // What is left is "resigned,4711", "left,4711", "draw,186,186" or, if the player 4711 has won, "4711,186,171".
    const std::vector<std::string> parts = SplitAtCommas(message);
    if (parts.size() < 2) return "";
    const auto player = UserMethods::Player();
    const auto isPlayer = [&](const std::string& id) { return player && id == std::to_string(player->userId); };
    // `parts[1]` is the id of whoever has resigned or left.
    const auto describe = [&](const char* ofPlayer, const char* ofFriend) {
        return isPlayer(parts[1]) ? Text(ofPlayer) : Text(ofFriend, friendName);
    };
    if (parts[0] == "resigned")
        return describe("ui.chat_system_message.player_resigned", "ui.chat_system_message.opponent_resigned");
    if (parts[0] == "left")
        return describe("ui.chat_system_message.player_left", "ui.chat_system_message.opponent_left");
    if (parts.size() < 3) return "";
    return Text(parts[0] == "draw"   ? "ui.chat_system_message.draw"
                : isPlayer(parts[0]) ? "ui.chat_system_message.won"
                                     : "ui.chat_system_message.lost",
                parts[1], parts[2]);
}
