#include "collection/packs/BoosterPack.h"
#include "collection/packs/SpreadCracks.h"
#include "effects/SpritePiece.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/Texture.h"
#include "platform/sound/Audio.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/collection/PackOfTest.h"
#include "tests/support/PictureStrip.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/tooltips/ToolTipPerspective.h"

#include <glm/geometric.hpp>

#include <set>

namespace {

constexpr int Coins = PackOfTest::Coins, Gems = PackOfTest::Gems, Dust = PackOfTest::Dust;
constexpr int GemsAfterPack = PackOfTest::StartGems - PackOfTest::PackPrice;
constexpr int GemsAfterSecondPick = GemsAfterPack - PackOfTest::RepickPrice;

} // namespace

// Every other answer of the backend gets lost. The waits before the screenshots are chosen to catch each stage of the
// animation.
TEST(Packs, GiveTheCardOfTheSecondPickThoughAnswersAreLost)
{
    PackOfTest menu;
    menu.network->losesAnswers = true;
    Screen::DrawOffscreen();
    PictureStrip strip;
    const auto runAndCapture = [&](double seconds) {
        menu.world.Run(seconds);
        strip.Add();
    };

    menu.Open();
    strip.Add();
    menu.Buy();
    runAndCapture(0.5);
    menu.WaitFor([&] { return menu.pack->GetComponentInChildren<BoosterPack>()->IsOpening(); });
    runAndCapture(1.7);
    runAndCapture(0.35);
    menu.WaitForCards();
    runAndCapture(1.5);
    EXPECT_EQ(menu.GetBalance(Gems), GemsAfterPack);

    RevealCardEffect& first = menu.NewCard();
    const auto unwanted = first.GetBooster();
    menu.TapCard(first);
    runAndCapture(0.55);
    menu.Pick(first); // also taps the card again, which does nothing
    strip.Add();
    menu.Tap("pack_open/bottom/bar/again", 0);
    menu.WaitForCards(8);
    runAndCapture(0.9);
    menu.world.Run(4); // until the cards lie face down again
    EXPECT_EQ(menu.GetBalance(Gems), GemsAfterSecondPick);

    const auto wanted = menu.NewCard().GetBooster();
    menu.Pick(menu.NewCard());
    strip.Add();
    const int soundsBefore = Audio::CountPosted("CARD_DROPED");
    menu.Tap("pack_open/bottom/bar/keep", 0);
    menu.WaitFor([&] { return Audio::CountPosted("CARD_DROPED") > soundsBefore; });
    EXPECT_EQ(PackOfTest::View(), "pack_open") << "the sound of the card came only when the view closed";
    menu.WaitFor([] { return PackOfTest::View() != "pack_open"; });
    runAndCapture(0.15);
    strip.Save("pack_strip");

    menu.world.Run(1);
    EXPECT_EQ(Audio::CountPosted("CARD_DROPED"), soundsBefore + 1) << "the sound of the card was played again";
    EXPECT_EQ(menu.CountOwned(*wanted), 1);
    EXPECT_EQ(menu.CountOwned(*unwanted), 0);
    EXPECT_EQ(menu.GetBalance(Gems), GemsAfterSecondPick);
    EXPECT_EQ(CommerceMethods::AvailableGems(), GemsAfterSecondPick);
    EXPECT_EQ(menu.pack->GetParent(), menu.cell.Get()) << "the pack isn't back in its cell of the shop";
}

TEST(Packs, SpreadTheirCracksAroundThinLines)
{
    Texture lines(256, 256, {0, 0, 0, 255});
    lines.SetPixel(100, 60, {255, 0, 0, 255});
    lines.SetPixel(100, 75, {90, 0, 0, 255});
    const auto cracks = SpreadCracks(lines);
    std::vector<int> near;
    for (int y = 60; y >= 49; --y)
        near.push_back(cracks->GetPixel(100, y).r);
    // Each pixel has 80 % of the red of the one before it, up to a distance of 10.
    EXPECT_EQ(near, (std::vector<int>{255, 204, 163, 130, 104, 83, 66, 52, 41, 32, 25, 0}));
    EXPECT_EQ(cracks->GetPixel(103, 63).r, 130) << "the red must spread diagonally, too";
    EXPECT_EQ(cracks->GetPixel(100, 75).r, 90) << "a weak line must keep its own red";
}

