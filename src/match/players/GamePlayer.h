#pragma once

#include "match/board/BoosterTargetObject.h"
#include "platform/objects/Component.h"

#include <cstdint>
#include <memory>
#include <vector>

class BoosterHand;
class PlayerHand;
class PlayerInfoDisplay;
struct TarnwickUser;

// One of the two players of a match: the player on this device, the one on the other device, or a bot.
class GamePlayer : public Component {
public:
    PlayerHand& GetPlayerHand() const { return *m_playerHand; }
    bool IsLocalPlayer() const { return m_isLocalPlayer; }
    PlayerInfoDisplay* GetPlayerInfoDisplay() const { return m_playerInfoDisplay.Get(); }
    BoosterHand* GetBoosterHand() const { return m_cardManager.Get(); }

    const std::shared_ptr<TarnwickUser>& GetUser() const { return m_user; }
    void SetUser(std::shared_ptr<TarnwickUser> user) { m_user = std::move(user); }
    // The id by which the match's state names the player; 0 without a user.
    int64_t GetUserId() const;

    // ---- the course of the match ----

    // Finds out who the player is, and sets the user.
    virtual void SetUpPlayer() {}
    virtual void DrawInitialHand() { DrawInitialHand(true); }
    virtual void SetTurnStart(int turn) { m_isTurnFinished = false; }
    // Ends the player's actions. If the pending tiles form a valid word, it is locked, scored and shown.
    virtual Sequence LockInSubmission();
    // Draws tiles until the hand is full again, unless this was the player's last turn.
    virtual void SetTurnEnd(int turn);
    // Whether the player can't lay tiles or play cards: outside the player's turn, and once the turn was submitted.
    bool IsTurnFinished() const { return m_isTurnFinished; }
    void FinishTurn() { m_isTurnFinished = true; }

    int32_t GetScore() const { return m_score; }
    void SetScore(int32_t score) { m_score = score; }
    // Sets the score. After `delay` seconds the player's panel begins to count to the new score.
    void SetScoreUpdateLabel(int32_t score, float delay = 0);
    // Returns the score of the pending tiles; 0 if they don't form a valid word.
    virtual int32_t GetPendingScore() const { return 0; }
    virtual bool HasValidWord() const { return false; }

    // ---- bots ----

    virtual bool IsBot() const { return false; }
    // A bot remembers which tiles boosters have improved, and uses them for its boosters and its move.
    virtual std::vector<BoosterTargetObject> GetBoosterTargets() const { return {}; }
    virtual void SetBoosterTargets(const std::vector<BoosterTargetObject>& targets) {}

protected:
    void DrawInitialHand(bool animated);
    // Called when a valid word was locked and scored, before it is shown.
    virtual void OnWordLockedIn();

    std::shared_ptr<TarnwickUser> m_user;
    int32_t m_score = 0;
    bool m_isTurnFinished = true;

private:
    Ref<PlayerHand> m_playerHand;
    bool m_isLocalPlayer = false;
    Ref<PlayerInfoDisplay> m_playerInfoDisplay;
    Ref<BoosterHand> m_cardManager;
    PUBLISH(GamePlayer, Component, m_playerHand, m_isLocalPlayer, m_playerInfoDisplay, m_cardManager)
};
