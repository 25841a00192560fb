#include "bots/player/AIOpponentPlayer.h"

#include "boosters/BoosterExecutor.h"
#include "bots/events/AiEventExecutor.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/board/WordSolutionFinder.h"
#include "match/flow/GameFlow.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "matchscreen/widgets/TutorialProfileImage.h"
#include "platform/log/Debug.h"
#include "platform/objects/Random.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/RtpHost.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/CommonHelper.h"
#include "services/player/TarnwickUser.h"
#include "services/player/UserMethods.h"
#include "words/BoardLanguageSettings.h"
#include "words/Letters.h"

#include <algorithm>

REGISTER_COMPONENT(AIOpponentPlayer)

namespace {

constexpr int TalkingFrame = 2; // of the guide's portrait

} // namespace

void AIOpponentPlayer::OnWake()
{
    m_aiBehaviour = AIBehaviourManager::Instance()->GetSelectedAIBehaviour().shared_from_this();
}

void AIOpponentPlayer::OnStart()
{
    GameFlow::Instance()->OnTurnEnd.Add(this, [this](const Turn&) { m_boosterTargets.clear(); });
    for (EmoteDisplay* display : Scenes::FindComponents<EmoteDisplay>()) {
        if (display->IsLocalPlayer() != IsLocalPlayer()) continue;
        OnSendAIEmote.Add(display, &EmoteDisplay::OnSendAIEmote);
        OnRemoveCurrentEmote.Add(display, &EmoteDisplay::RemoveCurrentEmote);
    }
}

void AIOpponentPlayer::SetUpPlayer()
{
    const auto* host = OstrelRTP::RtpHost::Instance();
    const auto lifeCycle = host ? host->GetActiveLifeCycleHandler() : nullptr;
    if (IsLocalPlayer()) // the bot plays for the player of this device
        m_user = UserMethods::Player();
    else if (lifeCycle)
        m_user = std::dynamic_pointer_cast<TarnwickUser>(lifeCycle->GetOpponent());
    else
        m_user = m_aiBehaviour->GetAITarnwickUser();
}

// ---- a turn ----

void AIOpponentPlayer::SetTurnStart(int turn)
{
    GamePlayer::SetTurnStart(turn);
    m_runningFillIn.Stop(); // may still be waiting for a move of the bot's last turn
    m_foundSolution.reset();
    m_ignoreSolver = false;
    GameFlow::Instance()->OnTurnBegin.Add(this, &AIOpponentPlayer::OnTurnBegin);
}

void AIOpponentPlayer::OnTurnBegin(const Turn& turn)
{
    if (turn.m_playerId != GetUserId()) return;
    m_skipSolutionPlacement = false;
    if (m_ignoreSolver) return; // a script plays this turn
    StartSolver();
    m_runningFillIn = StartSequence(FillInSolution());
}

// Begins to search for moves. `OnFoundSolutions` then chooses one.
void AIOpponentPlayer::StartSolver()
{
    GameFlow& match = *GameFlow::Instance();
    m_foundSolution.reset();
    m_turnStartTime = Time::Now();
    if (!m_frequenceyList)
        m_frequenceyList =
            WordList::Load(match.GetCurrentLanguage(), match.GetLanguageSettings().GetFrequenceReference());
    m_wordSolutionFinder->FindSolutions(
        match.GetGameBoard(),
        [self = Ref<AIOpponentPlayer>(*this)](std::vector<FoundSolution> solutions) {
            if (self) self->OnFoundSolutions(std::move(solutions));
        },
        GetPlayerHand());
}

// Whether the bot tries out words before it lays its own.
bool AIOpponentPlayer::TriesOutWords() const
{
    return m_aiBehaviour->GetDifficulty() != AIBehaviour::AIDifficulty::Tutorial && m_aiBehaviour->IsFiddelingOn();
}

// Waits for the choice of a move, lays it and submits it.
Sequence AIOpponentPlayer::FillInSolution()
{
    // The bot seems to think for as long as its behaviour says.
    const double timeLeft = m_turnStartTime + m_aiBehaviour->GetTurnTime() - Time::Now();
    co_await Seconds(timeLeft > 0 ? timeLeft : 1); // a bot that is late waits for one more second

    const auto mayMove = [this] {
        return !m_eventExecutor->IsEventExecuting() &&
               !GameFlow::Instance()->GetBoosterExecutor()->IsBoosterExecuting() && m_foundSolution;
    };
    co_await Until(mayMove);
    // With one of the two flags set, the bot only submits what a script has laid, if anything.
    if (TriesOutWords() && !m_ignoreSolver && !m_skipSolutionPlacement) {
        co_await FiddleWithTiles();
        co_await Until(mayMove); // a script may have restarted the solver meanwhile
    }
    if (!m_ignoreSolver && !m_skipSolutionPlacement) {
        const FoundSolution move = *m_foundSolution;
        Tiles tiles;
        co_await LayMove(move, tiles);
        EvaluateBuffTargets(tiles, move.GetNumTilesToUse());
        co_await Seconds(Random::Range(1.0f, 4.0f));
    }
    SubmitWord();
}

