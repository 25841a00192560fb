#pragma once

#include "boosters/effects/BaseEffect.h"

// Effects that show at the right moment what a booster has already done to tiles or the board.

// A drawn tile pops into its slot of the hand.
class DrawTileEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::CreatedTile; }

protected:
    void OnStart() override;

private:
    PUBLISH(DrawTileEffect, BaseEffect)
};

// Tiles show their new letters and scores.
class TileRefreshEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    PUBLISH(TileRefreshEffect, BaseEffect)
};

// Shows the mark or the lock that was added to a tile most recently.
class ActiveTileModifierEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    PUBLISH(ActiveTileModifierEffect, BaseEffect)
};

// A stone or an ice block breaks.
class BoardBlockerRemovalEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    PUBLISH(BoardBlockerRemovalEffect, BaseEffect)
};

// A tile of the other player's hand shows its face for a while.
class PeekTileEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::ActiveTile; }

protected:
    void OnStart() override;

private:
    PUBLISH(PeekTileEffect, BaseEffect)
};
