/*
 * Plays the client's turns by choosing among the moves that the solver finds. The constructor
 * hooks into the client, the solver passes its moves to `Play`, and `Play` lays one and submits
 * the turn.
 */
#pragma once

#include "services/bots/RandomNumberGenerator.h"
#include "tests/bots/BotMatch.h"
#include "words/WordList.h"

#include <cmath>

// Plays for the client like a practised person, who lays common words of about `averageScore` points.
class PersonOfTest {
public:
    explicit PersonOfTest(MatchClient& client, float averageScore = 15) : m_client(client), m_averageScore(averageScore)
    {
        // The handler keeps `this`, so the object must stay in place for as long as the client may
        // call it.
        client.onOwnTurn = [this] {
            WordSolutionFinder::Instance()->FindSolutions(
                m_client.flow->GetGameBoard(), [this](const std::vector<FoundSolution>& moves) { Play(moves); },
                m_client.flow->GetLocalPlayer().GetPlayerHand());
        };
    }

private:
    void Play(const std::vector<FoundSolution>& moves)
    {
        constexpr float Deviation = 6;
        constexpr float DistanceOfUncommonWord = 1000; // any common word is closer to the aim
        // Drawn once for each turn, so all moves are compared with the same aim.
        const auto aim = RandomNumberGenerator::Normal(m_averageScore, Deviation);
        const FoundSolution* closest = nullptr;
        // With an aim of 15, a common word of 45 points is 30 away, but an uncommon one of 15
        // points is 1000 away.
        const auto distance = [&](const FoundSolution& move) {
            const MoveResultSimple& result = *move.GetExpectedMoveResult();
            return std::abs(static_cast<float>(result.GetScore()) - aim) +
                   (m_words.ContainsWord(result.GetWord()) ? 0 : DistanceOfUncommonWord);
        };
        for (const FoundSolution& move : moves)
            if (!closest || distance(move) < distance(*closest)) closest = &move;
        // Without any move nothing is laid, but the turn is still submitted, so that the match
        // goes on.
        if (closest) Lay(*m_client.flow, *closest);
        m_client.flow->SubmitLocalPlayer(m_client.id, /*timeRanOut=*/false);
    }

    MatchClient& m_client;
    const float m_averageScore;
    WordList m_words = WordList::Load(Language::en, "en");
};