Sequence AIOpponentPlayer::LayMove(const FoundSolution& move, Tiles& tiles)
{
    if (!TriesOutWords()) {
        co_await PlaceWord(move, tiles);
        co_return;
    }
    const int32_t crossingWords = move.GetCrossingWordCount();
    Debug::Log("FOUND SOLUTION CROSSING WORD COUNT: " + std::to_string(crossingWords));
    // Half of the moves without crossing words are laid at a steady pace, the others with random pauses.
    if (Random::Range(0, 2) != 0 && crossingWords == 0) {
        co_await PlaceWord(move, tiles);
        co_return;
    }
    co_await PlaceAndPermuteCrossingWord(move, tiles);
    Debug::Log("PLACED TILES " + std::to_string(tiles.size()) + " - solution " +
               std::to_string(move.GetNumTilesToUse()));
}

// Makes the laid tile with the best letter bonus the target of the bot's boosters. If the move uses any bonus, also
// triggers `OnTileBuffOpportunity`.
void AIOpponentPlayer::EvaluateBuffTargets(const Tiles& placedTiles, int32_t tilesInMove)
{
    m_boosterTargets.clear();
    const auto isOnBoard = [](const Ref<ActiveLetterTile>& tile) { return tile && tile->IsOnBoard(); };
    if (std::ssize(placedTiles) != tilesInMove || !std::ranges::all_of(placedTiles, isOnBoard)) return;
    const auto letterMultiplier = [](const Ref<ActiveLetterTile>& tile) {
        return tile->GetBoardSquare()->GetLetterMultiplier();
    };
    const auto best = std::ranges::max_element(placedTiles, {}, letterMultiplier);
    if (best == placedTiles.end()) return;
    m_boosterTargets.emplace_back(*best);

    int32_t wordMultiplier = 1;
    for (const Ref<ActiveLetterTile>& tile : placedTiles)
        wordMultiplier *= tile->GetBoardSquare()->GetWordMultiplier();
    if (letterMultiplier(*best) > 1 || wordMultiplier > 1)
        m_eventExecutor->TriggerCondition(AIScript::Trigger::OnTileBuffOpportunity);
}

Sequence AIOpponentPlayer::SubmitWordIfValid()
{
    if (!CanStillMove()) co_return;
    OnSubmitWord(); // an event: a script may still act before the bot submits
    co_await Until([this] { return !m_eventExecutor->IsEventExecuting(); });
    if (!CanStillMove()) co_return;
    GameFlow& match = *GameFlow::Instance();
    const MoveResult move = match.GetGameBoard().VerifyAndScoreCurrentPlacement();
    if (!move.IsValid()) co_return;
    match.SubmitLocalPlayer(GetUserId(), /*timeRanOut=*/false, &move); // despite its name, also for a bot
}

Sequence AIOpponentPlayer::LockInSubmission()
{
    // If the time has run out, the bot may still be laying tiles. Further tiles would fall into the other player's
    // turn.
    m_runningFillIn.Stop();
    co_await GamePlayer::LockInSubmission();
}

// Replaces the sound that is heard for other players' words.
void AIOpponentPlayer::OnWordLockedIn() { Debug::Log("opponent execute submission"); }

void AIOpponentPlayer::SetTurnEnd(int turn)
{
    m_wordSolutionFinder->KillSolver();
    GameFlow::Instance()->OnTurnBegin.Remove(this, &AIOpponentPlayer::OnTurnBegin);
    GamePlayer::SetTurnEnd(turn);
}

// ---- boosters and scripts ----

// Adds those of `targets` that can score to the targets that the bot already has.
void AIOpponentPlayer::SetBoosterTargets(const std::vector<BoosterTargetObject>& targets)
{
    for (const BoosterTargetObject& target : targets)
        if (const auto* tile = std::get_if<Ref<ActiveLetterTile>>(&target))
            if (*tile && (*tile)->GetScore() > 0) m_boosterTargets.push_back(target);
}

void AIOpponentPlayer::Emote(const std::string& message, float duration, std::function<void()> callback)
{
    OnSendAIEmote({message, duration, std::move(callback)});
    // The guide stops talking just before the bubble closes.
    if (m_tutorialProfileImage && CommonHelper::IsTutorial())
        m_tutorialProfileImage->ShowImageFrame(TalkingFrame, duration - 0.25f);
}

void AIOpponentPlayer::SetTutorialProfileImageFrame(int frame)
{
    if (m_tutorialProfileImage && CommonHelper::IsTutorial()) m_tutorialProfileImage->ShowImageFrame(frame);
}

void AIOpponentPlayer::PlaceTile(const TilePlacement& tilePlacement)
{
    m_ignoreSolver = true;       // from now on the script plays this turn
    if (!CanStillMove()) return; // the turn may have ended while the script was waiting
    const GameBoard& board = GameFlow::Instance()->GetGameBoard();
    for (const auto& tile : GetPlayerHand().GetAllTiles())
        if (Letters::ToText(tile->m_letter) == tilePlacement.m_letter &&
            board.IsInBounds(tilePlacement.m_x, tilePlacement.m_y)) {
            board.GetSquare(tilePlacement.m_x, tilePlacement.m_y).AddTileToSquareBroadCast(tile->m_id);
            return;
        }
    Debug::LogWarning("Could not find tile");
}
