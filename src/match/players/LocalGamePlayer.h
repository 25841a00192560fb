#pragma once

#include "match/players/GamePlayer.h"
#include "platform/objects/Event.h"

#include <string>

class MoveResult;

// The player on this device.
class LocalGamePlayer : public GamePlayer {
public:
    Event<const std::string&> OnEmote; // the player has sent the emote with this text key
    Event<> OnSubmitWord;              // the player's turn is over, and its word, if there was one, was shown
    Event<> OnSubmitButtonClicked;

    void SetUpPlayer() override;
    void DrawInitialHand() override;
    void SetTurnStart(int turn) override;
    Sequence LockInSubmission() override;
    void SetTurnEnd(int turn) override;

    int32_t GetPendingScore() const override { return m_pendingScore; }
    bool HasValidWord() const override { return m_validWord; }

    // Called when the submit button was clicked. Submits the pending tiles, or shows what is wrong with them.
    void SubmitWord();
    // Checks and scores the pending tiles. Called whenever the board changes in the player's turn.
    void UpdatePendingScore();
    void DidSendEmote(const std::string& emoteKey) { OnEmote(emoteKey); }

private:
    bool IsAccepted(const MoveResult& placement) const;
    // Whether this is the tutorial, which accepts only the word that it asks for.
    bool IsInTutorial() const;
    void TriedSubmitInvalidWord(const MoveResult& placement);
    void UpdateDraggability();

    int32_t m_pendingScore = 0;
    bool m_validWord = false;
    PUBLISH(LocalGamePlayer, GamePlayer)
};
