/*
 * Remembers a paid pack in the preferences until its card is kept, and finishes it later. Notes
 * are stored under one key per player, which `FinishEarlierPack` reads back. A note with a card
 * leads straight to buying that card, while a note with only a pack goes to `OpenEarlierPack`,
 * which shows the pack in this view.
 */
#include "collection/packs/BoosterPackOpen.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/NavigationManager.h"

// What is paid and not yet kept is noted on this device: the pack, and behind a space the card, once one was picked.

namespace {

constexpr float UntilTheMenuIsThere = 2;

std::string KeyOfPlayer()
{
    const auto player = UserMethods::Player();
    return "unfinished_pack_" + std::to_string(player ? player->userId : 0);
}

} // namespace

void BoosterPackOpen::NoteUnfinishedPack(const Booster* picked)
{
    Preferences::Current().Set(KeyOfPlayer(), m_product->name + (picked ? " " + picked->boosterInternalName : ""));
    Preferences::Current().Save();
}

void BoosterPackOpen::ForgetUnfinishedPack()
{
    if (!Preferences::Current().Has(KeyOfPlayer())) return;
    Preferences::Current().Delete(KeyOfPlayer());
    Preferences::Current().Save();
}

void BoosterPackOpen::FinishEarlierPack()
{
    const std::string noted = Preferences::Current().Get(KeyOfPlayer(), "");
    // Without a space, `end` is npos and `substr` takes the whole note; "a b" gives pack "a" and
    // card "b".
    const size_t end = noted.find(' ');
    const Product pack = CommerceMethods::GetProductWithName(noted.substr(0, end));
    // Returning here leaves the note in place for another call.
    if (!pack || m_waitingForPurchase || IsShown()) return;
    if (end == std::string::npos) return OpenEarlierPack(pack);
    ForgetUnfinishedPack();
    const std::string name = noted.substr(end + 1);
    const Product product = CommerceMethods::GetBoosterProduct(name);
    const Definition booster = BoosterLoader::Instance()->GetBoosterWithName(name);
    if (!product || !booster) return;
    // The callback doesn't capture the view, so a duplicate is sold even if the view is gone by
    // then.
    Purchases::Buy(*product, PriceOf(*product), 1, [product, booster](Purchases::Answer answer) {
        if (answer == Purchases::Answer::Bought) SellIfDuplicate(*product, *booster);
    });
}

// It waits for its turn among whatever opens by itself.
void BoosterPackOpen::OpenEarlierPack(const Product& pack)
{
    NavigationManager& navigation = *NavigationManager::Instance();
    navigation.CallLater(UntilTheMenuIsThere, WhileAlive(this, [this, pack, &navigation] {
                             // The state may have changed during the wait.
                             if (IsShown() || m_waitingForPurchase) return;
                             // Another view is open or moving, so this waits a further 2 seconds
                             // and checks again.
                             if (navigation.StackSize() > 1 || navigation.IsRunningViewAction())
                                 return OpenEarlierPack(pack);
                             SetupView(StoreCellType::BoosterPack, pack, nullptr, *m_ownPack, false);
                             m_revealStarted = m_isInterrupted = true;
                             navigation.Push(*m_viewController);
                         }));
}