TEST(Packs, BurstAndAreWholeAgain)
{
    PackOfTest menu;
    auto& pack = *menu.pack->GetComponentInChildren<BoosterPack>();
    const SceneObject& parts = *pack.GetObject().Find("shake/turn/parts");
    const auto isWhole = [&] { return parts.Find("whole")->IsActive() && !parts.Find("fracture")->IsActive(); };
    const auto pieces = parts.GetComponentsInChildren<SpritePiece>(IncludeInactive);
    std::vector<Vector3> restPositions;
    for (const SpritePiece* piece : pieces)
        restPositions.push_back(piece->GetTransform().GetLocalPosition());
    menu.Open();
    menu.Buy();
    menu.WaitFor([&] { return !isWhole(); });
    menu.world.Run(1.6); // the pieces fly for 1.5 seconds
    // Pieces fly away from the middle, ten times as far up or down as to the side. Those of the gem only fly upwards.
    for (size_t i = 0; i < pieces.size(); ++i) {
        const bool isOfGem = pieces[i]->GetSprite() == "pack_gem";
        const Vector3 direction = glm::normalize(restPositions[i]);
        const Vector3 position = pieces[i]->GetTransform().GetLocalPosition();
        EXPECT_NEAR(position.x, restPositions[i].x + 500 * direction.x, 0.1);
        EXPECT_NEAR(position.y, restPositions[i].y + 5000 * (isOfGem ? std::abs(direction.y) : direction.y), 0.1);
        EXPECT_EQ(pieces[i]->GetTransform().GetLocalScale().x, 0);
    }
    menu.WaitFor(isWhole);

    pack.OnCardSpawn.Clear(); // the view must not deal cards for this opening
    pack.PlayOpening();
    menu.WaitFor([&] { return !isWhole(); });
    pack.ResetAnimation(); // as when another view covers the pack
    menu.world.Run(1);
    EXPECT_TRUE(isWhole());
    for (size_t i = 0; i < pieces.size(); ++i)
        EXPECT_EQ(pieces[i]->GetTransform().GetLocalPosition(), restPositions[i]);
}

TEST(Packs, GiveDustForACardThatThePlayerOwns)
{
    PackOfTest menu;
    Screen::DrawOffscreen();
    menu.OpenAndDeal("quest_pack");
    menu.world.Run(8); // after which the hint appears if there is no answer
    EXPECT_FALSE(menu.Find("pack_open/hint").IsActive()) << "the view says that there is no answer, though it has come";
    RevealCardEffect& card = menu.NewCard();
    const auto booster = card.GetBooster();
    menu.Give(*booster);
    const int64_t worth = CommerceMethods::GetBoosterProduct(booster->boosterInternalName)->sellPrices.at(0).amount;
    menu.Pick(card);
    Screen::Save("pack_duplicate");
    menu.Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(menu.View(), "shop");
    EXPECT_EQ(menu.CountOwned(*booster), 1) << "the duplicate wasn't sold";
    EXPECT_EQ(menu.GetBalance(Dust), PackOfTest::StartDust + worth);
    EXPECT_EQ(menu.GetBalance(Gems), PackOfTest::StartGems) << "a pack that is a reward must cost nothing";
}

TEST(Packs, OfferGemsIfThePlayerHasTooFewForAnotherPick)
{
    constexpr int Spent = 20, GemsLeft = GemsAfterPack - Spent;
    static_assert(GemsLeft < PackOfTest::RepickPrice);

    PackOfTest menu;
    Screen::DrawOffscreen();
    menu.GetBooks().Book(UserMethods::Player()->userId, Gems, -Spent, "test", /*now=*/0);
    CommerceMethods::UpdateAvailableGems();
    menu.world.Run(1);
    menu.OpenAndDeal();
    menu.Pick(*menu.Cards()[4]);
    menu.Tap("pack_open/bottom/bar/again", 1);
    Screen::Save("pack_gems");
    Touch::PressBack();
    menu.world.Run(1.5);
    EXPECT_EQ(menu.View(), "pack_open") << "the back key must close only the offer of gems";
    menu.Tap("pack_open/bottom/bar/again", 1);
    Scenes::SetFocus(true); // as if the next click also brought the window to the front
    menu.Tap("pack_open/bottom/gems/0", 2);
    EXPECT_EQ(menu.GetBalance(Gems), GemsLeft) << "the click that brought the window to the front has bought gems";
    menu.Tap("pack_open/bottom/gems/0", 0.3);
    menu.Tap("pack_open/bottom/gems/0", 2);
    EXPECT_EQ(menu.GetBalance(Gems), GemsLeft + 10) << "a double click must buy only once";
    EXPECT_EQ(menu.GetBalance(Coins), PackOfTest::StartCoins - 250); // the price of 10 gems
    menu.Tap("pack_open/bottom/bar/again", 5);
    EXPECT_EQ(menu.Cards().size(), 8u);
}

