/*
 * Decides when to ask the player for a rating, and runs the popup from the stars to an answer.
 * `IsRateUsDialogValid` checks the limits kept in the player's state, and `ShowRateUs` updates
 * them before the popup opens. The chosen star leads either to the store or to a text that goes
 * into an e-mail. `SaveResponse` stores a final answer, after which the popup isn't due again,
 * while `closeReason` and the star are kept until `OnWillHide` reports them.
 */
#include "home/popups/RateUsPopup.h"

#include "connector/Times.h"
#include "helpcentre/StringExtension.h"
#include "helpcentre/ZelCenter.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/device/Device.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Address.h"
#include "platform/text/Text.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/boosters/BoosterHelper.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/input/TextInputTW.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/shades/TutorialTiler.h"
#include "ui/texts/Text.h"

#include <algorithm>

using ZelCenterTool::ZelCenter, ZelCenterTool::ZelCenterSettings;

REGISTER_COMPONENT(RateUsPopup)

namespace {

// Values of `rateusPopupResponded` in the player's document, where 0 means that there is no answer yet.
constexpr int32_t WentToStore = 1, SentFeedback = 2, Declined = 3;

// Whether the game has a link to the store for players who like it, and an e-mail address for the others.
bool HasStoreAndSupport()
{
    // Both are required beforehand, as the star that decides between them is pressed only later.
    return !KestrinHost::Instance()->GetStoreLink().empty() &&
           ZelCenterTool::StringExtension::IsValidEmail(ZelCenterSettings::Instance().supportEmailAddress);
}

} // namespace

// ---- conditions ----

bool RateUsPopup::IsRateUsDialogValid(bool forceShow)
{
    constexpr int CardsOfNewPlayers = 3;

    if (forceShow) PushAfterDelay(); // for the debug menu, whatever this function returns
    const GameConfig& config = GameConfigMethods::GetGameConfig();
    const TWUserState& state = UserMethods::PlayerState();
    const Preferences& preferences = Preferences::Current();
    // Matches store these two preferences: the last match was won by a few points, or it was won at all.
    const bool wasGoodMatch =
        preferences.Get("closeCallRound", 0) == 1 ||
        (preferences.Get("rateusRoundPlayed", 0) == 1 && state.CurrentWinStreak > config.rateusWinstreak);
    const int64_t sinceLast = CommonHelper::GetCurrentServerTicks() - state.rateusPopupShownTimestamp;
    const auto player = UserMethods::Player();
    // The limits differ at their edges: with `rateusMaxShow` at 3 the counts 0 to 3 pass, which
    // allows four popups, whereas exactly three cards are too few. `player` is tested before its
    // level is read.
    return wasGoodMatch && HasStoreAndSupport() && state.rateusPopupResponded == 0 && player &&
           player->GetLevel() >= config.rateusMinLevel &&
           sinceLast >= HoursBeforeNextPopup(state.rateusPopupShownCount) * Times::TicksPerHour &&
           state.rateusPopupShownCount <= config.rateusMaxShow && !TutorialTiler::IsRunningTutorial() &&
           BoosterHelper::GetAmountOfBoostersUserOwns() > CardsOfNewPlayers;
}

int32_t RateUsPopup::HoursBeforeNextPopup(int32_t popupShownCount)
{
    const auto hours = GameConfigMethods::GetGameConfig().rateusHoursForNextTime.value_or(std::vector<int32_t>());
    // Without a list there is no wait. With the hours 24 and 72, the counts 0 and 1 give 24, and 2
    // or more give 72: the index is the count less one, kept between 0 and 1.
    if (hours.empty()) return 0;
    // The last number holds for all later popups, too.
    return hours[static_cast<size_t>(std::clamp(popupShownCount - 1, 0, static_cast<int32_t>(hours.size()) - 1))];
}

void RateUsPopup::ShowRateUs()
{
    TWUserState& state = UserMethods::PlayerState();
    // Counted before the popup opens and however it is closed later, so the wait for the next one
    // starts now.
    ++state.rateusPopupShownCount;
    state.rateusPopupShownTimestamp = CommonHelper::GetCurrentServerTicks();
    UserMethods::UpdatePlayerState();
    PushAfterDelay();
}

