#pragma once

#include "match/players/GamePlayer.h"
#include "platform/objects/Event.h"

#include <string>

class MoveResult;

// The player on this device.
class LocalGamePlayer : public GamePlayer {
public:
    Event<const std::string&> OnEmote; // its text's key
    Event<> OnSubmitWord;              // the turn's word, or none, has been locked in
    Event<> OnSubmitButtonClicked;

    void SetUpPlayer() override;
    void DrawInitialHand() override;
    void SetTurnStart(int turn) override;
    Sequence LockInSubmission() override;
    void SetTurnEnd(int turn) override;

    int32_t GetPendingScore() const override { return m_pendingScore; }
    bool HasValidWord() const override { return m_validWord; }

    // The submit button was pressed: submits what is laid out, or says what is wrong with it.
    void SubmitWord();
    // Checks and scores what is laid out on the board. Called whenever the board changes in the player's turn.
    void UpdatePendingScore();
    void DidSendEmote(const std::string& emoteKey) { OnEmote(emoteKey); }

private:
    bool IsAccepted(const MoveResult& placement) const;
    // The tutorial accepts only the word that it asks for.
    bool IsGuided() const;
    void TriedSubmitInvalidWord(const MoveResult& placement);
    void UpdateDraggability();

    int32_t m_pendingScore = 0;
    bool m_validWord = false;
    PUBLISH(LocalGamePlayer, GamePlayer)
};
