#include "home/SpinnerView.h"

#include "home/SpinnerViewCell.h"
#include "menus/MenuScroller.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/TarnwickUser.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/LanguageProvider.h"

#include <algorithm>
#include <optional>

REGISTER_COMPONENT(SpinnerView)

namespace {

constexpr size_t SlideCount = 3;
constexpr std::string_view Hint = "HintSlide"; // the template of all hints

void ShowBackgroundsOf(const SceneObject& slide, Sprite& top, Sprite& bottom)
{
    const auto& cell = *slide.GetComponent<SpinnerViewCell>();
    top.SetSprite(cell.GetTopBackground());
    bottom.SetSprite(cell.GetBottomBackground());
}

constexpr int64_t Free = 0; // what `WeightOfFee` returns for a tier without a fee

// Ranks a tier by its entry fee: the higher the fee, the greater the weight. Empty if the player can't enter the tier.
std::optional<int64_t> WeightOfFee(const Tournament& tournament, const TournamentTier& tier)
{
    constexpr int64_t GemWeight = 1'000'000; // any fee in gems outweighs one in coins

    const auto fee = CommerceMethods::GetProductWithName(tier.entryFeeProduct);
    if (!fee || fee->prices.empty()) {
        // A tournament for new players is free until the player has a result in it.
        const bool isFirstEntryFree = tournament.tutorial && !UserMethods::PlayerState().FreeTournamentUsed &&
                                      !TournamentHelper::GetTournamentHighestWins(tournament.tournamentTiers.front());
        return isFirstEntryFree ? std::optional(Free) : std::nullopt;
    }
    const CommercePrice& price = fee->prices.front();
    const std::string currency = price.GetCurrencyId();
    const bool isGems = currency == CommerceMethods::GemsCurrencyID;
    if ((!isGems && currency != CommerceMethods::CoinsCurrencyID) || price.amount <= 0 ||
        !CommerceMethods::CanAffordProduct(*fee, currency, /*amountOfProducts=*/1))
        return std::nullopt;
    return price.amount * (isGems ? GemWeight : 1);
}

} // namespace

void SpinnerView::OnStart()
{
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, [this] {
        if (IsActiveAndEnabled()) SetupSpinnerViews(GetRequestedViewList());
    });
    CommerceMethods::OnCommerceDetailsRecieved().Add(this, [this] {
        CommerceMethods::OnCommerceDetailsRecieved().Remove(this);
        if (IsActiveAndEnabled()) SetupSpinnerViews(GetRequestedViewList());
    });
}

void SpinnerView::OnEnable()
{
    m_slideTimeTicker = 0;
    SetupSpinnerViews(GetRequestedViewList());
}

void SpinnerView::OnDisable() { isAnimating = false; }

// ---- choosing the slides ----

std::vector<SpinnerView::SliderInQueue> SpinnerView::GetRequestedViewList()
{
    std::vector<SliderInQueue> slides;
    const auto player = UserMethods::Player();
    if (player && player->GetLevel() >= GameConfigMethods::GetGameConfig().tournamentUnlockedAtLevel)
        AddTournaments(slides);
    // These are enough to fill the places that are left.
    slides.insert(slides.end(), SlideCount, {Hint, /*dataObjectToShow=*/nullptr});
    return slides;
}

// Adds a tournament that is still to come, and the player's current one. Without a current one, adds the tournament
// with the highest fee that the player can pay; but a free one replaces all that stand before it in the list.
void SpinnerView::AddTournaments(std::vector<SliderInQueue>& slides)
{
    std::shared_ptr<const Tournament> upcoming, current, best;
    int64_t bestWeight = 0;
    for (const auto& tournament : TournamentMethods::GetAllTournaments()) {
        // `ShowTournament` only tells whether the tournament concerns the player.
        if (!TournamentHelper::IsTournamentProductsFetched(*tournament) || tournament->depricated ||
            !TournamentHelper::ShowTournament(*tournament))
            continue;
        if (std::ranges::any_of(tournament->tournamentTiers, TournamentHelper::IsTournamentTierActive)) {
            current = tournament; // the player takes part in one of its tiers
            continue;
        }
        if (!tournament->HasTournamentStarted()) { // not under way: still to come, or over
            if (!tournament->HasTournamentEnded()) upcoming = tournament;
            continue;
        }
        for (const TournamentTier& tier : tournament->tournamentTiers) {
            const std::optional<int64_t> weight = WeightOfFee(*tournament, tier);
            const bool isBetter = weight && (*weight == Free || *weight > bestWeight);
            if (!isBetter) continue;
            best = tournament;
            bestWeight = *weight;
        }
    }
    slides.push_back(upcoming ? SliderInQueue{"SlideUpcomingTournament", upcoming}
                              : SliderInQueue{Hint, /*dataObjectToShow=*/nullptr});
    if (current)
        slides.push_back({"SlideCurrentTournament", current});
    else if (best)
        slides.push_back({"SlideFreeTournament", best}); // may have a fee, despite the template's name
}

const SceneObject* SpinnerView::FindTemplate(std::string_view name) const
{
    const auto found =
        std::ranges::find_if(m_possibleSpinnerTemplates, [&](const auto& slide) { return slide->GetName() == name; });
    return found == m_possibleSpinnerTemplates.end() ? nullptr : found->Get();
}

