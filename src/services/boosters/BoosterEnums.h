#pragma once

#include "platform/json/Record.h"

#include <cstdint>

// The enumerations of booster definitions. Their values are stored. "Player" is whoever plays the card, on either
// device.

// `Basic`: the cards that every player has. No card is `InitNotForUse`.
enum class RarityLevel : int32_t { Common = 0, Rare = 1, Epic = 2, InitNotForUse = 3, Basic = 4 };
ENUMERATORS(RarityLevel, Common, Rare, Epic, InitNotForUse, Basic)

// When the stages of an event run.
enum class BoosterEventType : int32_t {
    OnActivete = 0, // the card is played
    OnTurnStart = 1,
    OnTurnEnd = 2,
    OnTurnWillEnd = 3, // before `OnTurnEnd`, when the word has been scored
};
ENUMERATORS(BoosterEventType, OnActivete, OnTurnStart, OnTurnEnd, OnTurnWillEnd)

// What a stage picks its targets from; authored as a list of names.
enum class BoosterTargetMask : int32_t {
    None = 0,
    PlayerHand = 1,
    OpponentHand = 2,
    EmptyBoardSlot = 4,
    BoardTile = 8, // any tile on the board
    BoardWord = 16,
    PlayedTiles = 32, // tiles that were laid in this turn
    PlayerBoosters = 64,
    OpponentBoosters = 128,
    BoardBonus = 256,    // bonus squares
    BoardBlockers = 512, // stones and blocks of ice
    CreatedTile = 1024,  // any letter of the language, for a new tile
    UsedPlayerBoosters = 2048,
    UsedOpponentBoosters = 4096,
    NotUsedPlayerBoosters = 8192,
    NotUsedOpponentBoosters = 16384,
    BoosterExecuting = 32768,         // the card itself
    IgnoreAlreadyUsedTargets = 65536, // not a kind of target: leaves out those that the stage before has picked
};
ENUMERATORS(BoosterTargetMask, None, PlayerHand, OpponentHand, EmptyBoardSlot, BoardTile, BoardWord, PlayedTiles,
            PlayerBoosters, OpponentBoosters, BoardBonus, BoardBlockers, CreatedTile, UsedPlayerBoosters,
            UsedOpponentBoosters, NotUsedPlayerBoosters, NotUsedOpponentBoosters, BoosterExecuting,
            IgnoreAlreadyUsedTargets)
