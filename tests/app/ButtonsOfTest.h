#pragma once

#include "collection/BoosterView.h"
#include "collection/packs/RevealCardEffect.h"
#include "platform/drawing/Texture.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/EnergyMethods.h"
#include "services/commerce/Purchases.h"
#include "services/friends/KinlinkMethods.h"
#include "services/player/LevelUpNote.h"
#include "social/accounts/SelectUsernamePopup.h"
#include "social/chat/ChatMessageCell.h"
#include "tests/app/PossessionsOfPlayer.h"
#include "tests/shop/ShopperOfTest.h"
#include "tests/social/FriendsPage.h"
#include "tests/social/OtherPlayers.h"
#include "tests/support/LevelWithoutCards.h"
#include "tests/tournaments/TournamentOfTest.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A button that changes what the player has, or what others see of them.
struct Button {
    std::string name;
    Possessions gain;                         // what one press brings, less its price
    std::function<const SceneObject*()> find; // goes to the button; null if the player has no reason to press it again
    std::function<void()> prepare = [] {};    // brings about whatever the button needs in order to be there
};

enum class Page { Shop, Cards, Home, AfterMatch, Friends, Tournaments };
ENUMERATORS(Page, Shop, Cards, Home, AfterMatch, Friends, Tournaments)

// The menus of a player of level 12, and every button there that sends something to the backend. Add new ones here.
class ButtonsOfTest : public ShopperOfTest {
public:
    ButtonsOfTest() : ShopperOfTest({{Coins, 5000}, {Gems, 1000}, {Dust, 1000}})
    {
        Time::SetUtcNow(1'774'350'000'000); // during the feast of spring, which has a tournament of its own
        OtherPlayers others{*server, OpenMenusAs(*this, "Rowan")}; // `others.player` is Rowan, the player under test
        constexpr int64_t Hour = 3600;
        // Linnea was last seen an hour from now, so that she stays online during the test.
        others.Befriend(others.Add("Linnea", /*number=*/"4821", /*portrait=*/"otter", /*trophies=*/1500),
                        /*secondsAway=*/-Hour);
        others.Befriend(others.Add("Bram", "2207", "badger", 900), /*secondsAway=*/3 * Hour);
        server->GetFriendships().Invite(others.Add("Mara", "0377", "hare", 800), others.player);
        server->GetFriendships().Invite(others.player, others.Add("Arvid", "6145", "moose", 50));
        GetBooks().AddToInventory(others.player, "b_mirror", 4);
        GetBooks().AddToInventory(others.player, "b_crown", 3);
        UserMethods::Player()->inventory = GetBooks().GetInventory(others.player);
        SetLevel(12);
        world.Run(20); // until the lists of friends have come
    }
    using ShopperOfTest::ShopperOfTest; // also starts on copied files of an earlier `ButtonsOfTest`

