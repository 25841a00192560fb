/*
 * Fills a scrolling list with rows that change the player's progress, money, challenges and
 * tournaments, or open other views. `OnStart` builds the rows once from a template, and each row
 * carries its action as a function that runs on a click. Actions write to the preferences or to
 * the player's state in `UserMethods`, then save; many also load the scene "Main" again, so that
 * the game starts from the new values. Saving therefore has to come before the reload. `OnEnable`
 * only refreshes the text about free ads.
 */
#include "app/debug/DebugMenu.h"

#include "connector/Times.h"
#include "helpcentre/TermsWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "home/popups/RateUsPopup.h"
#include "matchscreen/screens/PreGameView.h"
#include "menus/HideUIElement.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/text/Dates.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/KestrinUtils.h"
#include "services/RtpHost.h"
#include "services/ads/AdManager.h"
#include "services/boosters/BoosterLoader.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/input/TextInputTW.h"
#include "ui/layout/ScrollLayout.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/LanguageSelection.h"

#include <stdexcept>

REGISTER_COMPONENT(DebugMenu)

namespace {

// Preferences that other parts of the game look at, except in production. 1 is on. With `m_allowXPModifications`,
// the preference "experience" replaces the player's real experience.
constexpr std::string_view m_forceUseButtonKey = "ForceUseButton"; // players can choose cards that they don't own
constexpr std::string_view m_forceLocalTimeKey = "forceLocalTime";
constexpr std::string_view m_allowXPModifications = "allowXpModifications";
constexpr std::string_view m_allTileBacksKey = "allTileBacks";

void SavePreference(std::string_view preference, int64_t value)
{
    Preferences::Current().Set(preference, value);
    Preferences::Current().Save();
}

void Reload() { Scenes::Load("Main"); }

void SaveAndReload()
{
    // The reload is in the callback, so it doesn't start before the update reports back. The
    // callback's arguments are ignored: once it is called, the scene is reloaded whatever the
    // result.
    UserMethods::UpdatePlayerState([](const auto&, const auto&) { Reload(); });
}

// Lets the menus unlock their parts anew, each one when the player has its level.
void ForgetUnlockedElements()
{
    for (const HideUIElement* element : Scenes::FindComponents<HideUIElement>(IncludeInactive))
        SavePreference(element->GetKey(), 0); // 0: not shown yet
}

} // namespace

void DebugMenu::OnStart()
{
    // The order of these calls is the order of the rows in the list.
    AddPlayerRows();
    AddMoneyAndCardRows();
    AddChallengeAndTournamentRows();
    AddRowsThatOpenViews();
    // Needs all rows to be there, and must come before the measuring, which depends on where the
    // rows are.
    m_content->GetComponent<ScrollLayout>()->RepositionChildren();
    m_list->SetContentLength(m_list->MeasureContentLength());
}

void DebugMenu::OnEnable()
{
    const int64_t end = UserMethods::PlayerState().AdsFreeTimestamp;
    // The value is in ticks, apart from two special cases: -1 stands for no end, and 0 or another
    // negative number for no free ads. The test for -1 must come first, or the second one would
    // catch it. A date that has passed is still shown as a date.
    if (end == -1)
        m_freeAdsEnds->SetText("Free ads ends: NEVER");
    else if (end <= 0)
        m_freeAdsEnds->SetText("User don't have ads free");
    else
        m_freeAdsEnds->SetText("Free ads ends: " + FormatDate(Times::UnixFromTicks(end), "EEEE dd MMMM", "en_GB"));
}

// ---- adding rows ----

SceneObject& DebugMenu::AddRow(std::string_view title, Action action)
{
    // The template needs a `ClickableItem` on the object itself and a `TextMesh` somewhere below
    // it; neither is checked for.
    SceneObject& row = SceneObject::Instantiate(*m_rowTemplate, m_content.Get());
    row.SetLayerOfTree(GetObject().GetLayer());
    row.GetComponentInChildren<TextMesh>(IncludeInactive)->SetText(title);
    row.GetComponent<ClickableItem>()->OnClick.Add(this, [this, action = std::move(action)] {
        if (!m_list->HasBeenScolling()) action(); // a drag that scrolls isn't a click
    });
    return row;
}

