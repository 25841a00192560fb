#pragma once

#include "platform/json/Record.h"
#include "words/Language.h"
#include "words/TilePlacement.h"

#include <cstdint>
#include <string>
#include <vector>

// The vocabulary of a bot's script: if a trigger occurs and the conditions hold, the bot performs the actions.
struct AIScript {
    // "AI" is the bot, and "Player" the person who plays against it.
    enum class Trigger : int32_t {
        OnGameWillStart = 0,
        OnTurnEnd = 1,   // of either player
        OnTurnStart = 2, // of either player
        OnAISubmitWord = 3,
        OnUpdate = 4, // every frame
        OnPlayerEmote = 5,
        OnBoosterWasExecuted = 6,
        OnPlayerSubmitWord = 7,
        OnGameOverViewVisible = 8,
        OnSubmitButtonClicked = 9,
        OnBoardChanged = 10,
        OnValidWordOnBoard = 11,
        OnBoosterClicked = 12, // when the card's description is shown
        OnTimerTurnedRed = 13,
        OnSceneLoaded = 14,
        OnBuffTargetSelected = 15,  // never occurs
        OnTileBuffOpportunity = 16, // the bot has laid a word on a bonus square
    };

    // Most compare something with `AICondition::m_value`. "Above" includes the value itself for the current word and
    // the turn number, but not for anything else.
    enum class Condition : int32_t {
        CurrentWordScoreAbove = 0, // the current word lies on the board, and isn't submitted yet
        CurrentWordLengthAbove = 1,
        PlayerTurn = 2,
        AITurn = 3,
        AIBoosterIsActivated = 4,
        AIBoosterIsNotActivated = 5,
        PlayerBoosterActivated = 6,
        PlayerBoosterNotActivated = 7,
        TimeBelow = 8, // seconds left in the turn
        TimeAbove = 9,
        TurnNumber = 10, // from 1
        TurnNumberAbove = 11,
        EmoteEquals = 12,
        Random = 13,                   // holds with this chance, in percent
        PlayerLastWordScoreAbove = 14, // not supported: never holds
        CurrentWordScoreBelow = 15,
        TurnFilter = 16, // the value has a bit for each turn; the lowest is the first turn's
        AIAhead = 17,
        PlayerAhead = 18,
        AIStarted = 19,
        PlayerStarted = 20,
        CurrentRunningActionHasEventId = 21, // the value is the event's id plus 1
        ExecutedBoosterEquals = 22,
        ValidWordOnBoard = 23,
        NoValidWordOnBoard = 24,
        ValueAbove = 25, // this and the next two: a number that the script has stored by `SetValue`
        ValueBelow = 26,
        ValueEquals = 27,
        ScoreDiffBetweenPlayersBelow = 28,
        ScoreDiffBetweenPlayersAbove = 29,
    };

    // Whether one condition of an event is enough, or all must hold.
    enum class ConditionMask : int32_t { Or = 0, And = 1 };

    enum class Actions : int32_t {
        SendEmote = 0,
        ActivateBooster = 1,
        PauseTimer = 2,
        Delay = 3,
        ShuffleTiles = 4,
        RestartSolver = 5,
        SetProfilePictureFrame = 6,
        HighlightTimer = 7, // highlights dim the rest of the screen
        HighlightPlayerBooster = 8,
        TimerCanNotRunOutOfTime = 9,
        UnDimDimmer = 10,              // ends the highlights
        StopCurrentRunningAction = 11, // stops all events that are running
        SkipSolutionPlacement = 12,    // in this turn, the bot submits what lies on the board
        PlaceGhostTiles = 13,
        RevealBooster = 14,
        PlaceTilesOnBoard = 15,
        SubmitPlacedWord = 16,
        IgnoreSolver = 17, // the bot lays nothing by itself until its next turn
        DrawTilesToHandEffect = 18,
        HighlightGhostLetters = 19,
        HighlightBonusSquares = 20,
        RemoveHighlightOnBonusSquaresExcept = 21,
        PingStartSquare = 22,
        DisableTimer = 23,
        HighlightSubmitButton = 24,
        SetRandomSeed = 25,
        RemoveCurrentEmote = 26,
        SetFirstAidWord = 27, // the word that the card "first_aid" will suggest
        DisableTileShuffleButton = 28,
        EnableTileShuffleButton = 29,
        EnablePowerTurn = 30, // this and the next two change the bot's plan for its turn
        UseBoosterTargets = 31,
        IncreaseFiddleAmount = 32,
        SetValue = 33,
        AddValue = 34,
        HighlightEmote = 35,
        SendTrackingEvent = 36,
        PlaceFakeWords = 37, // the bot tries out some words, and takes them back
    };

    enum class FloatValueType : int32_t { Constant = 0, RandomBetweenTwoConstants = 1 };
};