    // A test that presses all of them does so in this order: some gains depend on it.
    std::vector<Button> ButtonsOn(Page page)
    {
        switch (page) {
        case Page::Shop:
            return {
                {"gems", {.coins = -250, .gems = 10}, InShop("gem_pack_1", "product_info_popup/buy")},
                {"coins", {.coins = 100, .gems = -10}, InShop("coin_pack_1", "product_info_popup/buy")},
                {"a pack", {.gems = -60, .products = 1}, InShop("booster_pack_premium_picker", "pack_open/offer/buy")},
                {"a card of the day", {.dust = -25, .products = 1}, [this] { return FindDailyCard(); }},
                {"energy", {.coins = -60}, InShop("Refill_all_energy", "product_info_popup/buy")},
                {"unlimited energy", {.gems = -30}, InShop("Unlimited_energy_small", "product_info_popup/buy")},
                {"the offer", {.coins = 300, .gems = -30, .products = 2}, [this] { return FindOffer(); }}};
        case Page::Cards:
            return {
                {"selling spare mirrors", {.dust = 60, .products = -3}, [this] { return FindSellButton("mirror"); }},
                // Only the crowns are left: the spare mirrors are sold already.
                {"selling all spare cards", {.dust = 150, .products = -2}, [this] { return FindSellAllButton(); }}};
        case Page::Home:
            return {{"a daily challenge's reward",
                     {.coins = 40, .gems = 8, .dust = 8},
                     InChallenges("daily"),
                     [] { CompleteChallenges(); }},
                    {"a long challenge's reward", {.products = 1}, InChallenges("long"), [] { CompleteChallenges(); }},
                    {"missing energy", {.coins = -30}, WhenOutOfEnergy("missing"), [] { UseUpEnergy(); }},
                    {"all energy", {.coins = -60}, WhenOutOfEnergy("all"), [] { UseUpEnergy(); }},
                    {"a tile back", {}, AfterTaps({"menu/pages/home/tile"}, "tile_back_popup/cells/1")},
                    {"a name", {}, [this] { return TypeNameAndFindConfirm("Robin"); }},
                    {"a picture", {}, AfterTaps({"menu/pages/home/lantern"}, "profile_view/portrait/camera"), [this] {
                         ProvidePhoto();
                     }}};
        case Page::AfterMatch:
            return {{"a gift", {.gems = 10}, AfterMatch("gift_popup/claim")},
                    {"a new level",
                     {.coins = 100, .gems = 10},
                     AfterMatch("level_up_popup/continue"),
                     [this] { ReachLevel(LevelWithoutCards(GameConfigMethods::GetGameConfig())); }},
                    {"the first recruited friend's reward",
                     {.coins = 50},
                     [this] { return FindFriendReward(); },
                     [this] { RecruitFriends(1); }},
                    {"the sixth recruited friend's reward",
                     {.coins = 300, .gems = 15},
                     [this] { return FindFriendReward(); },
                     [this] { RecruitFriends(6); }}};
        case Page::Friends:
            return {
                {"accepting an invitation", {.friends = 1}, [this] { return FindInRow("Mara", "answer/accept"); }},
                {"cancelling an invitation", {.friends = -1}, [this] { return FindConfirmation("Arvid", "remove"); }},
                {"a chat message", {.messages = 1}, [this] { return TypeMessageAndFindSend("Good evening!"); }},
                {"challenging a friend", {}, [this] { return FindInRow("Linnea", "play"); }}};
        case Page::Tournaments:
            return {
                {"entering a tournament", {.coins = -250}, [this] { return FindEnterButton(); }},
                {"recharging a used card",
                 {.coins = -25},
                 [this] { return FindRechargeButton("lucky_dice"); },
                 [this] { AddCardUsedInTournament("lucky_dice"); }},
                {"the one-time reward of the seventh win",
                 {.products = 1},
                 InRun("wick/bubble/collect"),
                 [this] { SetResultsOfRun(/*wins=*/7, /*losses=*/0); }},
                {"the prize", {.coins = 650}, InRun("claim"), [this] { SetResultsOfRun(/*wins=*/7, /*losses=*/3); }}};
        }
        return {};
    }
    Button FindButton(Page page, std::string_view name)
    {
        const std::vector<Button> buttons = ButtonsOn(page);
        const auto found = std::ranges::find(buttons, name, &Button::name);
        if (found == buttons.end()) throw std::runtime_error("there is no button for " + std::string(name));
        return *found;
    }

    // Taps the button twice, as an impatient player does. Returns false if the button isn't there, or is covered.
    bool TapTwiceOn(const Button& button)
    {
        const SceneObject* object = button.find();
        if (!object || !object->IsActive()) return false;
        const Vector3 center = object->GetComponent<BoxCollider>()->GetBounds().GetCenter();
        const ClickableItem* item = Touch::FindItem(Camera::ForLayer(object->GetLayer())->WorldToScreen(center));
        // The tap may hit a part of the button instead of the button itself.
        const SceneObject* touched = item ? &item->GetObject() : nullptr;
        while (touched && touched != object)
            touched = touched->GetParent();
        if (!touched) return false;
        TapTwice(center);
        return true;
    }
    void TapTwice(Vector3 position)
    {
        TapAt(position, /*seconds=*/0.1);
        TapAt(position, /*seconds=*/0.2);
    }
    // Waits until all requests are answered, and closes all views. If cards of a pack are open, takes one of them.
    void FinishRequestsAndGoHome()
    {
        FinishRequests();
        CloseAllViews(); // may send a request, for the card that it takes
        FinishRequests();
    }

    std::string lastWanted; // the product that the player last wanted to buy in the shop

private:
    void FinishRequests()
    {
        world.Run(1);
        EXPECT_TRUE(world.RunUntil([] { return Methods::QueueExecutor()->GetRequestsOut() == 0; }, 200));
        world.Run(1);
    }
    void CloseAllViews()
    {
        const auto isOpen = [] {
            // The choice of cards before a match isn't a view of its own.
            return NavigationManager::Instance()->StackSize() > 1 || Find("menu/selection").IsActive();
        };
        for (int step = 0; isOpen(); ++step) {
            ASSERT_LT(step, 60) << "the player can't leave " << View();
            // While a pack shows cards, the player can only leave it by choosing one and then keeping it.
            const auto cards = Find("pack_open/cards").GetComponentsInChildren<RevealCardEffect>();
            if (View() == "daily_reward_popup")
                Touch::Tap(0, -600); // a tap beside the reward closes the popup
            else if (View() != "pack_open" || cards.empty())
                Touch::PressBack();
            else if (Find("pack_open/bottom/bar").IsActive())
                Tap("pack_open/bottom/bar/keep", 1);
            else
                TapCardThatIsNew(cards);
            world.Run(1);
        }
    }