void RateUsPopup::PushAfterDelay()
{
    // The delay has to stay shorter than the pause of 0.5 seconds in
    // `PopupMenuManager::ShowOneByOne`. Otherwise the screen would still look free after the
    // pause, and another popup could open first.
    NavigationManager& navigation = *NavigationManager::Instance();
    // The manager waits, since a hidden popup can't.
    navigation.CallLater(0.3f, [view = m_viewController, &navigation] { navigation.Push(*view); });
}

// ---- the stars ----

void RateUsPopup::OnStart()
{
    m_viewController->OnWillShow.Add(this, &RateUsPopup::OnWillShow);
    m_viewController->OnWillHide.Add(this, &RateUsPopup::OnWillHide);
    m_laterButton->OnClick.Add(this, [this] { Close(RateUsDialogClicked::LaterClicked); });
    m_submitAppstoreFeedbackButton->OnClick.Add(this, &RateUsPopup::SubmitAppStoreReviewClicked);
    m_enterFeedbackButton->OnClick.Add(this, &RateUsPopup::EnterFeedbackClicked);
    m_submitFeedbackButton->OnClick.Add(this, &RateUsPopup::SubmitFeedbackClicked);
    m_laterFeedbackButton->OnClick.Add(this, [this] {
        SaveResponse(Declined); // unlike `m_laterButton`: the player isn't asked again
        Close(RateUsDialogClicked::LaterInFeedbackClicked);
    });
    // Measured once, before `SetFrameHeight` changes it, so that the popup can return to the
    // height it has in the scene.
    m_frameHeight = m_frame->GetDimensions().y;
    for (int star = 0; star < std::ssize(m_starList); ++star)
        m_starList[static_cast<size_t>(star)]->OnDown.Add(this, [this, star] { StarPressed(star); });
}

void RateUsPopup::OnWillShow()
{
    // Stands unless a button sets another reason, since a tap beside the popup closes it without
    // setting one.
    closeReason = RateUsDialogClicked::ClosedByClickingOutside;
    m_currentSelection = -1; // no star
    m_title->SetText(ToUpperCase(Text("rateus.title")));
    m_feedbackInput->SetText("");
    m_feedbackInput->SetEmptyDisplayText(Text("rateus.feedback.placeholder"));
    // The frame may still be tall from the last time.
    SetFrameHeight(m_frameHeight);
    ShowPanel(*m_starsView);
    for (const Ref<ClickableItem>& star : m_starList)
        star->GetComponent<Sprite>()->SetColor(Color(1, 1, 1, 0.5f));
    m_laterButton->GetObject().SetActive(true);
    m_submitAppstoreFeedbackButton->GetObject().SetActive(false);
    m_enterFeedbackButton->GetObject().SetActive(false);
}

void RateUsPopup::ShowPanel(const SceneObject& panel)
{
    // Compares addresses, so `panel` has to be one of these three; with another object all three
    // would be hidden.
    for (const Ref<SceneObject>& other : {m_starsView, m_feedbackView, m_thankYouView})
        other->SetActive(other.Get() == &panel);
}

void RateUsPopup::GrowFrameAndShow(const SceneObject& panel)
{
    constexpr float Height = 700, Duration = 0.5f;

    m_starsView->SetActive(false);
    // `panel` is captured by reference and used half a second later, so it must outlive the tween,
    // as the views held by the members do. The growth starts at `m_frameHeight`, which suits only
    // a frame that hasn't grown yet.
    TweenValue(
        *m_frame, m_frameHeight, Height, Duration, [this](float height) { SetFrameHeight(height); }, Ease::InOutCubic)
        .OnComplete(this, [this, &panel] { ShowPanel(panel); });
}

void RateUsPopup::SetFrameHeight(float height)
{
    const Vector2 size(m_frame->GetDimensions().x, height);
    m_frame->SetDimensions(size);
    // The collider follows the drawn frame, so that touches match what is seen. The head moves to
    // half the height, for example 350 at 700.
    m_frame->GetComponent<BoxCollider>()->SetSize({size, 0});
    m_head->SetLocalPosition({0, height / 2, 0});
}

