#include "effects/screen/CameraShaker.h"

#include "platform/drawing/Camera.h"
#include "platform/motion/Tweens.h"

REGISTER_COMPONENT(CameraShaker)

void CameraShaker::OnStart()
{
    if (const Camera* camera = Camera::Main()) m_originalRotation = camera->GetTransform().GetRotation();
}

void CameraShaker::ShakeCamera(float strength, int vibrato)
{
    const Camera* camera = Camera::Main();
    if (m_isShakeRunning || !camera) return;
    m_isShakeRunning = true;
    Transform& transform = camera->GetTransform();
    // About its axis alone: in a flat picture a camera that nods would change what lies before what.
    ShakeRotation(transform, 0.6f, {0, 0, strength}, {.vibrato = vibrato, .randomness = 10})
        .OnComplete(this, [this, &transform] {
            transform.SetRotation(m_originalRotation);
            m_isShakeRunning = false;
        });
}
