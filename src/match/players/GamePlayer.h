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

// One of the two who play a match: on this device, mirrored from the room, or a bot.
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

    // ---- the match, in its order ----

    // Sets the user.
    virtual void SetUpPlayer() {}
    virtual void DrawInitialHand() { DrawInitialHand(true); }
    virtual void SetTurnStart(int turn) { m_isTurnFinished = false; }
    // Locks the word that lies on the board, if it is one, and scores it.
    virtual Sequence LockInSubmission();
    // Fills the hand up, unless it was the player's last turn.
    virtual void SetTurnEnd(int turn);
    // True outside the player's turn, and from the submission on: nothing may be laid or played any more.
    bool IsTurnFinished() const { return m_isTurnFinished; }
    void FinishTurn() { m_isTurnFinished = true; }

    int32_t GetScore() const { return m_score; }
    void SetScore(int32_t score) { m_score = score; }
    // The player's panel counts up to it, beginning after `delay` seconds.
    void SetScoreUpdateLabel(int32_t score, float delay = 0);
    // The score of the word that is laid out; 0 when it isn't valid.
    virtual int32_t GetPendingScore() const { return 0; }
    virtual bool HasValidWord() const { return false; }

    // ---- a bot's ----

    virtual bool IsBot() const { return false; }
    // What it may choose for the boosters that it plays.
    virtual std::vector<BoosterTargetObject> GetBoosterTargets() const { return {}; }
    virtual void SetBoosterTargets(const std::vector<BoosterTargetObject>& targets) {}

protected:
    void DrawInitialHand(bool animated);
    // A valid word is about to be shown.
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
