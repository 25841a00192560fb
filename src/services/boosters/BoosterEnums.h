#pragma once

#include "platform/json/Record.h"

#include <cstdint>

// The enumerations of booster definitions. Their values are stored.

enum class RarityLevel : int32_t { Common = 0, Rare = 1, Epic = 2, InitNotForUse = 3, Basic = 4 };
ENUMERATORS(RarityLevel, Common, Rare, Epic, InitNotForUse, Basic)

enum class BoosterEventType : int32_t {
    OnActivete = 0, // the card is played
    OnTurnStart = 1,
    OnTurnEnd = 2,
    OnTurnWillEnd = 3,
};
ENUMERATORS(BoosterEventType, OnActivete, OnTurnStart, OnTurnEnd, OnTurnWillEnd)

// What a stage picks its targets from; authored as a list of names.
enum class BoosterTargetMask : int32_t {
    None = 0,
    PlayerHand = 1,
    OpponentHand = 2,
    EmptyBoardSlot = 4,
    BoardTile = 8,
    BoardWord = 16,
    PlayedTiles = 32,
    PlayerBoosters = 64,
    OpponentBoosters = 128,
    BoardBonus = 256,
    BoardBlockers = 512,
    CreatedTile = 1024,
    UsedPlayerBoosters = 2048,
    UsedOpponentBoosters = 4096,
    NotUsedPlayerBoosters = 8192,
    NotUsedOpponentBoosters = 16384,
    BoosterExecuting = 32768,
    IgnoreAlreadyUsedTargets = 65536,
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

enum class TargetMaskOptions : int32_t { Or = 0, And = 1 };
ENUMERATORS(TargetMaskOptions, Or, And)

enum class BoosterTargetFilter : int32_t { All = 0, Consonant = 1, Vowel = 2 };
ENUMERATORS(BoosterTargetFilter, All, Consonant, Vowel)

enum class BoosterTargetType : int32_t { UserSelected = 0, Automatic = 1, AutomaticSendTargets = 2 };
ENUMERATORS(BoosterTargetType, UserSelected, Automatic, AutomaticSendTargets)

enum class AutomaticTargetType : int32_t { First = 0, Last = 1, Random = 2, All = 3, Next = 4 };
ENUMERATORS(AutomaticTargetType, First, Last, Random, All, Next)

// What is laid over a tile.
enum class TileMark : int32_t { Lock = 0, Cross = 1, CheckMark = 2 };
ENUMERATORS(TileMark, Lock, Cross, CheckMark)

enum class EffectPlayerFilter : int32_t { Both = 0, LocalPlayer = 1, OpponentPlayer = 2 };
ENUMERATORS(EffectPlayerFilter, Both, LocalPlayer, OpponentPlayer)

enum class EffectInstanceCount : int32_t {
    One = 0,
    OneForEachTarget = 1,
    OneForEachEffectTarget = 2,
    OneWithEffectTargets = 3,
};
ENUMERATORS(EffectInstanceCount, One, OneForEachTarget, OneForEachEffectTarget, OneWithEffectTargets)

enum class EffectDelayType : int32_t { Linear = 0, Dampen = 1, Curve = 2, DelayCurve = 3, DistanceFromPoint = 4 };
ENUMERATORS(EffectDelayType, Linear, Dampen, Curve, DelayCurve, DistanceFromPoint)

enum class BoosterActionType : int32_t {
    SetScore = 1001,
    AddScore = 1002,
    MultiplyScore = 1003,
    DivideScore = 1004,
    SetScoreRandom = 1005,
    ShuffleScore = 1006,
    SetScoreToSumOfHand = 1007,
    PlayerScoreAddScore = 1501,
    PlayerScoreRemoveScore = 1502,
    DiscardTile = 2001,
    DrawTile = 2002,
    IncreaseHandSize = 2003,
    DiscardIfInHand = 2004,
    AddTime = 3001,
    ModifyTimeTurn = 3003,
    RevealOpponentHand = 4001,
    StealTile = 4002,
    DonateTile = 4003,
    SwapTiles = 4004,
    CopyTile = 4005,
    InstertRock = 5001,
    LockTile = 5002,
    RemoveRock = 5003,
    AddIceBlock = 5004,
    SetBoardBonusDL = 5501,
    SetBoardBonusTL = 5502,
    SetBoardBonusDW = 5503,
    SetBoardBonusTW = 5504,
    SetBoardStart = 5505,
    SetBoardBonusRandom = 5506,
    RandomizeBonusPosition = 5601,
    SuggestWord = 6001,
    DrawRandomEpicBooster = 7001,
    DrawRandomRareBooster = 7002,
    DrawRandomBooster = 7003,
    DiscardBooster = 7004,
    ReactivateBooster = 7005,
    ActivateBoosterCopy = 7006,
    LockBooster = 7007,
    RemovePlayedWord = 9001,
    AddToHand = 10001,
};
ENUMERATORS(BoosterActionType, SetScore, AddScore, MultiplyScore, DivideScore, SetScoreRandom, ShuffleScore,
            SetScoreToSumOfHand, PlayerScoreAddScore, PlayerScoreRemoveScore, DiscardTile, DrawTile, IncreaseHandSize,
            DiscardIfInHand, AddTime, ModifyTimeTurn, RevealOpponentHand, StealTile, DonateTile, SwapTiles, CopyTile,
            InstertRock, LockTile, RemoveRock, AddIceBlock, SetBoardBonusDL, SetBoardBonusTL, SetBoardBonusDW,
            SetBoardBonusTW, SetBoardStart, SetBoardBonusRandom, RandomizeBonusPosition, SuggestWord,
            DrawRandomEpicBooster, DrawRandomRareBooster, DrawRandomBooster, DiscardBooster, ReactivateBooster,
            ActivateBoosterCopy, LockBooster, RemovePlayedWord, AddToHand)
