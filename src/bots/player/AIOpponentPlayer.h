#pragma once

#include "match/players/GamePlayer.h"
#include "matchscreen/widgets/EmoteDisplay.h"
#include "platform/objects/Event.h"
#include "words/TilePlacement.h"
#include "words/WordList.h"
#include "words/solver/FoundSolution.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class ActiveLetterTile;
class AiEventExecutor;
class TutorialProfileImage;
class Turn;
class WordSolutionFinder;
struct AIBehaviour;

// A bot that runs on this device and plays like a person: it thinks, tries out words, lays its own word tile by tile
// and submits it. A script may hold it back, or play in its place.
class AIOpponentPlayer : public GamePlayer {
public:
    // What the bot aims for in each of its turns.
    struct AIGamePlan {
        enum class TurnType : int32_t {
            Normal = 0,
            PowerTurn = 1, // the bot aims 20 points higher
            TankTurn = 2,  // the bot stays behind the other player
        };
        // The plan for one turn of the bot.
        struct TurnPlan {
            TurnType turnType = TurnType::Normal;
            int32_t scoreDiff = 10;         // how far the bot may miss its aim, `scoreDiffModifier`
            int32_t scoreDiffModifier = 0;  // the aim: to be this many points ahead after the move
            int32_t minFiddleCount = 0;     // fewest words that the bot tries before it lays its own
            int32_t maxFiddleCount = 1;     // most words that it tries, plus 1
            bool useBoosterTargets = false; // prefers moves with the targets of the bot's boosters
        };

        // `playerFirst`: the other player had the first turn of the match.
        explicit AIGamePlan(bool playerFirst);
        // Returns the plan for a turn of the match, counted from 0. The last plan applies to all further turns, too.
        TurnPlan& At(int32_t turn);

        std::array<TurnPlan, 5> turnPlans; // one for each round, in which both players have a turn
    };

    Event<> OnSubmitWord; // raised just before the bot submits its word
    Event<const EmoteDisplay::EmoteDetails&> OnSendAIEmote;
    Event<> OnRemoveCurrentEmote;

    void SetUpPlayer() override;
    void SetTurnStart(int turn) override;
    Sequence LockInSubmission() override;
    void SetTurnEnd(int turn) override;

    AIBehaviour& GetBehavior() const { return *m_aiBehaviour; }
    bool IsBot() const override { return true; }
    std::vector<BoosterTargetObject> GetBoosterTargets() const override { return m_boosterTargets; }
    // Adds those targets that are letter tiles with a score above 0.
    void SetBoosterTargets(const std::vector<BoosterTargetObject>& targets) override;

    // ---- actions of scripts ----

    void StartSolver();
    // Shows a phrase. `message` is its text key; `callback` is called when the speech bubble has gone.
    void Emote(const std::string& message, float duration, std::function<void()> callback = {});
    void RemoveEmote() { OnRemoveCurrentEmote(); }
    void SetTutorialProfileImageFrame(int frame);
    // In this turn the bot lays no word of its own: it submits what lies on the board.
    void SkipSolutionPlacement() { m_skipSolutionPlacement = true; }
    // Until the bot's next turn, only the script lays tiles.
    void IgnoreSolver() { m_ignoreSolver = true; }
    // Lays a tile with this letter. The bot then lays no word of its own in this turn.
    void PlaceTile(const TilePlacement& tilePlacement);
    void SubmitWord() { StartSequence(SubmitWordIfValid()); }
    Sequence PlaceFakeWords(int tryCount); // lays words and takes them back
    // These change the plan for the current turn.
    void ActivatePowerTurn();
    void UseBoosterTargets();
    void IncreaseFiddleAmount();

    // ---- AIOpponentPlayerChoice.cpp: the choice of a move. These functions sort `solutions` ----

    void OnFoundSolutions(std::vector<FoundSolution> solutions); // chooses the bot's move
    // Picks a common word with a low score, for the tutorial.
    FoundSolution PickSolution(std::vector<FoundSolution>& solutions) const;
    // Picks a move that keeps the match close.
    FoundSolution PickSolutionDynamic(std::vector<FoundSolution>& solutions);
    // Picks a move that scores more than the other player's average, unless the bot plays weakly.
    FoundSolution PickSolutionTournament(std::vector<FoundSolution>& solutions);

protected:
    void OnWake() override;
    void OnStart() override;
    void OnWordLockedIn() override;

private:
    using Tiles = std::vector<Ref<ActiveLetterTile>>;

    void OnTurnBegin(const Turn& turn);
    bool TriesOutWords() const; // before the bot lays its own word
    Sequence FillInSolution();
    Sequence LayMove(const FoundSolution& move, Tiles& tiles);
    void EvaluateBuffTargets(const Tiles& placedTiles, int32_t tilesInMove);
    Sequence SubmitWordIfValid();

    // ---- AIOpponentPlayerChoice.cpp ----

    GamePlayer& GetOtherPlayer() const;
    int32_t GetTurnIndex() const;
    AIGamePlan::TurnPlan& GetPlanForTurn();
    void UseMovesWithBoosterTargets(std::vector<FoundSolution>& solutions);
    std::vector<const FoundSolution*> FindCommonWords(const std::vector<FoundSolution>& solutions) const;

    // ---- AIOpponentPlayerTiles.cpp: laying the tiles ----

    // These sequences end early when the bot's turn is over or a tile has gone. `tiles` receives the laid tiles in the
    // order of the move. The caller must keep all arguments alive until the sequence is over.
    Sequence PlaceWord(const FoundSolution& move, Tiles& tiles);
    Sequence PlaceAndPermuteCrossingWord(const FoundSolution& move, Tiles& tiles);
    Sequence PlaceAndPermuteWord(const FoundSolution& move, Tiles& tiles);
    // Lays a tile, sometimes on a neighbouring square first.
    Sequence PlaceTile(Ref<ActiveLetterTile> tile, FoundSolution::MovePair placement);
    Sequence ReplaceTile(Ref<ActiveLetterTile>& onBoard, int32_t tileId, FoundSolution::MovePair placement);
    Sequence FiddleWithTiles();
    // Lays one of the best moves and takes it back.
    Sequence TryWord();
    // Returns null if the tile isn't in the hand, or if the bot's turn is over.
    ActiveLetterTile* FindTileInHand(int32_t tileId);
    // Whether the current turn is the bot's and hasn't ended yet.
    bool CanStillMove() const;

    Ref<WordSolutionFinder> m_wordSolutionFinder;
    Ref<AiEventExecutor> m_eventExecutor;             // runs the bot's script
    Ref<TutorialProfileImage> m_tutorialProfileImage; // may be missing

    std::shared_ptr<AIBehaviour> m_aiBehaviour;
    double m_turnStartTime = 0;                   // when the latest search for moves began
    bool m_skipSolutionPlacement = false;         // see `SkipSolutionPlacement`
    bool m_ignoreSolver = false;                  // see `IgnoreSolver`
    std::vector<FoundSolution> m_allSolution;     // all moves that the bot could make, the best first
    std::optional<FoundSolution> m_foundSolution; // the move that the bot will make
    std::optional<AIGamePlan> m_currentGamePlan;
    std::optional<bool> m_playsWeakly;                 // in a tournament: decided once a match
    std::vector<BoosterTargetObject> m_boosterTargets; // of the bot's boosters in this turn
    std::optional<WordList> m_frequenceyList;          // common words of the match's language
    RunningSequence m_runningFillIn;                   // runs `FillInSolution`
    PUBLISH(AIOpponentPlayer, GamePlayer, m_wordSolutionFinder, m_eventExecutor, m_tutorialProfileImage)
};
