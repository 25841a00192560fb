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
    m_tiler->SetActive(false); // the guide and the speech bubble
    // Templates may place the guide beside the screen.
    GetTransform().SetLocalPosition({0, 0, GetTransform().GetLocalPosition().z});
}

void TutorialTiler::OnUpdate()
{
    if (!m_flare->IsActive()) return;
    m_flareRotation += FlareSpeed * Time::Delta();
    m_flare->GetTransform().SetLocalEulerAngles({0, 0, m_flareRotation});
}

// The welcome, where the player can also choose the language. Its text follows the language.
void TutorialTiler::ShowTiler(std::string_view key, Vector3 position)
{
    const auto updateText = [this](const std::string* text) {
        if (text) SetText(*text);
    };
    // `updateText` is also called whenever the language changes. Until a language is loaded, the result is empty, and
    // clears the bubble.
    SetText(LanguageProvider::GetNamedText(key, updateText, *this));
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
    objectsToDim.push_back(m_tiler); // the objects in this list stay bright, and everything else gets dark
    DimmerMenu::Instance()->Dim(*Camera::Main(), DimDuration, objectsToDim, closeWithShade, closableAfterTime,
                                [this] { HideTiler(); });
}

void TutorialTiler::ShowPanel(Vector3 position)
{
    TWUtils::ChangeObjectsToDefaultLayer(*m_tiler); // `HideTiler` has moved the guide to the popups' layer
    m_tiler->GetTransform().SetLocalPosition(position);
    constexpr float NoDelay = 0;
    CustomActivate(*m_tiler, /*active=*/true, NoDelay);
}

// While the guide fades out, he is on the popups' layer: on his usual layer, the tint that is still fading would darken
// him, and the page would cover him. He is behind any popup that opens meanwhile.
void TutorialTiler::HideTiler()
{
    constexpr float BehindPopups = 100;

    const Vector3 position = m_tiler->GetTransform().GetLocalPosition();
    m_tiler->GetTransform().SetLocalPosition({position.x, position.y, BehindPopups});
    TWUtils::ChangeObjectsToMainPopupLayer(*m_tiler);
    CustomActivate(*m_tiler, /*active=*/false);
}

void TutorialTiler::HideTilerWithDimmer(bool runColorizeEffect)
{
    HideDimmer(runColorizeEffect);
    HideTiler();
}

// Without `runColorizeEffect`, the tint stays.
void TutorialTiler::HideDimmer(bool runColorizeEffect) { DimmerMenu::Instance()->UnDim(runColorizeEffect); }

// Makes the bubble only as high as the text needs: it must leave room for what the player should see and touch.
void TutorialTiler::SetText(std::string_view text)
{
    constexpr float Padding = 40;

    m_text->SetText(text);
    m_speech->SetDimensions({m_speech->GetDimensions().x, m_text->GetEstimatedBounds().Height() + 2 * Padding});
}
