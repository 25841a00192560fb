#include "collection/BoosterCardReveal.h"
#include "collection/BoosterView.h"
#include "collection/packs/BoosterPackOpen.h"
#include "effects/screen/FullScreenBlur2.h"
#include "menus/BoosterMenuCard.h"
#include "menus/DailyRewardController.h"
#include "menus/MenuScroller.h"
#include "menus/OutOfCurrencyPopup.h"
#include "platform/objects/Random.h"
#include "platform/sound/Audio.h"
#include "realtime/states/RtpRequests.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/EnergyMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "shop/ProductInfoPopup.h"
#include "social/challenges/FriendChallenge.h"
#include "social/chat/ChatView.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/support/LookOfView.h"
#include "tournaments/TournamentPrizeRuleList.h"
#include "ui/alerts/Alert.h"

#include <functional>
#include <map>
#include <optional>
#include <set>

// The tests find the views in the scene of the menus, so that they include new ones. A view that must be told what to
// show needs an entry in `setups`.
namespace {

constexpr double Frame = 0.1;
constexpr int ShopPage = 0, CardsPage = 1, HomePage = 2;

constexpr int Parts = 4; // each test runs with a quarter of the views, so that the quarters can run in parallel

struct EveryView : testing::TestWithParam<int> {
    EveryView()
    {
        Screen::DrawOffscreen();
        // These change with time, whether a view is opened or not.
        MenuOfTest::Find("menu/pages/home/carousel").SetActive(false);
        MenuOfTest::Find("pregame_view/hint").SetActive(false);
        UserMethods::PlayerState().currentEnergy = EnergyConfigMethods::GetMaxEnergy();
        EnergyMethods::OnEnergyChanged()();
        int count = 0;
        for (ViewController* view : Scenes::FindComponents<ViewController>(IncludeInactive))
            if (view->m_viewName != ViewNames::TournamentClaimReward && // its chest can be opened only once
                count++ % Parts == GetParam())
                views.emplace_back(view);
        Run(3); // until the energy bar no longer moves
    }

    void Run(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += Frame)
            menu.world.Step(Frame);
    }

    void Open(ViewController& view)
    {
        Random::Seed(1); // some views show something at random
        const std::string& name = view.GetObject().GetName();
        const auto page = PageOf(view);
        // Goes to another page first, so that the view's page opens anew.
        MenuScroller::Instance()->SetPage(page == ShopPage ? CardsPage : ShopPage);
        Run(0.1);
        MenuScroller::Instance()->SetPage(page.value_or(HomePage));
        if (!page) {
            Run(0.1);
            if (const auto setup = setups.find(name); setup != setups.end()) setup->second();
            if (!NavigationManager::Instance()->HasViewControllerInStack(view))
                NavigationManager::Instance()->Push(view);
        }
        Run(1.2);
    }
    void Close(ViewController& view)
    {
        if (PageOf(view)) return;
        Touch::PressBack();
        Run(0.6);
        if (!NavigationManager::Instance()->HasViewControllerInStack(view)) return;
        NavigationManager::Instance()->Pop(view); // the back key doesn't close every view
        Run(0.6);
    }
    // Returns the page of the menus that the view is, if it is one.
    static std::optional<int> PageOf(const ViewController& view)
    {
        const SceneObject& pages = MenuOfTest::Find("menu/pages");
        for (int page = 0; page < MenuScroller::Instance()->PageCount(); ++page)
            if (&pages.GetChild(static_cast<size_t>(page)) == &view.GetObject()) return page;
        return {};
    }

    // Also waits until the page has created its list of cards.
    BoosterView& OpenCardsPage()
    {
        MenuScroller::Instance()->SetPage(CardsPage);
        Run(0.3);
        return *MenuOfTest::Find("menu/pages/cards").GetComponent<BoosterView>();
    }
    SceneObject& FindPackInShop()
    {
        MenuScroller::Instance()->SetPage(ShopPage);
        Run(0.3);
        for (const StoreCell* cell : MenuOfTest::Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>())
            if (cell->GetCellType() == StoreCellType::BoosterPack) return *cell->GetBoosterPack();
        throw std::runtime_error("the shop has no pack");
    }
    template <class Popup>
    static Popup& Find()
    {
        return *Scenes::FindComponent<Popup>(IncludeInactive);
    }