void DebugMenu::AddToggleRow(std::string_view title, std::string_view preference)
{
    // The row keeps `title` and `preference` as views and reads them at each click, so pass
    // literals or constants whose text outlives the row. A preference that was never set reads as
    // 0, which is off.
    const auto isOn = [preference] { return Preferences::Current().Get(preference, int64_t{0}) == 1; };
    const auto label = [title, isOn] { return std::string(title) + (isOn() ? ": ON" : ": off"); };
    // The click handler is made before `AddRow` returns the row that it has to relabel. It
    // therefore captures this shared holder, which lives as long as the handler.
    const auto row = std::make_shared<Ref<SceneObject>>(); // filled below, and read at each click
    *row = AddRow(label(), [=] {
        // Must come before the new label, which reads the preference back: a click on "Use every
        // card: off" stores 1, and the label becomes "Use every card: ON".
        SavePreference(preference, isOn() ? 0 : 1);
        (*row)->GetComponentInChildren<TextMesh>(IncludeInactive)->SetText(label());
    });
}

void DebugMenu::AddNumberRow(std::string_view title, std::function<void(int32_t)> action)
{
    // The field is read at the click and not when the row is added, so one field serves all number
    // rows. Negative numbers other than -1 do reach `action`.
    AddRow(title, [this, action = std::move(action)] {
        // -1 counts as no number.
        if (const auto number = ReadJson<int32_t>(m_number->GetText()); number && *number != -1) action(*number);
    });
}

void DebugMenu::Close() { NavigationManager::Instance()->Pop(); }

void DebugMenu::CloseAndOpen(ViewController& view)
{
    // `Pop` has to come first: after the push, the view on top would be the new one and not this
    // menu.
    Close();
    NavigationManager::Instance()->Push(view); // waits until this menu is closed
}

// ---- the player ----

void DebugMenu::AddPlayerRows()
{
    AddNumberRow("Set level", [this](int32_t level) { SetLevel(level); });
    // Trophies are in the public state, which has its own update; `SaveAndReload` covers only
    // `PlayerState`.
    AddNumberRow("Set trophies", [](int32_t trophies) {
        UserMethods::PublicPlayerState().trophies = trophies;
        UserMethods::UpdatePublicPlayerState([](const auto&, const auto&) { Reload(); });
    });
    AddToggleRow("Allow XP modifications", m_allowXPModifications);
    AddToggleRow("Force local time", m_forceLocalTimeKey);
    AddRow("Tutorial played", [] {
        UserMethods::PlayerState().TutorialPlayed = true;
        SaveAndReload();
    });
    AddRow("Reset tutorial", [this] { ResetTutorial(); });
    AddRow("Reset introduction matches", [] {
        UserMethods::PlayerState().IntroGamesCount = 2; // so many matches are left to play
        UserMethods::UpdatePlayerState();
        // Has to run before the reload, so that the menus find the zeros when they are loaded
        // again.
        ForgetUnlockedElements();
        Reload();
    });
    AddRow("Reset profile picture", [] {
        const auto player = UserMethods::Player();
        // A picture can come from either of two places, so both are emptied.
        player->avatarId2 = 0; // no uploaded picture
        player->applicationAvatarUrl = "";
        UserMethods::UpdateUser(player, /*receiver=*/nullptr);
    });
    AddRow("Clear preferences", [] {
        Preferences::Current().DeleteAll();
        Preferences::Current().Save();
    });
    AddRow("Remove user", [this] { RemoveUser(); });
}

void DebugMenu::SetLevel(int32_t level)
{
    // Doesn't touch the experience in the player's state, but stores a replacement: if level 5
    // starts at 1200 points, "experience" becomes 1200. The replacement counts only together with
    // the preference set next.
    SavePreference("experience", GameConfigMethods::GetLevelConfigForLevel(level).minXp);
    SavePreference(m_allowXPModifications, 1);
    Reload();
}

void DebugMenu::ResetTutorial()
{
    // Read before `DeleteAll`, which removes the stored choice as well, and set again afterwards.
    const Language language = LanguageSelection::GetAppLanguage();
    Preferences::Current().DeleteAll();
    SavePreference(m_allowXPModifications, 1); // the experience is now 0: its preference was deleted, too
    LanguageSelection::SetAppLanguage(language);

    TWUserState& state = UserMethods::PlayerState();
    // Replaces an earlier selection with an empty list, or creates the list if there was none, so
    // that only the start cards are in it.
    state.SelectedBoosters.emplace();
    for (const auto& booster : BoosterLoader::Instance()->GetStartBoosters())
        state.SelectedBoosters->push_back(booster->boosterInternalName);
    state.TutorialPlayed = false;
    state.IntroGamesCount = 0; // the end of the tutorial match sets it
    state.ResetChallenges();
    UserMethods::PublicPlayerState().trophies = 0;
    // The public state and the player's state are saved separately. This update has no callback;
    // the reload hangs on the one in `SaveAndReload`, which must stay last.
    UserMethods::UpdatePublicPlayerState();
    ForgetUnlockedElements();
    SaveAndReload();
}

