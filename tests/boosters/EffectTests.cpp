/*
 * Plays booster effects in a small match and checks where they stand, how they follow their
 * targets and that they end. `Play` makes an effect from its template and fills in the run, the
 * targets and the instance type. Time passes through `match.world`, so each expectation holds for
 * the seconds that were run before it. The last test leaves the effects aside and follows padlocks
 * from their showing to their removal.
 */
#include "boosters/BoosterExecutionState.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/effects/BaseEffect.h"
#include "boosters/effects/EffectFactory.h"
#include "boosters/effects/TargetEffects.h"
#include "effects/screen/CameraEffects.h"
#include "effects/screen/ScreenShockWaveEffect.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "match/tiles/Padlock.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Shard.h"
#include "services/boosters/Booster.h"
#include "tests/support/MatchOfTest.h"

#include <gtest/gtest.h>

namespace {

constexpr int32_t AnySeed = 1;

class EffectTest : public testing::Test {
protected:
    // The first test looks up `ScreenShockWaveEffect` through `Camera::Main()`, so that component
    // has to be on this camera.
    EffectTest()
    {
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.AddComponent<Camera>();
        camera.AddComponent<CameraEffects>();
        camera.AddComponent<ScreenShockWaveEffect>();
        match.world.Run(1);
    }

    // Without a target, the effect's list of targets stays as the template made it. The fields are
    // set after the effect was made, so they must all be in place before the world's next step.
    // Effects played in the same test share one `run`.
    Ref<BaseEffect> Play(std::string_view name, SceneObject* target = nullptr,
                         EffectInstanceCount instances = EffectInstanceCount::OneForEachTarget,
                         const std::vector<BoosterPropertyField>& properties = {}) const
    {
        BaseEffect* effect = EffectFactory::InstantiateEffect(name, {0, 0, 0}, properties, /*isLocalPlayer=*/true);
        effect->instanceType = instances;
        effect->executionState = run;
        if (target) effect->targets.emplace_back(*target);
        return effect;
    }
    SceneObject& TargetAt(Vector3 position)
    {
        SceneObject& target = SceneObject::Create("target");
        target.GetTransform().SetPosition(position);
        return target;
    }

    // Declared before `run`, so the match is built first and destroyed last.
    MatchOfTest match;
    // The effects belong to this run of a booster.
    const std::shared_ptr<BoosterExecutionState> run =
        std::make_shared<BoosterExecutionState>(AnySeed, /*executedByLocalPlayer=*/true, /*wrapper=*/nullptr);
};

std::vector<std::string> AuthoredEffects()
{
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(Resources::Folder() / "templates/effects"))
        names.push_back(file.path().stem());
    // A directory is listed in no fixed order. Sorting makes the effects start in the same order
    // on every machine.
    std::ranges::sort(names);
    return names;
}

} // namespace

// Plays each effect on a tile (as one for each target, and as one for all), without a target, and on a tile that is
// destroyed meanwhile.
TEST_F(EffectTest, EachEndsWithTheTurnAtTheLatest)
{
    ActiveLetterTile& tile = match.Deal(u'A');
    const Ref<ActiveLetterTile> destroyed = match.Deal(u'B');
    match.world.Run(1);
    for (const std::string& name : AuthoredEffects()) {
        if (!EffectFactory::FindTemplate(name)) continue; // only a part of other effects
        if (name == "TileDiscardEffect") continue;        // destroys its tile
        Play(name, &tile.GetObject());
        Play(name, &tile.GetObject(), EffectInstanceCount::One);
        Play(name, /*target=*/nullptr, EffectInstanceCount::One);
        Play(name, &destroyed->GetObject());
    }
    // Long enough for the effects to be under way when their target vanishes.
    match.world.Run(0.3);
    destroyed->GetObject().Destroy();
    // Effects that end by themselves get 5 seconds. The end of the turn then has to stop the
    // others, which get 3 more seconds to fade.
    match.world.Run(5);
    match.flow.OnTurnEnd(*match.flow.GetCurrentTurn());
    match.world.Run(3);
    // Collects the names, so that one failure shows every effect that is left. Inactive objects
    // count too: an effect that is merely hidden hasn't ended.
    std::string left;
    for (const BaseEffect* effect : Scenes::FindComponents<BaseEffect>(IncludeInactive))
        left += effect->GetObject().GetName() + " ";
    EXPECT_EQ(left, "") << "these effects haven't ended";
    // This component stays on the camera for the whole match, so it has to be switched off instead
    // of destroyed.
    EXPECT_FALSE(Camera::Main()->GetComponent<ScreenShockWaveEffect>()->IsEnabled());
}