void SpinnerView::SetupSpinnerViews(const std::vector<SliderInQueue>& requested)
{
    size_t built = 0;
    for (const SliderInQueue& slide : requested) {
        const SceneObject* slideTemplate = FindTemplate(slide.templateName);
        if (!slideTemplate) continue;
        if (built == SlideCount) break;
        if (built == m_currentViews.size()) m_currentViews.emplace_back();
        Ref<SceneObject>& view = m_currentViews[built++];
        // A tournament's slide is made anew, as its wins and fees may have changed.
        if (view && (view->GetName() != slide.templateName || slide.dataObjectToShow)) view->Destroy();
        if (!view) { // also if it was just destroyed
            view = SceneObject::Instantiate(*slideTemplate, &GetObject());
            view->SetName(slide.templateName);
        }
        view->GetComponent<SpinnerViewCell>()->SetupWithObject(slide.dataObjectToShow);
    }
    if (m_currentViews.empty()) return;
    m_animation->Stop(); // a slide may be on its way
    m_currentSliderIndex = std::min(m_currentSliderIndex, m_currentViews.size() - 1);
    for (const Ref<SceneObject>& view : m_currentViews)
        view->SetActive(false);
    SceneObject& current = *m_currentViews[m_currentSliderIndex];
    m_incomingSliderHolder->GetTransform().SetLocalPosition({0, 0, 0});
    current.SetParent(m_incomingSliderHolder.Get(), KeptTransform::Local);
    current.GetTransform().SetLocalPosition({0, 0, 0});
    current.SetActive(true);
    current.GetComponent<SpinnerViewCell>()->Show();
    ShowBackgroundsOf(current, *m_topBackground2, *m_bottomBackground2); // 2: of the incoming slide, or the only one
    ShowOutgoingBackground(false);
    PlaceDots();
}

// ---- moving on ----

void SpinnerView::OnUpdate()
{
    const MenuScroller* pager = MenuScroller::Instance();
    const ViewController* top = NavigationManager::Instance()->CurrentView();
    if (isAnimating || !pager || pager->IsScolling() || (top && top->isPopup)) {
        m_slideTimeTicker = 0;
        return;
    }
    m_slideTimeTicker += Time::Delta();
    if (m_slideTimeTicker <= m_autoSlideTime) return;
    SlideLeft();
    m_slideTimeTicker = 0;
}

void SpinnerView::Slide(int step)
{
    const size_t count = m_currentViews.size();
    if (isAnimating || count < 2) return;
    isAnimating = true;
    const size_t outgoing = m_currentSliderIndex;
    m_currentSliderIndex = (outgoing + count + static_cast<size_t>(step)) % count; // `step` may be -1
    const auto moveInto = [](SceneObject& slide, SceneObject& holder) {
        slide.SetParent(&holder, KeptTransform::Local);
        slide.GetTransform().SetLocalPosition({0, 0, 0});
        slide.SetActive(true);
    };
    moveInto(*m_currentViews[outgoing], *m_outgoingSliderHolder);
    ShowBackgroundsOf(*m_currentViews[outgoing], *m_topBackground1, *m_bottomBackground1);
    ShowBackgroundsOf(*m_currentViews[m_currentSliderIndex], *m_topBackground2, *m_bottomBackground2);
    ShowOutgoingBackground(true);
    moveInto(*m_currentViews[m_currentSliderIndex], *m_incomingSliderHolder);
    m_currentViews[m_currentSliderIndex]->GetComponent<SpinnerViewCell>()->Show();
    constexpr float DotDuration = 0.4f; // about as long as the slides move
    HighlightDot(DotDuration);
    StartSequence(PlaySlide(step > 0 ? "SpinnerSlideLeft" : "SpinnerSlideRight", outgoing));
}

// Ends at once if the player moves to another page of the menus.
Sequence SpinnerView::PlaySlide(std::string_view clip, size_t outgoing)
{
    const PlayingClip playing = m_animation->Play(clip);
    while (playing.IsPlaying() && !MenuScroller::Instance()->IsScolling())
        co_await NextFrame();
    m_animation->Stop();
    m_incomingSliderHolder->GetTransform().SetLocalPosition({0, 0, 0});
    ShowOutgoingBackground(false);
    m_currentViews[outgoing]->SetActive(false);
    isAnimating = false;
}

// While the carousel moves, the backgrounds of both slides are shown: the incoming slide's (2) fades in above the
// outgoing slide's (1).
void SpinnerView::ShowOutgoingBackground(bool show)
{
    m_topBackground1->GetObject().SetActive(show);
    m_bottomBackground1->GetObject().SetActive(show);
    if (!show) m_topBackground2->SetAlpha(1); // its fade may have been interrupted
}

// ---- the dots below the slides ----

void SpinnerView::PlaceDots()
{
    const auto count = static_cast<float>(m_currentViews.size());
    for (size_t i = 0; i < m_dotSprites.size(); ++i) {
        SceneObject& dot = m_dotSprites[i]->GetObject();
        dot.SetActive(i < m_currentViews.size());
        const Vector3 position = dot.GetTransform().GetLocalPosition();
        dot.GetTransform().SetLocalPosition(
            {(static_cast<float>(i) - (count - 1) / 2) * m_dotSpacing, position.y, position.z});
    }
    constexpr float AtOnce = 0;
    HighlightDot(AtOnce);
}

void SpinnerView::HighlightDot(float duration)
{
    constexpr float RestingScale = 0.8f; // of the dots of the other slides

    for (size_t i = 0; i < m_dotSprites.size(); ++i) {
        const bool isCurrent = i == m_currentSliderIndex;
        ScaleTo(m_dotSprites[i]->GetTransform(), isCurrent ? 1 : RestingScale, duration);
        ColorTo(*m_dotSprites[i], isCurrent ? m_currentDotColor : m_dotColor, duration);
    }
}
