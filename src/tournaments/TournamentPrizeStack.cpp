/*
 * Shows one prize as a picture with an amount, and remembers its type and amount for the getters.
 * `SetupPrizeStack` must come first, as it chooses the picture and the text's colour. After that,
 * `UpdateAmount` replaces text and stored amount together, while `IncrementScore` lets only the
 * text count up.
 */
#include "tournaments/TournamentPrizeStack.h"

#include "menus/CountingText.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "services/tournaments/TournamentHelper.h"

#include <algorithm>

REGISTER_COMPONENT(TournamentPrizeStack)

void TournamentPrizeStack::SetupPrizeStack(RewardType type, int32_t amount, Color color, std::string_view prefix)
{
    m_rewardType = type;
    m_amount = amount;
    m_amountText->SetText(std::string(prefix) + std::to_string(amount));
    m_amountText->SetColor(color);

    const bool isCard = type == RewardType::PremiumCard || type == RewardType::CommonCard;
    // The pack icon is used only for cards, and only if there is one. Otherwise `m_image` shows
    // the picture, and the comparisons below hide whichever of the two wasn't chosen.
    Sprite& picture = isCard && m_packIcon ? *m_packIcon : *m_image;
    picture.SetSprite(TournamentHelper::GetStackSpriteNameFromRewardType(type));
    if (m_packIcon) m_packIcon->GetObject().SetActive(&picture == m_packIcon.Get());
    m_image->GetObject().SetActive(&picture == m_image.Get());
    // A type without an entry leaves the scale of the picture untouched.
    const auto scale = std::ranges::find(m_specialScales, type, &ScaleHelper::m_rewardType);
    if (scale != m_specialScales.end()) picture.GetTransform().SetLocalScale({scale->m_scale, scale->m_scale, 1});
}

void TournamentPrizeStack::UpdateAmount(int32_t newAmount)
{
    m_amount = newAmount;
    m_amountText->SetText(std::to_string(newAmount));
}

// Changes only the text, not `m_amount`.
Sequence TournamentPrizeStack::IncrementScore(int32_t newAmount, float duration, float delay)
{
    constexpr int64_t MostSteps = 10;

    co_await Seconds(delay);
    // Measured after the delay, so it starts from the number shown by then. From 3 to 8 takes five
    // steps, and from 3 to 50 takes ten. An equal or lower amount gives 0 and is written at once.
    const int64_t steps = std::clamp<int64_t>(newAmount - NumberIn(*m_amountText), 0, MostSteps);
    if (steps == 0)
        m_amountText->SetText(std::to_string(newAmount));
    else
        co_await CountTo(m_amountText, newAmount, duration, static_cast<int>(steps));
}