void DebugMenu::RemoveUser()
{
    // The order matters: the old player is logged out and their preferences are gone before
    // anything new begins. The old settings are forgotten before the splash loads, since it would
    // otherwise find them and not wait. The request to register is made before `ReInit` logs in.
    UserMethods::LogOut(/*clearCache=*/true);
    Preferences::Current().DeleteAll();
    SavePreference(m_allowXPModifications, 0); // also saves that the others are deleted
    GameConfigMethods::ForgetReceived();       // the splash waits for new settings
    UserMethods::RequestAutoRegisterUser();
    Scenes::Load("Splash");
    KestrinHost::Instance()->ReInit(); // logs in as a new player
}

// ---- money and cards ----

void DebugMenu::AddMoneyAndCardRows()
{
    AddToggleRow("Use every card", m_forceUseButtonKey);
    AddToggleRow("Use every tile back", m_allTileBacksKey);
    AddRow("Sell all cards", [this] { SellAllBoosters(); });
    AddRow("Lock or unlock the shop", [] {
        UserMethods::PlayerState().StoreLocked = !UserMethods::PlayerState().StoreLocked;
        SaveAndReload();
    });
    AddRow("Reset starter pack", [this] { ResetStarterPack(); });
    AddRow("Remove unlimited energy", [] {
        // Here -1 ends the benefit, whereas in `AdsFreeTimestamp` it means that the benefit never
        // ends. That is why the row for free ads writes 0.
        UserMethods::PlayerState().UnlimitedEnergyTimestamp = -1;
        UserMethods::PlayerState().UnlimitedEnergyType = 0;
        UserMethods::UpdatePlayerState();
    });
    AddRow("Remove ads free", [] {
        UserMethods::PlayerState().AdsFreeTimestamp = 0;
        UserMethods::UpdatePlayerState();
    });
    AddRow("Show interstitial", [] {
        // Both conditions must hold, or the click does nothing: if ads start on level 5, a player
        // on level 4 sees none.
        const bool hasReachedLevel =
            UserMethods::Player()->GetLevel() >= GameConfigMethods::GetGameConfig().adsStartsOnLevel;
        if (hasReachedLevel && !CommerceHelper::IsAdsFreePurchased()) AdManager::Instance()->ShowInterstitial();
    });
}

void DebugMenu::SellAllBoosters()
{
    constexpr std::string_view BoosterPrefix = "b_";          // of the cards among the products
    std::vector<OstrelConnector::RequestConsumeProduct> sold; // to "consume" a product is to sell it
    // The inventory is optional; without one the loop runs over an empty list.
    const auto inventory = UserMethods::Player()->inventory.value_or(std::vector<OstrelConnector::Item>());
    for (const OstrelConnector::Item& item : inventory) {
        const auto product =
            item.name.starts_with(BoosterPrefix) ? CommerceMethods::GetBoosterProduct(item.name) : nullptr;
        // Passes over whatever isn't a card, has no product or has no price, so these stay in the
        // inventory.
        if (!product || product->sellPrices.empty()) continue;
        OstrelConnector::RequestConsumeProduct request;
        request.productName = product->name;
        // Sells the whole stack in one request: a card owned 3 times gives one entry with the
        // number 3, paid in the currency of its first price.
        request.numberOfProducts = item.count;
        request.currency = product->sellPrices.front().currency;
        sold.push_back(std::move(request));
    }
    CommerceMethods::ConsumeProductBatch(std::move(sold), /*receiver=*/nullptr);
}

void DebugMenu::ResetStarterPack()
{
    UserMethods::PlayerState().StarterBundleEndsTimestamp = 0;
    UserMethods::UpdatePlayerState();
    // Players who have bought the pack own a marker product, which keeps them from buying it again: sell the marker.
    const auto pack = CommerceMethods::GetProductWithName(CommerceMethods::CommerceConfig().StarterPack);
    // Each lookup passes an empty result on to the next, so without a pack or an offer `marker` is
    // null and nothing is sold.
    const auto offer = pack ? CommerceHelper::GetOfferBundleConfig(pack->config) : std::nullopt;
    const auto marker = offer ? CommerceMethods::GetProductWithName(offer->oneTimeMarker) : nullptr;
    // The marker can be sold only if the player owns it and it has a price, whose currency the
    // request needs.
    if (marker && !marker->sellPrices.empty() && CommerceHelper::IsUserOwningProduct(marker->name))
        CommerceMethods::ConsumeProduct(*marker, /*amountToConsume=*/1, marker->sellPrices.front().currency,
                                        /*receiver=*/nullptr);
}

// ---- challenges and tournaments ----

