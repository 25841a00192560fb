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
#include "tests/app/ThingsOfPlayer.h"
#include "tests/shop/ShopperOfTest.h"
#include "tests/social/FriendsPage.h"
#include "tests/social/OtherPlayers.h"
#include "tests/support/LevelWithoutCards.h"
#include "tests/tournaments/TournamentOfTest.h"

#include <memory>

struct Button {
    std::string name;
    Things brings;
    std::function<const SceneObject*()> find; // on a player's way there; null if nobody would press it any more
    std::function<void()> prepare = [] {};
};

enum class Page { Shop, Cards, Home, AfterMatch, Friends, Cups };
ENUMERATORS(Page, Shop, Cards, Home, AfterMatch, Friends, Cups)

// Every button that sends something, in the menus of a player of level 12. Add new ones here.
class ButtonsOfTest : public ShopperOfTest {
public:
    ButtonsOfTest() : ShopperOfTest({{1, 5000}, {10, 1000}, {11, 1000}})
    {
        Time::SetUtcNow(1'774'350'000'000); // a feast in spring
        OtherPlayers others{*server, NameOwnPlayer(*this, "Rowan")};
        constexpr int64_t Hour = 3600;
        others.Befriend(others.Add("Linnea", "4821", "otter", 1500), -Hour); // stays
        others.Befriend(others.Add("Bram", "2207", "badger", 900), 3 * Hour);
        server->GetFriendships().Invite(others.Add("Mara", "0377", "hare", 800), others.player);
        server->GetFriendships().Invite(others.player, others.Add("Arvid", "6145", "moose", 50));
        GetBooks().AddToInventory(others.player, "b_mirror", 4);
        GetBooks().AddToInventory(others.player, "b_crown", 3);
        UserMethods::Player()->inventory = GetBooks().GetInventory(others.player);
        BeAtLevel(12);
        world.Run(20); // the friends' lists come
    }
    using ShopperOfTest::ShopperOfTest;

    std::vector<Button> On(Page page)
    {
        switch (page) {
        case Page::Shop:
            return {{"gems", {-250, 10}, InShop("gem_pack_1", "product_info_popup/buy")},
                    {"coins", {100, -10}, InShop("coin_pack_1", "product_info_popup/buy")},
                    {"a pack", {0, -60, 0, 1}, InShop("booster_pack_premium_picker", "pack_open/offer/buy")},
                    {"a card of the day", {0, 0, -25, 1}, [this] { return FindDailyCard(); }},
                    {"energy", {-60}, InShop("Refill_all_energy", "product_info_popup/buy")},
                    {"unlimited energy", {0, -30}, InShop("Unlimited_energy_small", "product_info_popup/buy")},
                    {"the offer", {300, -30, 0, 2}, [this] { return FindOffer(); }}};
        case Page::Cards:
            return {{"spare mirrors", {0, 0, 60, -3}, [this] { return FindSpare("mirror"); }},
                    {"all spares", {0, 0, 150, -2}, [this] { return FindSpares(); }}};
        case Page::Home:
            return {{"a task's box", {40, 8, 8}, AmongTasks("daily"), [] { HaveTasks(); }},
                    {"a task's pack", {0, 0, 0, 1}, AmongTasks("long"), [] { HaveTasks(); }},
                    {"missing energy", {-30}, ToPlay("missing"), [] { BeHungry(); }},
                    {"all energy", {-60}, ToPlay("all"), [] { BeHungry(); }},
                    {"a tile back", {}, By({"menu/pages/home/tile"}, "tile_back_popup/cells/1")},
                    {"a name", {}, [this] { return FindName("Robin"); }},
                    {"a picture", {}, By({"menu/pages/home/lantern"}, "profile_view/portrait/camera"), [this] {
                         HavePhoto();
                     }}};
        case Page::AfterMatch:
            return {{"a gift", {0, 10}, AfterMatch("gift_popup/claim")},
                    {"a new level",
                     {100, 10},
                     AfterMatch("level_up_popup/continue"),
                     [this] { ReachLevel(LevelWithoutCards(GameConfigMethods::GetGameConfig())); }},
                    {"an invited friend's reward", {50}, [this] { return FindInvited(); }, [this] { HaveInvited(1); }},
                    {"the sixth one's", {300, 15}, [this] { return FindInvited(); }, [this] { HaveInvited(6); }}};
        case Page::Friends:
            return {{"an invitation", {0, 0, 0, 0, 1}, [this] { return FindInRow("Mara", "answer/accept"); }},
                    {"one that is taken back", {0, 0, 0, 0, -1}, [this] { return FindYes("Arvid", "remove"); }},
                    {"a line", {0, 0, 0, 0, 0, 1}, [this] { return FindLine("Good evening!"); }},
                    {"a challenge", {}, [this] { return FindInRow("Linnea", "play"); }}};
        case Page::Cups:
            return {
                {"the fee", {-250}, [this] { return FindCup(); }},
                {"a used card", {-25}, [this] { return FindUsedCard("lucky_dice"); }, [this] { UseUp("lucky_dice"); }},
                {"the yearly gift", {0, 0, 0, 1}, InCup("wick/bubble/collect"), [this] { HaveWonInCup(7, 0); }},
                {"the prize", {650}, InCup("claim"), [this] { HaveWonInCup(7, 3); }}};
        }
        return {};
    }

