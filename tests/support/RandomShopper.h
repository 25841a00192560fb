#pragma once

#include "collection/packs/RevealCardEffect.h"
#include "menus/BoosterMenuCard.h"
#include "menus/StoreCell.h"
#include "peers/backend/Catalogue.h"
#include "peers/backend/FreeProducts.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/Random.h"
#include "platform/touch/ClickableItem.h"
#include "services/Methods.h"
#include "services/boosters/BoosterHelper.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/CommerceMethods.h"
#include "tests/support/Chance.h"
#include "tests/support/MenuOfTest.h"
#include "tests/support/NetworkOfTest.h"
#include "tests/support/TournamentLedger.h"
#include "tests/support/TournamentWins.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <array>
#include <set>

// A player who taps at random on what can be bought, opened or claimed, while the connection is slow, breaks, or loses
// answers.
class RandomShopper : public MenuOfTest {
public:
    RandomShopper(const std::filesystem::path& files, int64_t now, uint32_t seed)
        : MenuOfTest(files, now), m_chance(seed)
    {
        Random::Seed(static_cast<int32_t>(seed));
        Methods::QueueExecutor()->Executor = m_network;
    }

    // Views in which the player taps on anything, and the buttons that lead to them. Add each new view in which players
    // can get or lose something.
    std::set<std::string_view> views = {"shop",
                                        "challenges_view",
                                        "daily_reward_popup",
                                        "product_info_popup",
                                        "card_reveal_popup",
                                        "card_info_popup",
                                        "out_of_currency_popup",
                                        "alert",
                                        "pack_open",
                                        "tournaments",
                                        "tournament_reward_popup"};
    std::vector<std::string_view> viewButtons = {"menu/tabs/shop", "menu/tabs/home", "menu/pages/home/upper/challenges",
                                                 "menu/tabs/tournaments"};

    void TapAtRandom(double seconds)
    {
        for (const double end = Time::Now() + seconds; Time::Now() < end;) {
            if (m_chance.Happens(0.1)) ChangeNetwork();
            if (m_chance.Happens(0.03)) SpendOnAnotherDevice();
            TouchSomething();
            world.Run(m_chance.Happens(0.3) ? 0.05 : m_chance.Between(0.1, 3));
            TournamentLedger().RecordRun();
        }
    }

    // Repairs the connection, waits for all answers, and closes all views. Picks a card from an opened pack.
    void FinishRequestsAndViews()
    {
        m_network->isBroken = m_network->failsPurchases = m_network->losesAnswers = false;
        m_network->delay = 0;
        world.RunUntil([] { return Methods::QueueExecutor()->GetRequestsOut() == 0; }, 200);
        world.Run(5);
        // The menus themselves are the one view that stays. Takes at least ten steps, in case another view opens late.
        for (int step = 0; step < 60 && (step < 10 || NavigationManager::Instance()->StackSize() > 1); ++step) {
            if (View() == "daily_reward_popup")
                Touch::Tap(0, -600); // the back key doesn't close it, only a tap beside it
            else if (View() != "pack_open")
                Touch::PressBack();
            else if (Find("pack_open/bottom/bar").IsActive())
                Tap("pack_open/bottom/bar/keep", 1); // the card that was picked
            else if (const auto cards = PackCards(); !cards.empty())
                TapCard(*cards[0]);
            else
                Touch::PressBack();
            world.Run(2);
        }
        EXPECT_EQ(NavigationManager::Instance()->StackSize(), 1u) << "a view is still open: " << View();
    }

    // Counts the packs that are paid for, but from which no card has been picked yet: the backend's table `packs` holds
    // no others.
    static int64_t CountOpenPacks() { return Count("packs WHERE player = ?"); }

    // Expects that the player has just the cards that were paid for, claimed or won, and sees the backend's balances.
    void ExpectSameAsBooks() const
    {
        Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
        const int64_t player = UserMethods::Player()->userId;
        const auto countBookings = [](const std::string& what) {
            return Count("bookings WHERE player = ? AND " + what);
        };
        // Each pack gives one card, whether it was bought or is the reward for a task. A positive amount is a refund,
        // or the price of a sold card. The names of cards begin with "b_".
        constexpr const char* Pack = "reason = 'booster_pack_premium_picker'";
        const int64_t packs = countBookings("amount < 0 AND " + std::string(Pack)) -
                              countBookings("amount > 0 AND " + std::string(Pack)) +
                              books.CountClaims(player, TaskRule + "quest_pack");
        const int64_t bought =
            countBookings("amount < 0 AND reason GLOB 'b_*'") + countBookings("amount < 0 AND reason = 'StarterPack'");
        const int64_t sold = countBookings("amount > 0 AND reason GLOB 'b_*'");
        int64_t cards = 0;
        for (const auto& item : books.GetInventory(player))
            if (item.name.starts_with("b_")) cards += item.count;
        EXPECT_EQ(CountOpenPacks(), 0) << "a paid pack has given no card";
        TournamentLedger tournaments;
        tournaments.RecordRun();
        tournaments.ExpectAllPaid();
        EXPECT_EQ(cards, StartCards + packs + bought - sold + tournaments.CountCards())
            << packs << " packs, " << bought << " cards bought, " << sold << " sold, " << tournaments.CountCards()
            << " won";
        EXPECT_EQ(CommerceMethods::AvailableCoins(), books.GetBalance(player, Coins));
        EXPECT_EQ(CommerceMethods::AvailableGems(), books.GetBalance(player, Gems));
        EXPECT_EQ(CommerceMethods::AvailableDust(), books.GetBalance(player, Dust));
        if (countBookings("amount < 0 AND reason GLOB 'Unlimited_energy*'") > 0)
            EXPECT_NE(UserMethods::PlayerState().UnlimitedEnergyTimestamp, 0)
                << "unlimited energy was paid for, but hasn't begun";
    }

private:
    static constexpr int64_t StartCards = 3; // of a new player