TEST(Packs, CanAlwaysBeLeft)
{
    PackOfTest menu;
    const auto isOpen = [] { return PackOfTest::View() == "pack_open"; };
    menu.Open();
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(menu.pack->GetParent(), menu.cell.Get());

    // If no answer comes, the player can leave after 8 seconds. The view reopens once the answer has come.
    menu.Open();
    menu.network->isBroken = true;
    menu.Buy();
    menu.world.Run(2);
    Touch::Tap(0, 600); // beside the pack
    menu.world.Run(1);
    EXPECT_TRUE(isOpen()) << "the view has closed before the timeout";
    menu.world.Run(6);
    Touch::Tap(0, 600);
    menu.world.Run(1);
    EXPECT_FALSE(isOpen()) << "the view can't be closed after the timeout";
    menu.network->isBroken = false;
    menu.WaitForCards();
    EXPECT_TRUE(isOpen());
    menu.world.Run(1.5);

    // If the backend refuses to give the card, the player can leave, too.
    const char* refusal = "not now";
    LocalPeers::Current().GetBackend()->Answer<OstrelConnector::RequestPurchase2>(
        [&](const auto&, BackendCall&) -> OstrelConnector::Purchase2Response { throw BackendError(refusal); });
    menu.Pick(*menu.Cards()[0]);
    menu.Tap("pack_open/bottom/bar/keep", 2);
    EXPECT_EQ(menu.View(), "alert");
    Touch::PressBack();
    menu.world.Run(1);
    refusal = "not_due"; // as when the backend has refunded the pack
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_FALSE(isOpen());

    refusal = "not now";
    CommerceMethods::LocalPredictGemChange(PackOfTest::PackPrice); // so that the game lets the player buy another pack
    menu.Open();
    menu.Buy();
    menu.world.Run(2);
    EXPECT_EQ(menu.View(), "alert");
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_TRUE(menu.Find("pack_open/offer/buy/up").IsActive()) << "the buy button is still disabled after a refusal";
    menu.cell->Destroy(); // the pack has no place in the shop any more
    Touch::PressBack();
    menu.world.Run(1);
    EXPECT_FALSE(isOpen());
    EXPECT_FALSE(menu.pack) << "the pack still exists, though its cell is gone";
}

TEST(Packs, GiveACardThatTheTutorialExplains)
{
    PackOfTest menu;
    menu.view.SetTutorialMode(true);
    menu.OpenAndDeal("quest_pack");
    menu.Pick(*menu.Cards()[8]); // any other would do, too
    const std::string picked = menu.Cards()[8]->GetBooster()->boosterInternalName;
    EXPECT_TRUE(picked == "bonus_rain" || picked == "discard" || picked == "any_tile") << picked;
    EXPECT_FALSE(menu.Find("pack_open/bottom/bar/again").IsActive());
    std::set<std::string> names;
    for (const RevealCardEffect* card : menu.Cards())
        names.insert(card->GetBooster()->boosterInternalName);
    EXPECT_EQ(names.size(), 9u) << "the picked card also lies in another slot";
}

TEST(Packs, FitNarrowScreensInGerman)
{
    PackOfTest menu;
    Screen::DrawOffscreen();
    LanguageSelection::SetAppLanguage(Language::de);
    LanguageSelection::SetLocaliseFileFromLanguage();
    menu.OpenAndDeal("quest_pack");
    Screen::SetSize({600, 1334});
    menu.Pick(*menu.Cards()[4]);
    menu.TapCard(*menu.Cards()[0]); // shows its tooltip
    menu.world.Run(0.7);
    Screen::Save("pack_picked_narrow_de");
    const Camera& camera = *Camera::ForLayer("_MainPerspective");
    for (const RevealCardEffect* card : menu.Cards()) {
        const float x = camera.WorldToScreen(card->GetTransform().GetPosition()).x;
        EXPECT_TRUE(x > 40 && x < 560) << "the edge of the screen cuts off a card, whose middle is at x = " << x;
    }
}