    using Finder = std::function<const SceneObject*()>;

    // ---- going to a button ----

    // Returns a function that goes from the home page to the button, by taps on the objects in `path`.
    Finder AfterTaps(std::vector<std::string> path, std::string button)
    {
        return [this, path = std::move(path), button = std::move(button)] {
            OpenPage(HomePage);
            for (const std::string& object : path)
                Tap(object, 1.5);
            return Scenes::Find(button);
        };
    }
    Finder InChallenges(const std::string& task)
    {
        return AfterTaps({"menu/pages/home/upper/challenges"}, "challenges_view/" + task + "/challenge/done/claim");
    }
    // Taps PLAY, though the energy isn't sufficient. This opens the popup that sells some.
    Finder WhenOutOfEnergy(std::string button)
    {
        return [this, button = std::move(button)]() -> const SceneObject* {
            if (EnergyMethods::AdditionalEnergyNeededForSelection() == 0) return nullptr;
            OpenPage(HomePage);
            Tap("menu/pages/home/play/button", 3);
            Tap("menu/selection/lower/go", 1.5);
            return Scenes::Find("out_of_energy_popup/" + button);
        };
    }
    // The returned function gives null if the product has been bought already: the player doesn't want a second one.
    Finder InShop(std::string product, std::string button)
    {
        return [this, product = std::move(product), button = std::move(button)]() -> const SceneObject* {
            OpenPage(ShopPage);
            TapProduct(product);
            // The first attempt has bought the product, unless its answer is still to come.
            const bool isSecondAttempt = std::exchange(lastWanted, product) == product;
            const bool isBought = isSecondAttempt && !Purchases::IsPending(product);
            return isBought ? nullptr : Scenes::Find(button);
        };
    }
    // For a popup that opens by itself when the player returns from a match.
    Finder AfterMatch(std::string button)
    {
        return [this, button = std::move(button)] {
            Scenes::Load("Main");
            world.Run(5);
            return Scenes::Find(button);
        };
    }

    const SceneObject* FindFriendReward()
    {
        const TWUserState& state = UserMethods::PlayerState();
        if (state.totalFriendRewardsClaimed >= state.totalFriendsRecruited) return nullptr;
        NavigationManager::Instance()->Push(*Find("invite_friends_popup").GetComponent<ViewController>());
        world.Run(1);
        return Scenes::Find("invite_friends_popup/content/invite_friends_cell/claim");
    }
    const SceneObject* FindSellButton(const std::string& card)
    {
        OpenPage(CardsPage);
        auto& page = *Find("menu/pages/cards").GetComponent<BoosterView>();
        page.ShowCardDescription(*page.GetCardInListWithName(card));
        world.Run(1.5);
        return Scenes::Find("card_info_popup/panel/sell");
    }
    const SceneObject* FindSellAllButton()
    {
        OpenPage(CardsPage);
        return Scenes::Find("menu/pages/cards/list/content/owned/spares/row/offer/button");
    }
    const SceneObject* FindEnterButton()
    {
        OpenPage(TournamentsPage);
        return TournamentOfTest::ShowsRun() ? nullptr : TournamentOfTest::EnterButtons("FEAST OF SPRING").front();
    }
    const SceneObject* FindRechargeButton(const std::string& card)
    {
        OpenMenusWithoutPopups(); // shows the run again, which `CloseAllViews` may have left with the back key
        OpenPage(TournamentsPage);
        Tap(TournamentOfTest::InRun("play"), 2);
        TapAt(TournamentOfTest::CardInList(card).GetComponent<BoxCollider>()->GetBounds().GetCenter(), 2);
        return Scenes::Find("card_info_popup/panel/recharge");
    }
    Finder InRun(std::string button)
    {
        return [this, button = std::move(button)] {
            OpenMenusWithoutPopups();
            OpenPage(TournamentsPage);
            return Scenes::Find(TournamentOfTest::InRun(button));
        };
    }
    const SceneObject* FindInRow(const std::string& name, const std::string& button)
    {
        OpenPage(FriendsTab);
        for (const FriendsBaseCell* cell :
             Find("menu/pages/friends/list/content").GetComponentsInChildren<FriendsBaseCell>())
            if (cell->GetUser() && cell->GetUser()->username == name) return cell->GetObject().Find(button);
        return nullptr;
    }
    // Taps the button in the row, and returns the "yes" of the alert that asks whether the player means it.
    const SceneObject* FindConfirmation(const std::string& name, const std::string& button)
    {
        const SceneObject* object = FindInRow(name, button);
        if (!object || !object->IsActive()) return nullptr;
        TapAt(object->GetTransform().GetPosition(), 1);
        return View() == "alert" ? &Find("alert/buttons").GetChild(0) : nullptr;
    }
    const SceneObject* TypeNameAndFindConfirm(const std::string& name)
    {
        if (UserMethods::Player()->userNameForTag == name) return nullptr;
        SelectUsernamePopup::Instance()->ShowSelectUserName();
        world.Run(1);
        Type("username_popup/name", name);
        return Scenes::Find("username_popup/confirm");
    }
    const SceneObject* TypeMessageAndFindSend(const std::string& message)
    {
        OpenPage(FriendsTab);
        TapRow(*this, "Linnea", "chat");
        for (const ChatMessageCell* cell : Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>())
            if (cell->GetTwChatMessage().m_chatMessage.Message == message) return nullptr;
        Type("chat_view/foot/field", message);
        return Scenes::Find("chat_view/foot/send");
    }
    const SceneObject* FindDailyCard()
    {
        OpenPage(ShopPage); // chooses the cards of the day at random
        return InShop("b_" + UserMethods::PlayerState().DailyCardsInShop->front(), "card_reveal_popup/offer/buy")();
    }
    const SceneObject* FindOffer()
    {
        OpenPage(ShopPage);
        Find("menu/pages/shop/list").GetComponent<ScrollRectWithBounce>()->ScrollToTop();
        const auto* offer = Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
        return offer ? offer->GetObject().Find("body/buy") : nullptr;
    }

