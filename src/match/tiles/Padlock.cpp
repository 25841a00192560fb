#include "match/tiles/Padlock.h"

#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(Padlock)

namespace {

// Values of "_DissolveValue".
constexpr float Solid = 0, Gone = 2;

constexpr float AppearTime = 0.5f;
constexpr float ClampDelay = 0.35f, ClampTime = 0.35f;
constexpr float DropDelay = 0.5f, DropTime = 0.25f, DropHeight = 200;
constexpr float OpenTime = 3;
constexpr float SparksDelay = 0.4f;
constexpr float ShakeDelay = 0.45f, ShakeAngle = 35;
constexpr int ShakesPerSecond = 4;

// Moves the part away by `offset`, and after the delay back to where it was.
void SlideInFrom(Renderer& part, Vector3 offset, float delay, float duration, Ease ease)
{
    Transform& transform = part.GetTransform();
    const Vector3 position = transform.GetLocalPosition();
    transform.SetLocalPosition(position + offset);
    MoveLocalTo(transform, position, duration, ease).SetDelay(delay);
}

} // namespace

void Padlock::OnStart()
{
    HangUpright();
    StartSequence(AnimateClosing());
}

void Padlock::HangUpright()
{
    const Transform& parent = GetObject().GetParent()->GetTransform();
    const Vector3 offset = GetTransform().GetLocalPosition();
    GetTransform().SetPosition(parent.GetPosition() + offset * parent.GetScale());
    GetTransform().SetRotation(Quaternion(1, 0, 0, 0));
}

Sequence Padlock::AnimateClosing()
{
    SlideInFrom(*m_leftClamp, {-m_clampDistance, 0, 0}, ClampDelay, ClampTime, Ease::OutBounce);
    SlideInFrom(*m_rightClamp, {m_clampDistance, 0, 0}, ClampDelay, ClampTime, Ease::OutBounce);
    // The lock comes from below, its shackle from above.
    SlideInFrom(*m_lock, {0, -DropHeight, 0}, DropDelay, DropTime, Ease::InExpo);
    SlideInFrom(*m_lockShackle, {0, DropHeight, 0}, DropDelay, DropTime, Ease::InExpo);
    for (Renderer* part : {m_lock.Get(), m_lockShackle.Get()})
        part->SetEnabled(false);
    for (Renderer* part : {m_leftClamp.Get(), m_rightClamp.Get(), m_clampShackle.Get()})
        Dissolve(*part, Gone, Solid, AppearTime);
    CallLater(SparksDelay, [this] { m_sparksSystem->Play(); });
    ShakeParent();

    co_await Seconds(AppearTime);
    for (Renderer* part : {m_lock.Get(), m_lockShackle.Get()}) {
        part->SetEnabled(true);
        Dissolve(*part, Gone, Solid, AppearTime / 2);
    }
    co_await Seconds(DropDelay + DropTime - AppearTime);
    m_sparksSystem->Play();
    // The lock swings out, and comes to rest hanging a little aslant.
    TweenSequence(*m_lockNode)
        .Append(RotateLocalTo(*m_lockNode, Vector3(0, 0, 35), 0.2f, Ease::OutCubic))
        .Append(RotateLocalTo(*m_lockNode, Vector3(0, 0, 10), 2.5f).SetEase(Ease::OutElastic, {1.8f, 0.35f}));
}

// Tells the shader where each part is: a part begins to dissolve in its middle.
void Padlock::OnUpdate()
{
    for (Renderer* part :
         {m_leftClamp.Get(), m_rightClamp.Get(), m_clampShackle.Get(), m_lock.Get(), m_lockShackle.Get()})
        if (part->GetSharedMaterial().GetFloat("_DissolveValue") > Solid)
            part->GetMaterial().SetVector("_Center", Vector4(part->GetTransform().GetPosition(), 0));
}

// Also lets a part appear, from `Gone` to `Solid`.
void Padlock::Dissolve(Renderer& part, float from, float to, float duration) const
{
    part.SetMaterial(m_dissolveMaterial);
    part.GetMaterial().SetVector("_Center", Vector4(part.GetTransform().GetPosition(), 0));
    part.GetMaterial().SetFloat("_Fade", 0);
    part.GetMaterial().SetFloat("_DissolveValue", from);
    MaterialFloatTo(part, "_DissolveValue", to, duration);
}

// Rotates the parent to and fro, first from side to side, then up and down.
void Padlock::ShakeParent() const
{
    Transform& parent = GetObject().GetParent()->GetTransform();
    PunchRotation(parent, {0, ShakeAngle, 0}, /*duration=*/3, ShakesPerSecond).SetDelay(ShakeDelay);
    PunchRotation(parent, {ShakeAngle, 0, 0}, /*duration=*/2.5f, ShakesPerSecond).SetDelay(ShakeDelay + 0.3f);
}

void Padlock::Unlock(float delay, bool shakesParent)
{
    if (IsActiveAndEnabled())
        StartSequence(AnimateOpening(delay, shakesParent));
    else
        GetObject().Destroy(); // the padlock hasn't been shown yet
}

Sequence Padlock::AnimateOpening(float delay, bool shakesParent)
{
    if (delay > 0) co_await Seconds(delay);
    m_dissolveSystem->Play();
    for (Renderer* part :
         {m_leftClamp.Get(), m_rightClamp.Get(), m_clampShackle.Get(), m_lock.Get(), m_lockShackle.Get()})
        Dissolve(*part, Solid, Gone, /*duration=*/1);
    if (shakesParent) ShakeParent();
    co_await Seconds(OpenTime);
    GetObject().Destroy();
}