    CollectorOfTest menu;
    std::vector<Ref<ViewController>> views;
    const std::shared_ptr<TarnwickUser> otherPlayer = [] {
        auto user = std::make_shared<TarnwickUser>();
        user->userId = 77;
        user->username = user->userNameForTag = "Wren";
        return user;
    }();
    // What to do before a view opens, by its name.
    const std::map<std::string, std::function<void()>> setups{
        {"alert", [] { Alert::Instance()->ShowSimpleError("Title", "Message"); }},
        {"card_info_popup",
         [this] {
             BoosterView& cards = OpenCardsPage();
             cards.ShowCardDescription(*cards.GetCardInListWithName("mirror"));
         }},
        {"card_reveal_popup",
         [this] {
             Find<BoosterCardReveal>().SetupView(StoreCellType::DailyCard, CommerceMethods::GetBoosterProduct("beacon"),
                                                 BoosterLoader::Instance()->GetBoosterWithName("beacon"),
                                                 &OpenCardsPage().GetCardInListWithName("beacon")->GetObject());
         }},
        {"pack_open",
         [this] {
             BoosterPackOpen::Instance()->SetupView(StoreCellType::BoosterPack,
                                                    CommerceMethods::GetProductWithName("booster_pack_premium_picker"),
                                                    nullptr, FindPackInShop());
         }},
        {"daily_reward_popup",
         [] { DailyRewardController::Instance()->Show(MenuOfTest::Find("menu/pages/home/upper/challenges")); }},
        {"product_info_popup",
         [] {
             Find<ProductInfoPopup>().SetupView(CommerceMethods::GetProductWithName("gem_pack_2"),
                                                StoreCellType::CoinPack); // any type but energy looks the same
         }},
        {"out_of_currency_popup",
         [] {
             constexpr int Coins = 1;
             OutOfCurrencyPopup::Instance()->SetupView(Coins);
         }},
        {"tournament_prize_ladder",
         [] {
             const auto cup = TournamentMethods::GetAllTournaments().front();
             TournamentPrizeRuleList::Open(*cup, cup->tournamentTiers.front());
         }},
        {"chat_view", [this] { Find<ChatView>().SetUpChatViewWithoutChat(otherPlayer); }},
        {"friend_challenge_popup",
         [this] {
             Find<FriendChallenge>().ReceivedChallenge({.challengerUserId = otherPlayer->userId, .language = "en"});
         }},
    };
};

} // namespace

TEST_P(EveryView, LooksTheSameEachTimeItOpens)
{
    Screen::SetSize({375, 667});
    for (const Ref<ViewController>& view : views) {
        const std::string& name = view->GetObject().GetName();
        Open(*view);
        const LookOfView first(menu.world);
        for (int time = 2; time <= 3; ++time) {
            Close(*view);
            Open(*view);
            const std::string difference = first.DifferenceTo(LookOfView(menu.world));
            EXPECT_EQ(difference, "") << name << " looks different when it opens for the " << time << ". time";
            if (!difference.empty()) Screen::Save("again_" + name);
        }
        Close(*view);
    }
}

// When the window changes its size while a view is open, the view must look as if it had been opened at that size.
TEST_P(EveryView, AdaptsToTheSizeOfTheWindow)
{
    constexpr Vector2 Tall{180, 400};

    for (const Ref<ViewController>& view : views) {
        const std::string& name = view->GetObject().GetName();
        if (view->GetObject().GetComponentInChildren<FullScreenBlur2>(IncludeInactive))
            continue; // its background stays the picture that was taken when it opened
        Screen::SetSize(Tall);
        Open(*view);
        for (const Vector2 size : {Vector2(225, 400), Vector2(533, 400), Vector2(711, 400), Vector2(933, 400), Tall}) {
            Screen::SetSize(size);
            Run(0.4);
            const LookOfView changed(menu.world);
            const auto picture = Screen::Capture();
            Close(*view);
            Open(*view);
            const std::string difference = changed.DifferenceTo(LookOfView(menu.world));
            EXPECT_EQ(difference, "") << name << " hasn't adapted to a window of " << size.x << " x " << size.y;
            if (difference.empty()) continue;
            picture->WritePng("build/screens/window_" + name + "_changed.png");
            Screen::Save("window_" + name + "_opened");
        }
        Close(*view);
    }
}

// The sound may be the popup's own, or that of all popups.
TEST_P(EveryView, PlaysOneSoundWhenAPopupOpensAndOneWhenItCloses)
{
    // The first two are silent, and the third one opens a chest, which has sounds of its own.
    const std::set<std::string_view> exceptions{"blocker_spinner", "debug_menu", "daily_reward_popup"};
    const auto countSounds = [] { return std::ssize(Audio::Posted()) - Audio::CountPosted("MUSIC_MENU"); };
    EXPECT_EQ(Audio::CountPosted("POPUP_OPEN") + Audio::CountPosted("POPUP_CLOSE"), 0)
        << "a popup is heard while the menus start";
    for (const Ref<ViewController>& view : views) {
        const std::string& name = view->GetObject().GetName();
        if (!view->isPopup || exceptions.contains(name)) continue;
        const auto before = countSounds();
        Open(*view);
        EXPECT_EQ(countSounds(), before + 1) << "after opening " << name;
        Close(*view);
        EXPECT_EQ(countSounds(), before + 2) << "after closing " << name;
    }
}

INSTANTIATE_TEST_SUITE_P(, EveryView, testing::Range(0, Parts));
