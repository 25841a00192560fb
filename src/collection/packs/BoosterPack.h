#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Operations.h"

#include <string>
#include <vector>

class ClipPlayer;
class MeshRenderer;
class ParticleSystem;
class Sprite;
class SpritePiece;
class TargetHealingBeamEffect;

// A pack of cards: a book, a band around it and a clasp with a gem. The clip that opens it makes the book swell, crack
// and burst; it calls the functions that `OPERATIONS` lists.
class BoosterPack : public Component {
public:
    enum class PackType { Premium = 0, Common = 1 };

    Event<BoosterPack&> OnCardSpawn;         // the pack has burst, and the cards should come out
    Event<BoosterPack&> OnAnimationComplete; // of the opening

    void Setup(PackType type);
    // Tilts the pack while it flies; then it swings until it is at rest.
    void SwingIn(float flightTime);
    void PlayOpening();
    bool IsOpening() const;
    // Makes the pack closed and whole again, at once.
    void ResetAnimation();
    // Returns a random position in the book, in the world. `offset` is its distance from the middle to the side;
    // `planarOffset` is how far it may lie beside that line. 200 is the size of the book.
    Vector3 GetCardPosition(float offset, float planarOffset) const;

protected:
    void OnStart() override;

private:
    void StartShake();
    void Torque1() { StartSequence(Torque()); }
    Sequence Torque();
    void AdvanceGlow();
    void StartGemGlow();
    void GenerateCracksTexture();
    void Fracture();
    void SpawnCards() { OnCardSpawn(*this); }
    void AnimationComplete() { OnAnimationComplete(*this); }
    void HideBeams();
    // Moves the pieces back to where they make up the whole pack, and hides them until the next `Fracture`.
    void GatherPieces();
    void Throw(SpritePiece& piece, bool upwards);

    Ref<ClipPlayer> m_opening;
    Ref<Transform> m_animNode;   // shakes
    Ref<Transform> m_turnNode;   // rotates; a child of `m_animNode`
    Ref<Transform> m_cardSource; // the book, from which the cards come
    Ref<SceneObject> m_whole;    // hidden while the pieces of `m_fractureNode` are shown
    Ref<Sprite> m_book;
    Ref<MeshRenderer> m_cracks;
    std::string m_cracksTemp;      // the thin lines from which the texture of `m_cracks` is made
    Ref<Transform> m_fractureNode; // holds the pieces, in these three nodes:
    Ref<SceneObject> m_bookFractureNode, m_bandFractureNode, m_gemFractureNode;
    Ref<Sprite> m_shockwave;
    std::vector<Ref<TargetHealingBeamEffect>> m_glowBeam;
    std::vector<Ref<TargetHealingBeamEffect>> m_gemGlowBeam;
    std::vector<Ref<ParticleSystem>> m_bursts;
    PackType m_packType = PackType::Premium;
    size_t m_glowBeamIndex = 0; // of the beam that lights up next
    PUBLISH(BoosterPack, Component, m_opening, m_animNode, m_turnNode, m_cardSource, m_whole, m_book, m_cracks,
            m_cracksTemp, m_fractureNode, m_bookFractureNode, m_bandFractureNode, m_gemFractureNode, m_shockwave,
            m_glowBeam, m_gemGlowBeam, m_bursts, m_packType)
    OPERATIONS(Component, StartShake, Torque1, AdvanceGlow, StartGemGlow, GenerateCracksTexture, Fracture, SpawnCards,
               AnimationComplete)
};
ENUMERATORS(BoosterPack::PackType, Premium, Common)