TEST(Packs, ShowTooltipsWhoseTitlesCutNoWord)
{
    CollectorOfTest menu;
    const auto& title = *MenuOfTest::Find("tooltip_perspective/texts/title").GetComponent<TextMesh>();
    for (const Language language :
         {Language::en, Language::de, Language::sv, Language::fr, Language::es, Language::it}) {
        LanguageSelection::SetAppLanguage(language);
        LanguageSelection::SetLocaliseFileFromLanguage();
        for (const auto& card : BoosterLoader::Instance()->GetAllBoosters()) {
            ToolTipPerspective::Instance()->ShowToolTip(/*centerPosition=*/{0, 0, 0}, /*size=*/{50, 50, 0},
                                                        card->NameLocalisationKey(), card->DescriptionLocalisationKey(),
                                                        Color());
            EXPECT_FALSE(title.CutsWord()) << title.GetLines();
        }
    }
}

TEST(RevealedCards, AreShownOneAfterAnotherWhateverTheirRarity)
{
    CollectorOfTest menu;
    SceneObject& object = SceneObject::Instantiate("reveal_card");
    object.SetLayerOfTree("_MainPopup");
    auto& reveal = *object.GetComponent<RevealCardEffect>();
    int opened = 0, finished = 0;
    reveal.OnCardCardOpenFinished.Add(&reveal, [&](const auto&) { ++opened; });
    reveal.OnRevealAnimationFinished.Add(&reveal, [&] { ++finished; });
    const auto basic = std::make_shared<Booster>(*BoosterLoader::Instance()->GetBoosterWithName("twin"));
    basic->rariry = RarityLevel::Basic;
    // The null pointer, as for a card that the game no longer has, is skipped.
    reveal.ShowBoosterReveal({basic, nullptr, BoosterLoader::Instance()->GetBoosterWithName("raven")},
                             /*autoTurn=*/false);
    const auto tap = [&](double seconds) {
        Touch::Tap(0, 0);
        menu.world.Run(seconds);
    };
    menu.world.Run(0.3);
    tap(0.7); // does nothing: the card hasn't appeared yet
    EXPECT_FALSE(reveal.IsCardRevealFinished());
    tap(1); // turns the card over
    tap(1); // does nothing: the card is still turning
    EXPECT_EQ(opened, 0);
    menu.world.Run(2);
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(reveal.GetBooster()->boosterInternalName, "raven") << "the next card must appear without a tap";
    EXPECT_FALSE(reveal.IsRevealEffectFinished());
    tap(4); // turns the second card over
    EXPECT_TRUE(reveal.IsRevealEffectFinished());
    EXPECT_EQ(finished, 0);
    tap(0.1);
    EXPECT_EQ(finished, 1);
}

// After a slow frame, it may be time for the card to turn before it has appeared.
TEST(RevealedCards, TurnWithoutATapEvenAfterASlowFrame)
{
    CollectorOfTest menu;
    SceneObject& object = SceneObject::Instantiate("reveal_card");
    auto& reveal = *object.GetComponent<RevealCardEffect>();
    reveal.ShowBoosterReveal({BoosterLoader::Instance()->GetBoosterWithName("twin")}, /*autoTurn=*/true);
    menu.world.Run(0.3);
    menu.world.Step(0.7); // the slow frame
    menu.world.Run(5);
    EXPECT_TRUE(reveal.IsRevealEffectFinished());
}