    // Twice, as an impatient finger does. False if it can't be reached.
    bool Press(const Button& button)
    {
        const SceneObject* object = button.find();
        if (!object || !object->IsActive()) return false;
        const Vector3 place = object->GetComponent<BoxCollider>()->GetBounds().GetCenter();
        const ClickableItem* item = Touch::FindItem(Camera::ForLayer(object->GetLayer())->WorldToScreen(place));
        const SceneObject* touched = item ? &item->GetObject() : nullptr;
        while (touched && touched != object)
            touched = touched->GetParent();
        if (!touched) return false;
        TapTwice(place);
        return true;
    }
    void TapTwice(Vector3 place)
    {
        TapAt(place, 0.1);
        TapAt(place, 0.2);
    }
    // Until nothing waits any more, and nothing lies open.
    void TakeWhatIsThere()
    {
        Settle();
        ComeHome();
        Settle();
    }

    std::string bought; // in the shop, as the player remembers

private:
    void Settle()
    {
        world.Run(1);
        EXPECT_TRUE(world.RunUntil([] { return Methods::QueueExecutor()->GetRequestsOut() == 0; }, 200));
        world.Run(1);
    }
    void ComeHome()
    {
        const auto isOpen = [] {
            return NavigationManager::Instance()->StackSize() > 1 || Find("menu/selection").IsActive();
        };
        for (int step = 0; isOpen(); ++step) {
            ASSERT_LT(step, 60) << "locked in " << View();
            const auto cards = Find("pack_open/cards").GetComponentsInChildren<RevealCardEffect>();
            if (View() == "daily_reward_popup")
                Touch::Tap(0, -600);
            else if (View() != "pack_open" || cards.empty())
                Touch::PressBack();
            else if (Find("pack_open/bottom/bar").IsActive())
                Tap("pack_open/bottom/bar/keep", 1);
            else
                TapNewCard(cards);
            world.Run(1);
        }
    }

    using Finder = std::function<const SceneObject*()>;

    // ---- ways ----

    Finder By(std::vector<std::string> way, std::string button)
    {
        return [this, way = std::move(way), button = std::move(button)] {
            OpenPage(2);
            for (const std::string& place : way)
                Tap(place, 1.5);
            return Scenes::Find(button);
        };
    }
    Finder AmongTasks(const std::string& task)
    {
        return By({"menu/pages/home/upper/challenges"}, "challenges_view/" + task + "/challenge/done/claim");
    }
    Finder ToPlay(std::string button)
    {
        return [this, button = std::move(button)]() -> const SceneObject* {
            if (EnergyMethods::AdditionalEnergyNeededForSelection() == 0) return nullptr;
            OpenPage(2);
            Tap("menu/pages/home/play/button", 3);
            Tap("menu/selection/lower/go", 1.5);
            return Scenes::Find("out_of_energy_popup/" + button);
        };
    }
    // Null once it has been bought: the player wants no second one.
    Finder InShop(std::string product, std::string button)
    {
        return [this, product = std::move(product), button = std::move(button)]() -> const SceneObject* {
            OpenPage(0);
            TapProduct(product);
            const bool isBought = std::exchange(bought, product) == product && !Purchases::IsPending(product);
            return isBought ? nullptr : Scenes::Find(button);
        };
    }
    // What opens by itself, once the menus are there again.
    Finder AfterMatch(std::string button)
    {
        return [this, button = std::move(button)] {
            Scenes::Load("Main");
            world.Run(5);
            return Scenes::Find(button);
        };
    }