ENUMERATORS(AIScript::Trigger, OnGameWillStart, OnTurnEnd, OnTurnStart, OnAISubmitWord, OnUpdate, OnPlayerEmote,
            OnBoosterWasExecuted, OnPlayerSubmitWord, OnGameOverViewVisible, OnSubmitButtonClicked, OnBoardChanged,
            OnValidWordOnBoard, OnBoosterClicked, OnTimerTurnedRed, OnSceneLoaded, OnBuffTargetSelected,
            OnTileBuffOpportunity)
ENUMERATORS(AIScript::Condition, CurrentWordScoreAbove, CurrentWordLengthAbove, PlayerTurn, AITurn,
            AIBoosterIsActivated, AIBoosterIsNotActivated, PlayerBoosterActivated, PlayerBoosterNotActivated, TimeBelow,
            TimeAbove, TurnNumber, TurnNumberAbove, EmoteEquals, Random, PlayerLastWordScoreAbove,
            CurrentWordScoreBelow, TurnFilter, AIAhead, PlayerAhead, AIStarted, PlayerStarted,
            CurrentRunningActionHasEventId, ExecutedBoosterEquals, ValidWordOnBoard, NoValidWordOnBoard, ValueAbove,
            ValueBelow, ValueEquals, ScoreDiffBetweenPlayersBelow, ScoreDiffBetweenPlayersAbove)
ENUMERATORS(AIScript::ConditionMask, Or, And)
ENUMERATORS(AIScript::Actions, SendEmote, ActivateBooster, PauseTimer, Delay, ShuffleTiles, RestartSolver,
            SetProfilePictureFrame, HighlightTimer, HighlightPlayerBooster, TimerCanNotRunOutOfTime, UnDimDimmer,
            StopCurrentRunningAction, SkipSolutionPlacement, PlaceGhostTiles, RevealBooster, PlaceTilesOnBoard,
            SubmitPlacedWord, IgnoreSolver, DrawTilesToHandEffect, HighlightGhostLetters, HighlightBonusSquares,
            RemoveHighlightOnBonusSquaresExcept, PingStartSquare, DisableTimer, HighlightSubmitButton, SetRandomSeed,
            RemoveCurrentEmote, SetFirstAidWord, DisableTileShuffleButton, EnableTileShuffleButton, EnablePowerTurn,
            UseBoosterTargets, IncreaseFiddleAmount, SetValue, AddValue, HighlightEmote, SendTrackingEvent,
            PlaceFakeWords)
ENUMERATORS(AIScript::FloatValueType, Constant, RandomBetweenTwoConstants)

// Letters on squares, for one board language.
struct LocalicedTilePlacement {
    Language m_language = Language::en;
    std::vector<TilePlacement> m_tilePlacements;
    FIELDS(LocalicedTilePlacement, m_language, m_tilePlacements)
};

// A condition of a script, with the values that it compares. Which of them it uses depends on its kind.
struct AICondition {
    AIScript::Condition m_condition{};
    int32_t m_value = 0;
    std::string m_boosterValue; // internal name
    std::string m_stringValue;  // a booster, an emote or a named value
    FIELDS(AICondition, m_condition, m_value, m_boosterValue, m_stringValue)
};

// An action of a script. Which of the values it uses, and what for, depends on its kind.
struct AIAction {
    AIScript::Actions m_actionType{};
    int32_t m_intValue = 0;     // a number to store, a seed, seconds, or the least number of fake words
    int32_t m_intValue2 = 0;    // the largest number of fake words
    std::string m_stringValue;  // an emote, a card, a named value or a tracking step
    std::string m_boosterValue; // internal name
    std::vector<LocalicedTilePlacement> m_localicedTiles;
    AIScript::FloatValueType m_floatValueType = AIScript::FloatValueType::Constant;
    float m_floatValue = 0;
    float m_floatRangeMin = 0;
    float m_floatRangeMax = 0;
    FIELDS(AIAction, m_actionType, m_intValue, m_intValue2, m_stringValue, m_boosterValue, m_localicedTiles,
           m_floatValueType, m_floatValue, m_floatRangeMin, m_floatRangeMax)

    // Returns `m_floatValue`, or draws a number from the range at each call.
    float GetFloatValue() const;
};

// One rule of a script: when it applies, and what the bot then does.
struct AIEvent {
    bool m_enabled = true;
    int32_t m_id = 0;
    bool m_queueEvent = true; // the event waits until earlier ones have ended, and the bot's move waits for it
    AIScript::Trigger m_trigger = AIScript::Trigger::OnGameWillStart;
    std::string m_description; // for the author
    AIScript::ConditionMask m_conditionMask = AIScript::ConditionMask::And;
    int32_t m_maxExecutions = 1; // in a match
    std::vector<AICondition> m_conditions;
    std::vector<AIAction> m_actions;
    int32_t m_timesExecuted = 0; // in this match
    FIELDS(AIEvent, m_enabled, m_id, m_queueEvent, m_trigger, m_description, m_conditionMask, m_maxExecutions,
           m_conditions, m_actions, m_timesExecuted)
};