void RateUsPopup::StarPressed(int selected)
{
    constexpr int LowestStarForStore = 3; // the fourth star, as they are counted from 0

    // Lights the stars up to the pressed one, but only newly lit ones bounce. If index 1 was
    // selected and 3 is pressed, the stars 0 to 3 are bright, 2 and 3 bounce, and the store button
    // appears. Pressing 0 next dims the others, nothing bounces, and the feedback button takes
    // over.
    for (int i = 0; i < std::ssize(m_starList); ++i) {
        ClickableItem& star = *m_starList[static_cast<size_t>(i)];
        star.GetComponent<Sprite>()->SetColor(Color(1, 1, 1, i <= selected ? 1 : 0.5f));
        const bool isNewlyLit = i <= selected && i > m_currentSelection;
        if (!isNewlyLit) continue;
        Transform& transform = star.GetTransform();
        // Quick presses on a high, a low and again a high star can light a star that is still
        // bouncing. Without this, two tweens would set its scale at once.
        KillTweens(transform);
        transform.SetLocalScale(Vector3(1));
        TweenSequence(transform)
            .Append(ScaleTo(transform, 0.8f, 0.15f))
            .Append(ScaleTo(transform, 1, 0.5f, Ease::OutElastic));
    }
    // Must come after the loop, which compares with the old selection.
    m_currentSelection = selected;
    m_laterButton->GetObject().SetActive(false);
    m_submitAppstoreFeedbackButton->GetObject().SetActive(selected >= LowestStarForStore);
    m_enterFeedbackButton->GetObject().SetActive(selected < LowestStarForStore);
}

// ---- buttons ----

void RateUsPopup::SubmitAppStoreReviewClicked()
{
    m_title->SetText("");
    GrowFrameAndShow(*m_thankYouView);
    // Saved before the store opens, as the game may then go to the background.
    SaveResponse(WentToStore);
    closeReason = RateUsDialogClicked::GooglePlayRating;
    Device::Current().OpenAddress(KestrinHost::Instance()->GetStoreLink());
}

void RateUsPopup::EnterFeedbackClicked()
{
    // No answer is saved yet: a player who now taps beside the popup may be asked again another
    // time.
    m_title->SetText(ToUpperCase(Text("rateus.feedback.title")));
    GrowFrameAndShow(*m_feedbackView);
}

void RateUsPopup::SubmitFeedbackClicked()
{
    m_title->SetText("");
    // The frame has already grown in `EnterFeedbackClicked`, so only the panel changes.
    ShowPanel(*m_thankYouView);
    SaveResponse(SentFeedback);
    closeReason = RateUsDialogClicked::DidSendFeedback;
    ZelCenter::TriggerEvent("Contact"); // only tells the listeners of the help centre
    Device& device = Device::Current();
    const auto player = UserMethods::Player();
    const std::string phone =
        FillText("{0} - {1} [{2}]", {device.GetModel(), device.GetPlatform(), device.GetLocale()});
    // {1}, the version, stays empty.
    const std::string body =
        FillText("\n\n{4}\n\nU:{0}\nV:{1}\nD:{2}\n{3}", {std::to_string(player->userId), "", phone,
                                                         player->username.value_or(""), m_feedbackInput->GetText()});
    // The body holds line breaks and the player's own text, which could break the address if they
    // weren't escaped. The address only opens a prepared e-mail; sending it is up to the player.
    device.OpenAddress("mailto:" + ZelCenterSettings::Instance().supportEmailAddress +
                       "?subject=Feedback%20Tarnwick&body=" + EscapeForAddress(body));
}

void RateUsPopup::Close(RateUsDialogClicked reason)
{
    // Set before `Pop`, because hiding the popup leads to `OnWillHide`, which reports the reason.
    closeReason = reason;
    NavigationManager::Instance()->Pop();
}

void RateUsPopup::SaveResponse(int32_t response)
{
    // A value other than 0 makes `IsRateUsDialogValid` return false from now on.
    UserMethods::PlayerState().rateusPopupResponded = response;
    UserMethods::UpdatePlayerState();
}

void RateUsPopup::OnWillHide()
{
    // Stops a growth that is still running, so that it doesn't go on changing the frame of a
    // closing popup.
    KillTweens(*m_frame);
    // Stars are reported from 1, and 0 means that none was pressed: index 3, the fourth star,
    // becomes 4.
    AnalyticsManager::TrackRateUsDialog(m_currentSelection + 1, closeReason, m_feedbackInput->GetText());
}