constexpr BoosterTargetMask operator|(BoosterTargetMask a, BoosterTargetMask b)
{
    return static_cast<BoosterTargetMask>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
// Whether the two masks have a bit in common.
constexpr bool operator&(BoosterTargetMask a, BoosterTargetMask b)
{
    return (static_cast<int32_t>(a) & static_cast<int32_t>(b)) != 0;
}
void ReadValue(const JsonValue& json, BoosterTargetMask& mask);

// Whether a stage picks its number of targets from all kinds together (`Or`) or from each kind (`And`).
enum class TargetMaskOptions : int32_t { Or = 0, And = 1 };
ENUMERATORS(TargetMaskOptions, Or, And)

// Which letters a stage can pick.
enum class BoosterTargetFilter : int32_t { All = 0, Consonant = 1, Vowel = 2 };
ENUMERATORS(BoosterTargetFilter, All, Consonant, Vowel)

// Who picks the targets.
enum class BoosterTargetType : int32_t {
    UserSelected = 0,
    Automatic = 1,            // both devices, which come to the same result
    AutomaticSendTargets = 2, // the device that plays the card, which sends its targets to the other one
};
ENUMERATORS(BoosterTargetType, UserSelected, Automatic, AutomaticSendTargets)

// Which of the possible targets are picked if the player doesn't choose. `Next` picks none, and isn't used.
enum class AutomaticTargetType : int32_t { First = 0, Last = 1, Random = 2, All = 3, Next = 4 };
ENUMERATORS(AutomaticTargetType, First, Last, Random, All, Next)

// The picture that marks a tile as picked.
enum class TileMark : int32_t { Lock = 0, Cross = 1, CheckMark = 2 };
ENUMERATORS(TileMark, Lock, Cross, CheckMark)

// Whose cards show the effect: `LocalPlayer` only those of the player of this device.
enum class EffectPlayerFilter : int32_t { Both = 0, LocalPlayer = 1, OpponentPlayer = 2 };
ENUMERATORS(EffectPlayerFilter, Both, LocalPlayer, OpponentPlayer)

// How often an effect is created. Targets are what the stage has picked; effect targets are what its actions have
// changed, such as new tiles.
enum class EffectInstanceCount : int32_t {
    One = 0, // for all targets together
    OneForEachTarget = 1,
    OneForEachEffectTarget = 2,
    OneWithEffectTargets = 3, // for all effect targets together
};
ENUMERATORS(EffectInstanceCount, One, OneForEachTarget, OneForEachEffectTarget, OneWithEffectTargets)

// When an effect group shows its effects on each target. `delayPerInstance` and so on are its members.
enum class EffectDelayType : int32_t {
    Linear = 0,            // always `delayPerInstance` after the target before
    Dampen = 1,            // the first gap is `delayPerInstance`, every later gap `dampening` times the previous one
    Curve = 2,             // `curve` gives the time
    DelayCurve = 3,        // `curve` gives the gap after each target
    DistanceFromPoint = 4, // the target's distance from `position`, times `dampening`
};
ENUMERATORS(EffectDelayType, Linear, Dampen, Curve, DelayCurve, DistanceFromPoint)

enum class BoosterActionType : int32_t {
    // Points of tiles.
    SetScore = 1001,
    AddScore = 1002,
    MultiplyScore = 1003,
    DivideScore = 1004,
    SetScoreRandom = 1005,
    ShuffleScore = 1006,
    SetScoreToSumOfHand = 1007,
    // Points of the player, for each target.
    PlayerScoreAddScore = 1501,
    PlayerScoreRemoveScore = 1502,
    // Tiles in hands.
    DiscardTile = 2001,
    DrawTile = 2002,
    IncreaseHandSize = 2003, // sets the size, and may also reduce it
    DiscardIfInHand = 2004,  // discards the tile when the next turn begins, unless it was played
    // Time, in seconds.
    AddTime = 3001,        // stops the clock of this turn for a while
    ModifyTimeTurn = 3003, // makes a later turn longer or shorter
    // Tiles of the opponent, and copies.
    RevealOpponentHand = 4001,
    StealTile = 4002, // does nothing, like the next two
    DonateTile = 4003,
    SwapTiles = 4004,
    CopyTile = 4005,
    // Obstacles on the board.
    InstertRock = 5001,
    LockTile = 5002, // for two turns
    RemoveRock = 5003,
    AddIceBlock = 5004,
    // Bonus squares: double letter, triple letter, double word, triple word.
    SetBoardBonusDL = 5501,
    SetBoardBonusTL = 5502,
    SetBoardBonusDW = 5503,
    SetBoardBonusTW = 5504,
    SetBoardStart = 5505,
    SetBoardBonusRandom = 5506,
    RandomizeBonusPosition = 5601,
    SuggestWord = 6001, // finds a word for the player's tiles
    // Cards.
    DrawRandomEpicBooster = 7001, // draws nothing, like the next one
    DrawRandomRareBooster = 7002,
    DrawRandomBooster = 7003,
    DiscardBooster = 7004,
    ReactivateBooster = 7005,   // a card that was played can be played again
    ActivateBoosterCopy = 7006, // repeats what an earlier card did
    LockBooster = 7007,         // for two turns

    RemovePlayedWord = 9001, // takes the last word off the board
    AddToHand = 10001,       // tiles that the player has picked
};
ENUMERATORS(BoosterActionType, SetScore, AddScore, MultiplyScore, DivideScore, SetScoreRandom, ShuffleScore,
            SetScoreToSumOfHand, PlayerScoreAddScore, PlayerScoreRemoveScore, DiscardTile, DrawTile, IncreaseHandSize,
            DiscardIfInHand, AddTime, ModifyTimeTurn, RevealOpponentHand, StealTile, DonateTile, SwapTiles, CopyTile,
            InstertRock, LockTile, RemoveRock, AddIceBlock, SetBoardBonusDL, SetBoardBonusTL, SetBoardBonusDW,
            SetBoardBonusTW, SetBoardStart, SetBoardBonusRandom, RandomizeBonusPosition, SuggestWord,
            DrawRandomEpicBooster, DrawRandomRareBooster, DrawRandomBooster, DiscardBooster, ReactivateBooster,
            ActivateBoosterCopy, LockBooster, RemovePlayedWord, AddToHand)