void DebugMenu::AddChallengeAndTournamentRows()
{
    AddRow("Complete challenges", [] {
        DailyChallengeController::Instance()->DebugCompleteChallenge();
        Reload();
    });
    AddRow("Next challenges now", [] {
        TWUserState& state = UserMethods::PlayerState();
        // Puts the end of each active challenge 10 minutes before the server's present time, so
        // that it has run out. The subtraction is in milliseconds, while the field holds ticks,
        // hence the conversion below.
        const int64_t past = CommonHelper::GetCurrentServerTime() - 10 * Times::MillisecondsPerMinute;
        if (auto* challenges = state.GetActiveDailyChallenges())
            for (DailyChallengeProgress& progress : *challenges)
                progress.DailyChallengeTimestampEnd = Times::TicksFromUnix(past);
        state.DailyChallengesUpdated(); // writes the changes to the player's document
        SaveAndReload();
    });
    AddRow("One more friend recruited", [] {
        ++UserMethods::PlayerState().totalFriendsRecruited;
        SaveAndReload();
    });
    AddRow("Tournament: one win more", [this] {
        // The counts are read at the click, so repeated clicks add up: 2 wins become 3, then 4.
        const TWUserState& state = UserMethods::PlayerState();
        SetTournament(state.TournamentWins + 1, state.TournamentLosses, LastMatch::Won);
    });
    AddRow("Tournament: one loss more", [this] {
        const TWUserState& state = UserMethods::PlayerState();
        SetTournament(state.TournamentWins, state.TournamentLosses + 1, LastMatch::Lost);
    });
    // Keeps the losses, and marks the last match as won whatever the number is, even 0.
    AddNumberRow("Tournament: set wins", [this](int32_t wins) {
        SetTournament(wins, UserMethods::PlayerState().TournamentLosses, LastMatch::Won);
    });
    AddRow("Tournament: forget the best runs", [] {
        UserMethods::PlayerState().TournamentHighestWins.clear();
        SaveAndReload();
    });
}

// Leaves the player as if they came from a match of a tournament.
void DebugMenu::SetTournament(int32_t wins, int32_t losses, LastMatch lastMatch)
{
    // Without a host the type of game isn't set, but the rest still happens. This and the next
    // line set values outside the player's state, and they have to be in place before
    // `SaveAndReload` loads the scene that follows a match.
    if (auto* host = OstrelRTP::RtpHost::Instance()) host->CurrentGameType = OstrelRTP::GameType::Tournament;
    TournamentMethods::m_previousTournamentGameWasWon = lastMatch == LastMatch::Won;
    UserMethods::PlayerState().TournamentWins = wins;
    UserMethods::PlayerState().TournamentLosses = losses;
    SaveAndReload();
}

// ---- other views ----

void DebugMenu::AddRowsThatOpenViews()
{
    AddRow("Change name", [this] { CloseAndOpen(*m_changeUsernameView); });
    AddRow("Change password", [this] { CloseAndOpen(*m_changePasswordView); });
    AddRow("Log in", [this] { CloseAndOpen(*m_loginView); });
    AddRow("Rate the game", [] {
        Close();
        // Despite its name, this function opens the popup.
        Scenes::FindComponent<RateUsPopup>(IncludeInactive)->IsRateUsDialogValid(/*forceShow=*/true);
    });
    AddRow("Terms of service", [] {
        Close();
        ZelCenterTool::ZelCenter::TermsOfService()->Open(/*callback=*/nullptr);
    });
    AddRow("Match against a bot, here", [this] {
        // Set before the view is pushed, so that it opens with the choice already made.
        m_preGameView->GetComponent<PreGameView>()->SetRunLocally(true);
        CloseAndOpen(*m_preGameView);
    });
    AddRow("Play match after match", [] {
        // Autoplay must be on before the reload. The `CreateGameAsAi` components disable
        // themselves in their first update without autoplay and don't enable themselves again;
        // loading the scene anew gives fresh ones, which then find it on.
        KestrinUtils::StartAutoPlay();
        Reload();
    });
    AddRow("Test objects", [this] {
        // The row works as a switch: one click creates the objects below this menu, the next
        // destroys them. `m_testObjects` is the only record of which of the two is due.
        if (m_testObjects)
            m_testObjects->Destroy();
        else
            m_testObjects = SceneObject::Instantiate(*m_testObjectsTemplate, &GetObject());
    });
    // The exception is only created and handed to the log, not thrown, so the menu goes on
    // working.
    AddRow("Log an exception",
           [this] { Debug::LogException(std::runtime_error("HUSTON WE HAVE A PROBLEM"), &GetObject()); });
}