    // ---- bringing about what a button needs ----

    void SetLevel(int32_t level)
    {
        const std::string document =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(level).minXp + 20});
        UserMethods::Player()->publicClientReadState = document;
        server->GetPlayers().WriteDocument(UserMethods::Player()->userId, Players::PublicReadDocument, document);
    }
    void ReachLevel(int32_t level)
    {
        SetLevel(level);
        LevelUpNote().Write(level); // the menus then show the popup for the new level
    }
    static void CompleteChallenges()
    {
        TWUserState& state = UserMethods::PlayerState();
        state.ActiveChallenges =
            TWUserState::List{"lay_tiles:0:75:3", "long_daily_quest:0:3:5"}; // the third part is the progress
        state.m_activeDailyChallenges.clear();
        state.GetActiveDailyChallenges(); // reads `ActiveChallenges` anew
        UserMethods::UpdatePlayerState();
    }
    static void UseUpEnergy()
    {
        TWUserState& state = UserMethods::PlayerState();
        state.SelectedBoosters = {"crown", "mirror", "first_aid"};
        state.SelectedBoostersLocal.reset();
        state.currentEnergy = 2; // less than these cards cost
        state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks();
        UserMethods::UpdatePlayerState();
    }
    // The rewards for all of these friends but the last have been claimed.
    void RecruitFriends(int32_t count)
    {
        // `Claim` only notes that a friend was recruited; it gives no reward.
        for (int32_t recruited = 1; recruited <= count; ++recruited)
            GetBooks().Claim(UserMethods::Player()->userId, InvitedFriendsRule, std::to_string(recruited), /*now=*/1);
        UserMethods::PlayerState().totalFriendRewardsClaimed = count - 1;
        UserMethods::UpdatePlayerState();
        KinlinkMethods::InitOnLogin(); // asks the backend how many friends were recruited
        world.Run(1);
        UserMethods::UpdatePlayerState();
    }
    void AddCardUsedInTournament(const std::string& card)
    {
        GetBooks().AddToInventory(UserMethods::Player()->userId, "b_" + card, 1);
        UserMethods::AddLocallyToInventory("b_" + card);
        UserMethods::PlayerState().TournamentBoosterUsages = {card};
        UserMethods::UpdatePlayerState();
    }
    void ProvidePhoto()
    {
        const std::filesystem::path photo = world.DataFolder() / "photo.png";
        ASSERT_TRUE(Texture(300, 300, {200, 30, 30, 255}).WritePng(photo));
        RecordingDevice::Current().picture = {.outcome = PickedPicture::Outcome::Chosen, .file = photo.string()};
    }
    void SetResultsOfRun(int32_t wins, int32_t losses)
    {
        SetTournamentWins(*server, wins);
        UserMethods::PlayerState().TournamentLosses = losses;
        UserMethods::UpdatePlayerState();
    }

    static void TapCardThatIsNew(const std::vector<RevealCardEffect*>& cards)
    {
        const auto isNew = [](const RevealCardEffect* card) {
            return !BoosterHelper::IsUserOwningBooster(card->GetBooster()->boosterInternalName);
        };
        const Vector3 position = (*std::ranges::find_if(cards, isNew))->GetTransform().GetPosition();
        const Vector2 point = Camera::ForLayer("_MainPerspective")->WorldToScreen(position) - Screen::GetSize() / 2.0f;
        Touch::Tap(point.x, point.y);
    }
    const std::shared_ptr<Backend> server = LocalPeers::Current().GetBackend();
};