TEST_F(EffectTest, BeamsStandOnTheirTarget)
{
    // At x = 200 the lean is 200 / 10 = 20 degrees. Leaning to the right is a negative turn about
    // z, which is read back as 360 - 20 = 340.
    const Ref<BaseEffect> beam = Play("TargetBeamEffect", &TargetAt({200, 50, 0}));
    match.world.Step();
    // Beams lean by a degree for each ten units from the middle of the screen.
    EXPECT_NEAR(beam->GetTransform().GetLocalEulerAngles().z, 360 - 20, 0.01f)
        << "a beam on the right must lean to the right";
    const Transform& front = beam->GetObject().Find("front")->GetTransform();
    EXPECT_GT(front.GetLocalPosition().y, 600);
    // The front moves down. It stops 100 above the left half of the beam's foot, which is 50 wide.
    match.world.Run(0.25);
    // The foot reaches from -25 to 25, so the middle of its left half is at -12.5.
    EXPECT_NEAR(front.GetLocalPosition().x, -12.5f, 0.01f);
    EXPECT_NEAR(front.GetLocalPosition().y, 100, 0.01f);

    const Ref<BaseEffect> bolt = Play("LightningBoltEffect", &TargetAt({-150, 0, 0}));
    match.world.Run(0.2);
    // The same rule on the other side: -150 / 10 gives 15 degrees to the left, a positive angle.
    EXPECT_NEAR(bolt->GetTransform().GetLocalEulerAngles().z, 15, 0.01f);
    const Mesh& mesh = bolt->GetComponentInChildren<MeshRenderer>()->GetMesh();
    EXPECT_EQ(mesh.positions.size(), 22u) << "ten segments must have eleven pairs of corners";
    EXPECT_EQ(mesh.positions[0], Vector3(-50, 0, 0)) << "the foot of the bolt has moved";
}

// Card packs use the beam in this way.
TEST_F(EffectTest, ABeamWithoutATargetCanBeStartedAgain)
{
    // A plain reference is enough here, since the beam is switched off at its end and not
    // destroyed.
    auto& beam = static_cast<TargetHealingBeamEffect&>(*Play("TargetHealingBeamEffect"));
    beam.executionState = nullptr; // as outside a match
    match.world.Step();
    // The first round leaves the beam inactive, so the second shows that activating it and calling
    // `ManualStart` is all a restart needs. In each round it is active after 0.5 seconds and gone
    // after 1.5.
    for (int i = 0; i < 2; ++i) {
        beam.GetObject().SetActive(true);
        beam.ManualStart(/*topTaper=*/3);
        match.world.Run(0.5);
        EXPECT_TRUE(beam.GetObject().IsActive());
        match.world.Run(1);
        EXPECT_FALSE(beam.GetObject().IsActive());
    }
}

TEST_F(EffectTest, EffectsOnATileFollowIt)
{
    SceneObject& target = TargetAt({100, 200, 0});
    const Ref<BaseEffect> glow = Play("GlowEffect", &target), sparks = Play("ParticleEffect", &target);
    match.world.Step();
    constexpr Vector3 InFront(0, -10, -75); // from a tile to its glow
    EXPECT_EQ(glow->GetTransform().GetPosition(), Vector3(100, 200, 0) + InFront);
    target.GetTransform().SetPosition({0, 0, 0});
    target.GetTransform().SetLocalScale(0.5f);
    match.world.Step();
    // The glow takes on the tile's scale, but its distance from the tile isn't scaled: it is still
    // (0, -10, -75) at half size.
    EXPECT_EQ(glow->GetTransform().GetPosition(), InFront);
    EXPECT_EQ(glow->GetTransform().GetLocalScale().x, 0.5f);
    EXPECT_EQ(sparks->GetTransform().GetPosition(), Vector3(0, 0, 0));
}

TEST_F(EffectTest, PiecesOfARockFlyApart)
{
    SceneObject& rock = SceneObject::Instantiate("rock_shatter");
    match.world.Run(0.1);
    for (const Shard* shard : rock.GetComponentsInChildren<Shard>())
        EXPECT_GT(glm::length(shard->GetVelocity()), 300);
    // Unlike the plain reference, this one can be tested after the object is destroyed.
    const Ref<SceneObject> rockRef = rock;
    match.world.Run(2);
    EXPECT_FALSE(rockRef) << "the pieces are still there";
}

TEST_F(EffectTest, PadlocksInTheOpponentsHandHangUprightAndVanishAfterOpening)
{
    constexpr int32_t NoOwner = 0; // the bag sets the owner
    ActiveLetterTile& tile =
        match.bag.InstantiateNewTile(match.opponent, std::make_shared<Tile>(u'A', /*score=*/1, /*id=*/0, NoOwner));
    match.opponent.GetPlayerHand().AddToHand(tile);
    BoosterCard& card = BoosterCardManager::Of(match.opponent).CreateBooster(std::make_shared<Booster>());
    match.world.Run(6);
    constexpr int OpeningTurn = 2;
    tile.GetTileModifier()->ActivateLock(OpeningTurn);       // the padlock is still hidden
    tile.GetTileModifier()->ActivateLastModifierAnimation(); // shows the padlock
    card.LockBooster(true);                                  // the padlock is still hidden
    card.ActivateBoosterModifier();                          // shows the padlock
    match.world.Run(4);
    const auto locks = Scenes::FindComponents<Padlock>();
    ASSERT_EQ(locks.size(), 2u);
    // Turns the padlock's up direction into world space. A y above 0.99 allows a tilt of about 8
    // degrees.
    for (const Padlock* lock : locks)
        EXPECT_GT((lock->GetTransform().GetRotation() * Vector3(0, 1, 0)).y, 0.99f);
    card.LockBooster(false);
    match.BeginTurn(OpeningTurn);
    // Searches anew each time, because the pointers in `locks` are no longer valid once a padlock
    // is destroyed.
    const auto countLocks = [] { return Scenes::FindComponents<Padlock>().size(); };
    // The card is unlocked first, yet its padlock goes last: the tile's vanishes between 3.8 and
    // 4.8 seconds, the card's between 4.8 and 6.3.
    match.world.Run(3.8);
    EXPECT_EQ(countLocks(), 2u);
    match.world.Run(1);
    EXPECT_EQ(countLocks(), 1u) << "only the tile's padlock must have gone";
    match.world.Run(1.5);
    EXPECT_EQ(countLocks(), 0u);
}
