#include "ui/shades/TutorialTiler.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/Time.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"
#include "ui/shades/DimmerMenu.h"
#include "ui/texts/LanguageProvider.h"

REGISTER_COMPONENT(TutorialTiler)

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float DimDuration = 0.5f;
constexpr float FlareSpeed = 10; // degrees a second

} // namespace

bool TutorialTiler::IsRunningTutorial()
{
    const TutorialTiler* guide = Instance();
    return guide && guide->m_isRunning;
}

void TutorialTiler::OnWake()
{
    Singleton::OnWake();
    m_tiler->SetActive(false);
    GetTransform().SetLocalPosition({0, 0, GetTransform().GetLocalPosition().z}); // it may be authored aside
}

void TutorialTiler::OnUpdate()
{
    if (!m_flare->IsActive()) return;
    m_flareRotation += FlareSpeed * Time::Delta();
    m_flare->GetTransform().SetLocalEulerAngles({0, 0, m_flareRotation});
}

void TutorialTiler::ShowTiler(std::string_view key, Vector3 position)
{
    const auto follow = [this](const std::string* text) {
        if (text) SetText(*text);
    };
    SetText(LanguageProvider::GetNamedText(key, follow, *this));
    ShowPanel(position);
    for (const Ref<SceneObject>& part : {m_languagePicker, m_background, m_backgroundPattern, m_flare})
        part->SetActive(true);
}

void TutorialTiler::ShowTilerWithoutDimmer(std::string_view message, Vector3 position)
{
    SetText(message);
    ShowPanel(position);
}

void TutorialTiler::ShowTilerWithDimmer(Objects& objectsToDim, std::string_view message, bool closeWithShade,
                                        Vector3 position, int closableAfterTime)
{
    ShowTilerWithoutDimmer(message, position);
    ShowDimmer(objectsToDim, closeWithShade, closableAfterTime);
}

void TutorialTiler::ShowDimmer(Objects& objectsToDim, bool closeWithShade, int closableAfterTime)
{
    objectsToDim.push_back(m_tiler);
    DimmerMenu::Instance()->Dim(*Camera::Main(), DimDuration, objectsToDim, closeWithShade, closableAfterTime,
                                [this] { HideTiler(); });
}

void TutorialTiler::ShowPanel(Vector3 position)
{
    TWUtils::ChangeObjectsToDefaultLayer(*m_tiler); // `HideTiler` has moved him to another one
    m_tiler->GetTransform().SetLocalPosition(position);
    CustomActivate(*m_tiler, true, 0);
}

// While the guide leaves, he is on the popups' layer: on his own, the tint that is still fading would darken him at
// once, and the page would cover him. A popup that opens meanwhile still covers him.
void TutorialTiler::HideTiler()
{
    constexpr float BehindPopups = 100;

    const Vector3 place = m_tiler->GetTransform().GetLocalPosition();
    m_tiler->GetTransform().SetLocalPosition({place.x, place.y, BehindPopups});
    TWUtils::ChangeObjectsToMainPopupLayer(*m_tiler);
    CustomActivate(*m_tiler, false);
}

void TutorialTiler::HideTilerWithDimmer(bool runColorizeEffect)
{
    HideDimmer(runColorizeEffect);
    HideTiler();
}

void TutorialTiler::HideDimmer(bool runColorizeEffect) { DimmerMenu::Instance()->UnDim(runColorizeEffect); }

// Long texts have a larger bubble: the guide stands between things that the player needs.
void TutorialTiler::SetText(std::string_view text)
{
    constexpr float Padding = 40;

    m_text->SetText(text);
    m_speech->SetDimensions({m_speech->GetDimensions().x, m_text->GetEstimatedBounds().Height() + 2 * Padding});
}
