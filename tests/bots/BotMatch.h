#pragma once

#include "bots/behaviour/AIBehaviourManager.h"
#include "bots/player/AIOpponentPlayer.h"
#include "match/Dictionary.h"
#include "match/TurnTimer.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "services/LanguageSelection.h"
#include "tests/matchscreen/MatchClient.h"

#include <array>
#include <string>
#include <vector>

// A whole match between two bots on one device, stepped by hand. The second one sits in the player's seat.
class BotMatch : public Object {
    struct Inside : GameFlow {
        static constexpr auto players = &Inside::m_playersInOrder;
    };

public:
    struct Move {
        bool isOwn;
        std::string word; // empty: none
        int32_t score;
        float time; // seconds
    };

    BotMatch(const AIBehaviour& bot, const AIBehaviour& player, Language language = Language::en, int seed = 1)
    {
        client.Do([&] {
            ::Random::Seed(seed);
            LanguageSelection::SetAppLanguage(language);
            Choose(bot);
        });
        client.EnterMatch();
        client.Do([&] {
            Choose(player);
            Seat(*Scenes::Find("match/auto_player")->GetComponent<AIOpponentPlayer>());
            client.flow->OnTurnBegin.Add(this, &BotMatch::OnTurnBegin);
            client.flow->OnTurnWillEnd.Add(this, &BotMatch::OnTurnWillEnd);
        });
        client.onOwnTurn = [] {};
    }

    // False when it never ends.
    bool Play()
    {
        constexpr double Frame = 1 / 20.0;
        for (double time = 0; time < 20 * 60 && !client.isOver; time += Frame)
            client.Step(Frame);
        return client.isOver;
    }

    MatchClient client{"ann"};
    std::vector<Move> moves;

private:
    static void Choose(const AIBehaviour& behaviour)
    {
        AIBehaviourManager& manager = *AIBehaviourManager::Instance();
        manager.ResetAIBehaviour();
        manager.GetSelectedAIBehaviour() = behaviour;
    }
    void Seat(AIOpponentPlayer& bot)
    {
        std::array<Ref<GamePlayer>, 2>& players = (*client.flow).*Inside::players;
        for (Ref<GamePlayer>& player : players)
            if (player->IsLocalPlayer()) player = bot;
        bot.GetObject().SetActive(true);
        bot.SetUpPlayer();
    }

    void OnTurnBegin(const Turn&) { m_turnBegan = Time::Now(); }
    void OnTurnWillEnd(const Turn& turn)
    {
        const GameFlow& match = *client.flow;
        const int32_t score = turn.GetPlayer()->GetScore();
        int32_t& before = m_scores[turn.m_index % 2];
        const auto& results = match.GetGameBoard().GetAllMoveResults();
        const bool hasMoved = results.size() > m_words;
        m_words = results.size();
        moves.push_back({turn.GetPlayer()->IsLocalPlayer(), hasMoved ? results.back().GetWord() : "", score - before,
                         static_cast<float>(Time::Now() - m_turnBegan)});
        before = score;
    }

    double m_turnBegan = 0;
    size_t m_words = 0;
    std::array<int32_t, 2> m_scores{};
};