// Another view opens above the pack's when the player answers a friend's challenge, for example.
TEST(Packs, ContinueAfterAnotherViewHasCoveredThem)
{
    PackOfTest menu;
    auto& other = *MenuOfTest::Find("menu/pages/friends").GetComponent<ViewController>();
    const auto cover = [&](double seconds = 2) {
        NavigationManager::Instance()->Push(other);
        menu.world.Run(seconds);
        EXPECT_EQ(menu.View(), "friends");
        NavigationManager::Instance()->Pop(other);
        menu.world.Run(1);
        EXPECT_EQ(menu.View(), "pack_open");
    };
    menu.Open();
    menu.Buy();
    menu.world.Run(1); // the pack is opening
    cover();
    cover(0.1); // only for a moment
    menu.WaitForCards();
    menu.world.Run(1.5);
    menu.TapCard(menu.NewCard()); // the card is turning over
    cover();
    menu.WaitFor([] { return MenuOfTest::Find("pack_open/bottom/bar").IsActive(); });
    menu.world.Run(1);
    menu.Tap("pack_open/bottom/bar/again", 0.5); // the cards are being shuffled
    cover();
    menu.world.Run(2);
    EXPECT_EQ(menu.Cards().size(), 8u);
    const auto wanted = menu.NewCard().GetBooster();
    menu.Pick(menu.NewCard());
    CommerceMethods::LocalPredictGemChange(-GemsAfterSecondPick); // so that the next pick is too expensive
    menu.Tap("pack_open/bottom/bar/again", 1);
    Touch::PressBack();
    menu.world.Run(0.2); // the offer of gems is disappearing
    cover();
    menu.Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(menu.View(), "shop");
    EXPECT_EQ(menu.CountOwned(*wanted), 1);
    EXPECT_EQ(menu.GetBalance(Gems), GemsAfterSecondPick);
}

TEST(Packs, AreFinishedAfterTheGameWasClosed)
{
    PackOfTest menu;
    const auto restart = [&] {
        menu.OpenMenusWithoutPopups();
        menu.world.Run(1);
    };
    menu.OpenAndDeal();
    restart();
    EXPECT_EQ(menu.View(), "pack_open") << "a pack without a picked card must reopen";
    menu.WaitForCards();
    menu.world.Run(1.5);
    const auto picked = menu.NewCard().GetBooster();
    menu.TapCard(menu.NewCard());
    EXPECT_EQ(menu.CountOwned(*picked), 0) << "the card is only picked, but was kept already";
    restart();
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.CountOwned(*picked), 1) << "the next start hasn't kept the picked card";
    EXPECT_EQ(menu.GetBalance(Gems), GemsAfterPack);
    restart();
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.CountOwned(*picked), 1) << "the second start has kept the card again";
}

TEST(Packs, AreBlueIfTheyAreFree)
{
    // A free pack, whose cover is blue, and one that is for sale.
    for (const auto& [product, book] :
         {std::pair("quest_pack", "pack_book_common"), {"booster_pack_premium_picker", "pack_book"}}) {
        PackOfTest menu;
        menu.OpenAndDeal(product);
        menu.OpenMenusWithoutPopups(); // the unfinished pack reopens by itself, with the view's own picture of a pack
        menu.WaitForCards();
        menu.world.Run(4);
        const SceneObject& face = menu.Find("pack_open/own_pack/pack/shake/turn/parts/whole/book/face");
        EXPECT_EQ(face.GetComponent<Sprite>()->GetSprite(), book);
    }
}

// After the game was closed, the backend answers late.
TEST(Packs, CanBeOpenedWhileTheirCardIsBeingKept)
{
    // The answer comes while the view opens, while the card moves up, or while the card's description appears.
    for (const double secondsUntilAnswer : {0.1, 3.3, 4.8}) {
        SCOPED_TRACE(secondsUntilAnswer);
        PackOfTest menu;
        menu.OpenAndDeal();
        const auto picked = menu.NewCard().GetBooster();
        menu.TapCard(menu.NewCard());
        // The same as `OpenMenusWithoutPopups`, but the backend's answers are held back from the first frame on.
        Scenes::Load("Main");
        menu.world.Step();
        menu.Find("popup_queue").SetActive(false);
        menu.network->holdsPurchases = true;
        Methods::QueueExecutor()->Executor = menu.network;
        menu.world.Run(3);
        menu.OpenPage(menu.ShopPage);
        menu.TapProduct("booster_pack_premium_picker", secondsUntilAnswer);
        menu.network->holdsPurchases = false;
        menu.WaitFor([&] { return menu.View() == "shop"; });
        EXPECT_EQ(menu.CountOwned(*picked), 1);
    }
}

TEST(Packs, ReopenAfterPopupsOfTheGamesStart)
{
    PackOfTest menu;
    menu.OpenAndDeal();
    Scenes::Load("Main");
    menu.world.Run(6);
    ASSERT_EQ(menu.View(), "username_popup");
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 4);
    EXPECT_EQ(menu.View(), "pack_open");
}
