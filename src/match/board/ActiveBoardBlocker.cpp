#include "match/board/ActiveBoardBlocker.h"

#include "match/board/BoardSquare.h"
#include "match/flow/GameFlow.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"

#include <cmath>

REGISTER_COMPONENT(ActiveBoardBlocker)

namespace {

struct Breaking {
    std::string_view sound;
    Vector3 punch; // pushes the block, which then swings back
    float punchTime;
    int vibrato; // swings a second
};
constexpr Breaking Ice{"ICE_BREAK", {25, 10, 0}, 0.35f, 15};
constexpr Breaking Stone{"STONE_BREAK", {35, 10, 0}, 0.5f, 20};

constexpr float MeltDelay = 1;    // from the turn that frees the square until the block breaks
constexpr float CrackTime = 0.5f; // until the pieces fly
constexpr float FlightTime = 1.5f;
constexpr float Spread = 40;         // how far a piece's aim is shifted at random, in units
constexpr float Speed = 10;          // in a second, a piece flies ten times its distance from the middle
constexpr float Acceleration = 2000; // away from the viewer, in units a second each second
constexpr float MaxRotation = 2360;  // of a piece while it flies, in degrees

} // namespace

void ActiveBoardBlocker::SetupTurnModifier(int removeOnTurn, BoardSquare& square)
{
    m_turnToUnlock = removeOnTurn;
    m_parentBoardSquare = square;
    GameFlow::Instance()->OnTurnBegin.Add(this, &ActiveBoardBlocker::OnTurnBegin);
}

void ActiveBoardBlocker::OnTurnBegin(const Turn& turn)
{
    if (turn.m_index != m_turnToUnlock) return;
    StopWaitingForTurn();
    // A booster may have replaced this blocker by another one.
    if (m_parentBoardSquare && m_parentBoardSquare->GetCurrentBlocker() == this) m_parentBoardSquare->RemoveBlocker();
    BreakAfter(MeltDelay);
}

void ActiveBoardBlocker::AnimateDestroy()
{
    StopWaitingForTurn();
    BreakAfter(/*delay=*/0);
}

void ActiveBoardBlocker::StopWaitingForTurn()
{
    GameFlow::Instance()->OnTurnBegin.Remove(this, &ActiveBoardBlocker::OnTurnBegin);
}

void ActiveBoardBlocker::BreakAfter(float delay)
{
    if (IsActiveAndEnabled())
        StartSequence(AnimateOut(delay));
    else
        GetObject().Destroy(); // the blocker hasn't been shown yet
}

Sequence ActiveBoardBlocker::AnimateOut(float delay)
{
    if (delay > 0) co_await Seconds(delay);
    const Breaking& breaking = m_type == BoardBlockerType::IceBlock ? Ice : Stone;
    Audio::Post(breaking.sound, &GetObject());
    m_meshNode->SetActive(false); // the whole block, whose pieces take its place
    m_shatterObject->SetActive(true);
    PunchPosition(GetTransform(), breaking.punch, breaking.punchTime, breaking.vibrato);
    co_await Seconds(CrackTime);

    m_dustSystem->GetObject().SetActive(true);
    m_dustSystem->Play();
    m_shadow->SetActive(false);
    std::vector<Vector3> velocities;
    for (size_t i = 0; i < m_shatterObject->GetChildCount(); ++i) {
        Transform& shard = m_shatterObject->GetChild(i).GetTransform();
        const Vector3 away = shard.GetLocalPosition() + Random::InUnitSphere() * Spread;
        velocities.push_back(Vector3(away.x, std::abs(away.y) / 2, away.z) * Speed); // no piece flies down
        ScaleTo(shard, 0, FlightTime, Ease::OutCubic);
        RotateBy(shard, Random::InUnitSphere() * MaxRotation, FlightTime, Ease::Linear);
    }
    for (float time = 0; time < FlightTime; time += Time::Delta()) {
        for (size_t i = 0; i < velocities.size(); ++i) {
            Transform& shard = m_shatterObject->GetChild(i).GetTransform();
            shard.SetLocalPosition(shard.GetLocalPosition() + velocities[i] * Time::Delta());
            velocities[i].z += Acceleration * Time::Delta();
        }
        co_await NextFrame();
    }
    GetObject().Destroy();
}
