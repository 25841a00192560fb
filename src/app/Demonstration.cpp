/*
 * Plays a short show as soon as the component starts: the tiles of `m_word` fall into place one
 * after another, then a flame flies over them and lights their glows. `Show` starts one `Drop` per
 * tile, waits by the clock until they have landed, and goes on with `LightWord`, which a click on
 * the button runs again. `m_show` holds the sequence that was started last, and a click counts
 * only once that one has ended.
 */
#include "app/Demonstration.h"

#include "effects/screen/CameraEffects.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(Demonstration)

namespace {

constexpr float DropHeight = 700;
constexpr float DropTime = 0.35f;
constexpr float DropInterval = 0.08f;
constexpr float FlightTime = 1.8f;
constexpr Vector3 AboveTile{0, 62, -20};
constexpr std::string_view LitLayer = "_MainPopup"; // stays bright when the lake goes dark

} // namespace

void Demonstration::OnWake()
{
    m_word->SetLayerOfTree(LitLayer);
    m_flame->GetObject().SetLayerOfTree(LitLayer);
}

void Demonstration::OnStart()
{
    Time::SetTargetFrameRate(60);
    m_button->OnClick.Add(this, &Demonstration::Repeat);
    m_show = StartSequence(Show());
}

void Demonstration::Repeat()
{
    // `LightWord` takes the flame's position at its start as the place to return to, so a second
    // run during a flight would leave the flame in mid-air.
    if (!m_show.IsRunning()) m_show = StartSequence(LightWord());
}

Sequence Demonstration::Show()
{
    const size_t count = m_word->GetChildCount();
    for (size_t i = 0; i < count; ++i)
        StartSequence(Drop(m_word->GetChild(i), static_cast<float>(i) * DropInterval));
    // The drops run on their own, so this wait must outlast them: with 5 tiles the last one lands
    // after 4 * 0.08 + 0.35 = 0.67 seconds, and the wait is 1.15.
    co_await Seconds(DropTime + static_cast<float>(count) * DropInterval + 0.4f);
    co_await LightWord();
}

Sequence Demonstration::Drop(SceneObject& tile, float delay)
{
    Transform& transform = tile.GetTransform();
    const Vector3 place = transform.GetLocalPosition();
    transform.SetLocalPosition(place + Vector3(0, DropHeight, 0));
    co_await MoveLocalTo(transform, place, DropTime, Ease::OutCubic).SetDelay(delay);

    Audio::Post("TILE_LAND", &tile);
    auto& clips = *tile.GetComponent<ClipPlayer>();
    co_await clips.Play("tile_touch_down");
    clips.Play("tile_bob");
}

Sequence Demonstration::LightWord()
{
    if (CameraEffects* effects = CameraEffects::Main()) effects->DarkenScreen(true, 0.6f, 0.5f);

    const Vector3 home = m_flame->GetPosition();
    std::vector<Vector3> way;
    const size_t count = m_word->GetChildCount();
    for (size_t i = 0; i < count; ++i) {
        way.push_back(m_word->GetChild(i).GetTransform().GetPosition() + AboveTile);
        // Spreads the glows over the flight: with 5 tiles the first starts after 1.8 * 2 / 8 =
        // 0.45 seconds and the last after 1.35, before the flame is home.
        Light(m_word->GetChild(i), FlightTime * static_cast<float>(i + 2) / static_cast<float>(count + 3));
    }
    way.push_back(home);
    co_await MoveAlong(*m_flame, way, FlightTime, Ease::InOutSine);
    m_sparks->Play();
    co_await Seconds(1.2f);

    if (CameraEffects* effects = CameraEffects::Main()) effects->DarkenScreen(false, 0, 0.6f);
    for (size_t i = 0; i < count; ++i)
        AlphaTo(*m_word->GetChild(i).Find("glow")->GetComponent<Sprite>(), 0, 0.6f);
    // Keeps the sequence running until the glows are out, so that the next run starts with dark
    // tiles.
    co_await Seconds(0.6f);
}

void Demonstration::Light(SceneObject& tile, float delay)
{
    AlphaTo(*tile.Find("glow")->GetComponent<Sprite>(), 1, 0.3f).SetDelay(delay);
}
