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
    // Rotates only about the viewing axis: tilting the camera would change which of the flat objects is in front.
    ShakeRotation(transform, /*duration=*/0.6f, {0, 0, strength}, {.vibrato = vibrato, .randomness = 10})
        .OnComplete(this, [this, &transform] {
            transform.SetRotation(m_originalRotation);
            m_isShakeRunning = false;
        });
}
