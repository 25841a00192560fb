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
    // What it aims for in each of its turns.
    struct AIGamePlan {
        enum class TurnType : int32_t {
            Normal = 0,
            PowerTurn = 1,
            TankTurn = 2, // it stays behind the other player
        };
        struct TurnPair {
            TurnType turnType = TurnType::Normal;
            int32_t scoreDiff = 10;        // how far the score of its move may miss the aim below
            int32_t scoreDiffModifier = 0; // the aim: to be this many points ahead after the move
            int32_t minFiddleCount = 0;    // least number of words that it tries before its own
            int32_t maxFiddleCount = 1;    // one more than the greatest number
            bool useBoosterTargets = false;
        };

        // `playerFirst`: the other player made the match's first move.
        explicit AIGamePlan(bool playerFirst);
        // In a longer match the last entry counts for all further turns.
        TurnPair& At(int32_t turn);

        std::array<TurnPair, 5> turnPairs;
    };

    Event<> OnSubmitWord; // raised just before it submits
    Event<const EmoteDisplay::EmoteDetails&> OnSendAIEmote;
    Event<> OnRemoveCurrentEmote;

    void SetUpPlayer() override;
    void SetTurnStart(int turn) override;
    Sequence LockInSubmission() override;
    void SetTurnEnd(int turn) override;

    AIBehaviour& GetBehavior() const { return *m_aiBehaviour; }
    bool IsBot() const override { return true; }
    std::vector<BoosterTargetObject> GetBoosterTargets() const override { return m_boosterTargets; }
    // Adds the letter tiles among them that have a score above 0.
    void SetBoosterTargets(const std::vector<BoosterTargetObject>& targets) override;

    // ---- what a script makes it do ----

    void StartSolver();
    // `message` is a text's key.
    void Emote(const std::string& message, float duration, std::function<void()> callback = {});
    void RemoveEmote() { OnRemoveCurrentEmote(); }
    void SetTutorialProfileImageFrame(int frame);
    // It submits what lies on the board, without a word of its own.
    void SkipSolutionPlacement() { m_skipSolutionPlacement = true; }
    // Until its next turn it lays nothing by itself.
    void IgnoreSolver() { m_ignoreSolver = true; }
    void PlaceTile(const TilePlacement& tilePlacement);
    void SubmitWord() { StartSequence(SubmitWordIfValid()); }
    Sequence PlaceFakeWords(int tryCount);
    // These change the plan for its current turn.
    void ActivatePowerTurn();
    void UseBoosterTargets();
    void IncreaseFiddleAmount();

    // ---- AIOpponentPlayerChoice.cpp: which of the moves it makes. Each puts them in order ----

    void OnFoundSolutions(std::vector<FoundSolution> solutions);
    // Short common words, for the tutorial.
    FoundSolution PickSolution(std::vector<FoundSolution>& solutions) const;
    // Keeps the match close.
    FoundSolution PickSolutionDynamic(std::vector<FoundSolution>& solutions);
    // Plays above the other player's average.
    FoundSolution PickSolutionTournament(std::vector<FoundSolution>& solutions);

protected:
    void OnWake() override;
    void OnStart() override;
    void OnWordLockedIn() override;

private:
    using Tiles = std::vector<Ref<ActiveLetterTile>>;

    void OnTurnBegin(const Turn& turn);
    bool PlaysLikeAPerson() const;
    Sequence FillInSolution();
    Sequence LayMove(const FoundSolution& move, Tiles& tiles);
    void EvaluateBuffTargets(const Tiles& placedTiles, int32_t tilesOfMove);
    Sequence SubmitWordIfValid();

    // ---- AIOpponentPlayerChoice.cpp ----

    GamePlayer& GetOtherPlayer() const;
    int32_t GetTurnIndex() const;
    AIGamePlan::TurnPair& GetPlanForTurn();
    void UseMovesWithBoosterTargets(std::vector<FoundSolution>& solutions);
    std::vector<const FoundSolution*> FindCommonWords(const std::vector<FoundSolution>& solutions) const;

    // ---- AIOpponentPlayerTiles.cpp: how it lays its tiles ----

    // These end early when its turn is over or a tile is gone. `tiles` receives those that it has laid, in the order of
    // the move. The caller must keep all arguments alive until the sequence is over.
    Sequence PlaceWord(const FoundSolution& move, Tiles& tiles);
    // Tries the tiles that make words across first.
    Sequence PlaceAndPermuteCrossingWord(const FoundSolution& move, Tiles& tiles);
    // Puts a wrong tile into the word, and changes its mind.
    Sequence PlaceAndPermuteWord(const FoundSolution& move, Tiles& tiles);
    Sequence PlaceTile(Ref<ActiveLetterTile> tile, FoundSolution::MovePair place);
    Sequence ChangeTile(Ref<ActiveLetterTile>& onBoard, int32_t tileId, FoundSolution::MovePair place);
    Sequence FiddleWithTiles();
    Sequence TryWord();
    // Null when its turn is over, too.
    ActiveLetterTile* FindTileToLay(int32_t tileId);
    bool IsStillItsTurn() const;

    Ref<WordSolutionFinder> m_wordSolutionFinder;
    Ref<AiEventExecutor> m_eventExecutor;
    Ref<TutorialProfileImage> m_tutorialProfileImage; // may be missing

    std::shared_ptr<AIBehaviour> m_aiBehaviour;
    double m_turnStartTime = 0; // of the latest search for moves
    bool m_skipSolutionPlacement = false;
    bool m_ignoreSolver = false;
    std::vector<FoundSolution> m_allSolution;     // what it could have played, the best first
    std::optional<FoundSolution> m_foundSolution; // what it will play
    std::optional<AIGamePlan> m_currentGamePlan;
    std::optional<bool> m_hasWeakDay; // for a whole match of a tournament
    std::vector<BoosterTargetObject> m_boosterTargets;
    std::optional<WordList> m_frequenceyList; // the language's common words
    RunningSequence m_fillingIn;
    PUBLISH(AIOpponentPlayer, GamePlayer, m_wordSolutionFinder, m_eventExecutor, m_tutorialProfileImage)
};
