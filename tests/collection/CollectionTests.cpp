#include "collection/BoosterSectionCell.h"
#include "collection/BoosterView.h"
#include "platform/text/Text.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/collection/CollectorOfTest.h"
#include "ui/texts/LanguageSelection.h"

#include <algorithm>

namespace {

struct CollectionPage : testing::Test, CollectorOfTest {
    BoosterView* page = nullptr;

    void SetUp() override
    {
        OpenPage(CardsPage);
        page = Find("menu/pages/cards").GetComponent<BoosterView>();
    }
    BoosterMenuCard& Card(std::string_view name) const { return *page->GetCardInListWithName(name); }
    void Open(std::string_view name, double seconds = 1.5)
    {
        page->ShowCardDescription(Card(name));
        world.Run(seconds);
    }
    void Back(double seconds = 1.5)
    {
        Touch::PressBack();
        world.Run(seconds);
    }
    // The heading of each section that the page shows, with the number of its cards.
    static std::vector<std::string> Sections()
    {
        std::vector<std::string> sections;
        for (const BoosterSectionCell* section :
             Find("menu/pages/cards/list").GetComponentsInChildren<BoosterSectionCell>())
            sections.push_back(section->GetObject().Find("title")->GetComponent<TextMesh>()->GetText() + ": " +
                               std::to_string(section->GetAllBoosterCells().size()));
        return sections;
    }
    // How many copies of the card the player owns.
    static int64_t Count(const std::string& card)
    {
        const auto& inventory = *UserMethods::Player()->inventory;
        const auto item = std::ranges::find(inventory, "b_" + card, &OstrelConnector::Item::name);
        return item == inventory.end() ? 0 : item->count;
    }
    // What the page should show, calculated from the game's cards and the inventory.
    static std::vector<std::string> ExpectedSections()
    {
        const auto& cards = BoosterLoader::Instance()->GetAllBoosters();
        int owned = 0, toBeFound = 0;
        std::map<int, int> later; // how many cards each later level unlocks
        for (const auto& card : cards) {
            const int level = GameConfigMethods::GetLevelForLockedContent(card->boosterInternalName);
            const bool isLater = level > UserMethods::Player()->GetLevel();
            if (Count(card->boosterInternalName) > 0)
                ++owned;
            else if (isLater)
                ++later[level];
            else
                ++toBeFound;
        }
        std::vector<std::string> sections{
            FillText("YOUR CARDS {0}/{1}: {0}", {std::to_string(owned), std::to_string(cards.size())}),
            "STILL TO BE FOUND: " + std::to_string(toBeFound)};
        for (const auto& [level, count] : later)
            sections.push_back(
                FillText("IN THE SHOP FROM LEVEL {0}: {1}", {std::to_string(level), std::to_string(count)}));
        return sections;
    }
};

} // namespace

TEST_F(CollectionPage, HasSectionsForOwnedCardsForFindableOnesAndForEachLaterLevel)
{
    EXPECT_EQ(Sections(), ExpectedSections());
    EXPECT_TRUE(Sections().front().starts_with("YOUR CARDS 8/")) << Sections().front();
    // A card that the player's own level unlocks can be found.
    ASSERT_EQ(GameConfigMethods::GetLevelForLockedContent("harvest"), UserMethods::Player()->GetLevel());
    EXPECT_EQ(Card("harvest")
                  .GetComponentInParent<BoosterSectionCell>()
                  ->GetObject()
                  .Find("title")
                  ->GetComponent<TextMesh>()
                  ->GetText(),
              "STILL TO BE FOUND");

    const SceneObject& badge = Find("menu/tabs/cards/new/badge");
    EXPECT_TRUE(badge.IsActive());
    Open("twin"); // the only card that is marked as new
    EXPECT_FALSE(badge.IsActive());
    Back();

    UserMethods::Player()->inventory->push_back({"b_raven", 1});
    OpenPage(HomePage);
    OpenPage(CardsPage);
    EXPECT_EQ(Sections(), ExpectedSections());
    EXPECT_TRUE(Sections().front().starts_with("YOUR CARDS 9/")) << Sections().front();
}

TEST_F(CollectionPage, ShowsACardInItsPlaceAgainAfterItsPopup)
{
    const BoosterMenuCard& card = Card("mirror");
    const Vector3 position = card.GetTransform().GetPosition();
    Open("mirror");
    EXPECT_EQ(card.GetObject().GetLayer(), "_MainPopup");
    LanguageSelection::SetLocaliseFileFromLanguage(); // refills the list, but only once the popup has closed
    world.Run(1);
    EXPECT_EQ(card.GetBooster()->boosterInternalName, "mirror");
    EXPECT_EQ(View(), "card_info_popup");
    Back(0.25); // the card is still flying back
    Open("spark", 0.5);
    Back();
    if (View() != "cards") Back(); // the press may have come before the popup was open
    EXPECT_EQ(View(), "cards");
    const BoosterMenuCard& cardInList = Card("mirror");
    EXPECT_EQ(cardInList.GetObject().GetLayer(), "Default");
    EXPECT_EQ(cardInList.GetTransform().GetPosition(), position);
}

TEST_F(CollectionPage, SellsDuplicatesOfOneCardOrOfAll)
{
    const std::string offer = "menu/pages/cards/list/content/owned/spares/row/offer/";
    EXPECT_EQ(Text(offer + "text"), "Sell 6 spare cards");
    EXPECT_EQ(Text(offer + "button/label/price"), "130"); // a meteor for 75, 2 mirrors for 20 and 3 sparks for 5 each
    Open("mirror");
    EXPECT_EQ(Text("card_info_popup/count/text"), "x3");
    Tap("card_info_popup/panel/sell", 0.3);
    Screen::Save("card_sells");
    world.Run(2);
    EXPECT_EQ(Count("mirror"), 1);
    EXPECT_EQ(CommerceMethods::AvailableDust(), StartDust + 2 * 20);
    Screen::Save("card_sold");
    Back();
    EXPECT_EQ(Text(offer + "text"), "Sell 4 spare cards");

    OpenPage(HomePage);
    Tap("menu/tabs/cards", 0.2);
    Tap(offer + "button", 2); // too early: the page is still scrolling, so the tap was meant for something else
    EXPECT_EQ(CommerceMethods::AvailableDust(), StartDust + 2 * 20);

    // Another device has sold the duplicates of `spark`, so only the one of `meteor` can be sold.
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    books.AddToInventory(UserMethods::Player()->userId, "b_spark", -3);
    Tap(offer + "button", 2);
    EXPECT_EQ(View(), "alert");
    Screen::Save("spares_alert");
    Back();
    EXPECT_EQ(Count("spark"), 1);
    EXPECT_EQ(Count("meteor"), 1);
    EXPECT_EQ(CommerceMethods::AvailableDust(), StartDust + 2 * 20 + 75);
    Screen::Save("spares_sold");
    EXPECT_TRUE(Find("menu/pages/cards/list/content/owned/spares/row/sold").IsActive());
}
