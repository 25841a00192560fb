#pragma once

#include "platform/objects/Ref.h"

#include <memory>
#include <variant>

class ActiveBoardBlocker;
class ActiveLetterTile;
class BoardSquare;
class BoardWord;
class BoosterCard;
class FoundSolution;
struct Tile;

// Whatever a booster can act on. An `ActiveLetterTile` is in play; a `Tile` is one that the booster may create.
using BoosterTargetObject =
    std::variant<Ref<ActiveLetterTile>, Ref<ActiveBoardBlocker>, Ref<BoardSquare>, Ref<BoosterCard>,
                 std::shared_ptr<Tile>, std::shared_ptr<const BoardWord>, std::shared_ptr<const FoundSolution>>;