    // Counts rows of the database. `rows` has a table and a condition, in which "?" stands for the player.
    static int64_t Count(const std::string& rows)
    {
        Database& database = LocalPeers::Current().GetBackend()->GetPlayers().GetDatabase();
        return database.Run("SELECT COUNT(*) FROM " + rows, {UserMethods::Player()->userId})[0].Integer(0);
    }
    static std::vector<RevealCardEffect*> PackCards()
    {
        return Find("pack_open/cards").GetComponentsInChildren<RevealCardEffect>();
    }
    void TapCard(const RevealCardEffect& card)
    {
        const Vector2 point = Camera::ForLayer("_MainPerspective")->WorldToScreen(card.GetTransform().GetPosition()) -
                              Screen::GetSize() / 2.0f;
        Touch::Tap(point.x, point.y);
    }

    void ChangeNetwork()
    {
        constexpr std::array Delays = {0.0, 0.3, 3.0, 9.0}; // seconds

        m_network->isBroken = m_chance.Happens(0.2);
        m_network->failsPurchases = m_chance.Happens(0.2);
        m_network->losesAnswers = m_chance.Happens(0.3);
        m_network->delay = Delays.at(static_cast<size_t>(m_chance.Below(Delays.size())));
    }
    // Takes half of the player's coins or gems from the backend's books. This device doesn't know it, and shows too
    // high a balance from then on.
    void SpendOnAnotherDevice()
    {
        Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
        const int64_t player = UserMethods::Player()->userId;
        const int32_t currency = m_chance.Happens(0.5) ? Coins : Gems;
        const int64_t amount = books.GetBalance(player, currency) / 2;
        if (amount > 0) books.Book(player, currency, -amount, "another device", /*now=*/0);
    }
    // Plays some matches of a tournament, without showing them: uses up the chosen cards, and records who has won.
    void PlayTournamentMatches()
    {
        if (m_network->isBroken) return; // no opponent can be found
        for (const std::string& card : BoosterHelper::GetSelectedHand(BoosterSelectType::Tournament))
            if (const auto booster = BoosterLoader::Instance()->GetBoosterWithName(card))
                TournamentMethods::SetBoosterAsConsumed(*booster);
        const auto mustClaimFirst = [tournament = TournamentHelper::GetActiveTournament()] {
            return TournamentHelper::IsTournamentOver(tournament.get()) ||
                   TournamentHelper::CanUserClaimOneTimeReward(*tournament,
                                                               *TournamentHelper::GetActiveTournamentTier());
        };
        do
            EndTournamentMatch(*LocalPeers::Current().GetBackend(), /*won=*/m_chance.Happens(0.8));
        while (!mustClaimFirst() && m_chance.Happens(0.7));
        OpenMenusWithoutPopups();
    }
    void ChooseCard()
    {
        const auto cards = Find("menu/selection/upper/list").GetComponentsInChildren<BoosterMenuCard>();
        TapOn(*cards[static_cast<size_t>(m_chance.Below(cards.size()))]);
    }
    void TouchSomething()
    {
        if (m_chance.Happens(0.1)) return Touch::PressBack();
        if (View() == "tournaments" && Find("menu/selection").IsActive()) // chooses cards for a tournament match
            return m_chance.Happens(0.6) ? PlayTournamentMatches() : ChooseCard();
        SceneObject& view = NavigationManager::Instance()->CurrentView()->GetObject();
        const bool isPage = view.GetName() == "shop" || view.GetName() == "tournaments";
        if (!views.contains(view.GetName()) || (isPage && m_chance.Happens(0.1))) // goes to another view
            return Tap(viewButtons[static_cast<size_t>(m_chance.Below(viewButtons.size()))], /*seconds=*/0);
        if (const auto cards = PackCards(); !cards.empty() && view.GetName() == "pack_open" && m_chance.Happens(0.5))
            return TapCard(*cards[static_cast<size_t>(m_chance.Below(cards.size()))]);
        // Mostly things that are sold here. If there are none, mostly buttons.
        const auto cells = view.GetComponentsInChildren<StoreCell>();
        const auto buttons = view.GetComponentsInChildren<ButtonStateDisplay>();
        if (!cells.empty() && m_chance.Happens(0.8))
            TapOn(*cells[static_cast<size_t>(m_chance.Below(cells.size()))]);
        else if (!buttons.empty() && m_chance.Happens(0.8))
            TapOn(*buttons[static_cast<size_t>(m_chance.Below(buttons.size()))]);
        else if (const auto items = view.GetComponentsInChildren<ClickableItem>(); !items.empty())
            TapOn(*items[static_cast<size_t>(m_chance.Below(items.size()))]);
    }
    // If the item is in a list, first scrolls it to the middle of the screen.
    void TapOn(const Component& item)
    {
        if (auto* list = item.GetComponentInParent<ScrollRectWithBounce>()) {
            const float contentY = list->GetObject().Find("content")->GetTransform().GetLocalPosition().y;
            list->SetScrollYPosition(contentY - item.GetTransform().GetPosition().y);
            world.Run(0.2);
        }
        if (const auto* area = item.GetComponent<BoxCollider>()) TapAt(area->GetBounds().GetCenter(), /*seconds=*/0);
    }

    Chance m_chance;
    const std::shared_ptr<NetworkOfTest> m_network = std::make_shared<NetworkOfTest>();
};