    const SceneObject* FindInvited()
    {
        const TWUserState& state = UserMethods::PlayerState();
        if (state.totalFriendRewardsClaimed >= state.totalFriendsRecruited) return nullptr;
        NavigationManager::Instance()->Push(*Find("invite_friends_popup").GetComponent<ViewController>());
        world.Run(1);
        return Scenes::Find("invite_friends_popup/content/invite_friends_cell/claim");
    }
    const SceneObject* FindSpare(const std::string& card)
    {
        OpenPage(1);
        auto& page = *Find("menu/pages/cards").GetComponent<BoosterView>();
        page.ShowCardDescription(*page.GetCardInListWithName(card));
        world.Run(1.5);
        return Scenes::Find("card_info_popup/panel/sell");
    }
    const SceneObject* FindSpares()
    {
        OpenPage(1);
        return Scenes::Find("menu/pages/cards/list/content/owned/spares/row/offer/button");
    }
    const SceneObject* FindCup()
    {
        OpenPage(4);
        return TournamentOfTest::ShowsRun() ? nullptr : TournamentOfTest::EnterButtons("FEAST OF SPRING").front();
    }
    const SceneObject* FindUsedCard(const std::string& card)
    {
        OpenQuietMenus(); // on the way home the back key may have left the run, too
        OpenPage(4);
        Tap(TournamentOfTest::InRun("play"), 2);
        TapAt(TournamentOfTest::CardInList(card).GetComponent<BoxCollider>()->GetBounds().GetCenter(), 2);
        return Scenes::Find("card_info_popup/panel/recharge");
    }
    Finder InCup(std::string button)
    {
        return [this, button = std::move(button)] {
            OpenQuietMenus();
            OpenPage(4);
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
    const SceneObject* FindYes(const std::string& name, const std::string& button)
    {
        const SceneObject* object = FindInRow(name, button);
        if (!object || !object->IsActive()) return nullptr;
        TapAt(object->GetTransform().GetPosition(), 1);
        return View() == "alert" ? &Find("alert/buttons").GetChild(0) : nullptr;
    }
    const SceneObject* FindName(const std::string& name)
    {
        if (UserMethods::Player()->userNameForTag == name) return nullptr;
        SelectUsernamePopup::Instance()->ShowSelectUserName();
        world.Run(1);
        Type("username_popup/name", name);
        return Scenes::Find("username_popup/confirm");
    }
    const SceneObject* FindLine(const std::string& line)
    {
        OpenPage(FriendsTab);
        TapRow(*this, "Linnea", "chat");
        for (const ChatMessageCell* cell : Find("chat_view/list/content").GetComponentsInChildren<ChatMessageCell>())
            if (cell->GetTwChatMessage().m_chatMessage.Message == line) return nullptr;
        Type("chat_view/foot/field", line);
        return Scenes::Find("chat_view/foot/send");
    }
    const SceneObject* FindDailyCard()
    {
        OpenPage(0);
        return InShop("b_" + UserMethods::PlayerState().DailyCardsInShop->front(), "card_reveal_popup/offer/buy")();
    }
    const SceneObject* FindOffer()
    {
        OpenPage(0);
        Find("menu/pages/shop/list").GetComponent<ScrollRectWithBounce>()->ScrollToTop();
        const auto* offer = Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
        return offer ? offer->GetObject().Find("body/buy") : nullptr;
    }

    // ---- what makes them appear ----

    void BeAtLevel(int32_t level)
    {
        const std::string document =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(level).minXp + 20});
        UserMethods::Player()->publicClientReadState = document;
        server->GetPlayers().WriteDocument(UserMethods::Player()->userId, Players::PublicReadDocument, document);
    }
    void ReachLevel(int32_t level)
    {
        BeAtLevel(level);
        LevelUpNote().Write(level);
    }
    static void HaveTasks()
    {
        TWUserState& state = UserMethods::PlayerState();
        state.ActiveChallenges = TWUserState::List{"lay_tiles:0:75:3", "long_daily_quest:0:3:5"};
        state.m_activeDailyChallenges.clear();
        state.GetActiveDailyChallenges();
        UserMethods::UpdatePlayerState();
    }
    static void BeHungry()
    {
        TWUserState& state = UserMethods::PlayerState();
        state.SelectedBoosters = {"crown", "mirror", "first_aid"};
        state.SelectedBoostersLocal.reset();
        state.currentEnergy = 2;
        state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks();
        UserMethods::UpdatePlayerState();
    }
    void HaveInvited(int32_t friends)
    {
        for (int32_t invited = 1; invited <= friends; ++invited)
            GetBooks().Claim(UserMethods::Player()->userId, InvitedFriendsRule, std::to_string(invited), 1);
        UserMethods::PlayerState().totalFriendRewardsClaimed = friends - 1;
        UserMethods::UpdatePlayerState();
        KinlinkMethods::InitOnLogin();
        world.Run(1);
        UserMethods::UpdatePlayerState();
    }
    void UseUp(const std::string& card)
    {
        GetBooks().AddToInventory(UserMethods::Player()->userId, "b_" + card, 1);
        UserMethods::AddLocallyToInventory("b_" + card);
        UserMethods::PlayerState().TournamentBoosterUsages = {card};
        UserMethods::UpdatePlayerState();
    }
    void HavePhoto()
    {
        const std::filesystem::path photo = world.DataFolder() / "photo.png";
        ASSERT_TRUE(Texture(300, 300, {200, 30, 30, 255}).WritePng(photo));
        RecordingDevice::Current().picture = {.outcome = PickedPicture::Outcome::Chosen, .file = photo.string()};
    }
    void HaveWonInCup(int32_t wins, int32_t losses)
    {
        HaveWon(*server, wins);
        UserMethods::PlayerState().TournamentLosses = losses;
        UserMethods::UpdatePlayerState();
    }

    static void TapNewCard(const std::vector<RevealCardEffect*>& cards)
    {
        const auto isNew = [](const RevealCardEffect* card) {
            return !BoosterHelper::IsUserOwningBooster(card->GetBooster()->boosterInternalName);
        };
        const Vector3 place = (*std::ranges::find_if(cards, isNew))->GetTransform().GetPosition();
        const Vector2 point = Camera::ForLayer("_MainPerspective")->WorldToScreen(place) - Screen::GetSize() / 2.0f;
        Touch::Tap(point.x, point.y);
    }
    const std::shared_ptr<Backend> server = LocalPeers::Current().GetBackend();
};
