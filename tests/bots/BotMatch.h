#pragma once

#include "bots/player/AIOpponentPlayer.h"
#include "connector/Settings.h"
#include "match/clock/TurnTimer.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "services/Methods.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/tournaments/TournamentConfig.h"
#include "tests/support/MatchClient.h"
#include "ui/texts/LanguageSelection.h"
#include "words/Dictionary.h"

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

    // Against another bot.
    BotMatch(const AIBehaviour& bot, const AIBehaviour& player, Language language, int seed)
        : BotMatch(bot, seed, language)
    {
        client.Do([&] {
            Choose(player);
            Seat(*Scenes::Find("match/auto_player")->GetComponent<AIOpponentPlayer>());
        });
        client.onOwnTurn = [] {};
    }
    // Against the client. With a number of wins it is a match of a tournament.
    BotMatch(const AIBehaviour& bot, int seed, Language language = Language::en, int tournamentWins = -1)
    {
        client.Do([&] {
            ::Random::Seed(seed);
            LanguageSelection::SetAppLanguage(language);
            if (tournamentWins >= 0) EnterTournament(tournamentWins);
            Choose(bot);
        });
        client.EnterMatch();
        client.Do([&] {
            client.flow->OnTurnBegin.Add(this, &BotMatch::OnTurnBegin);
            client.flow->OnTurnWillEnd.Add(this, &BotMatch::OnTurnWillEnd);
        });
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
    static void EnterTournament(int wins)
    {
        const TournamentConfig config{{{.tournamentTiers = {{.id = "wood"}}}}};
        auto settings = std::make_shared<OstrelConnector::Settings>();
        settings->properties = {{{"TournamentConfig1", WriteJson(config)}}};
        Methods::Persistence()->Put("client_settings", settings);
        UserMethods::PlayerState().ActiveTournamentTier = "wood";
        UserMethods::PlayerState().TournamentWins = wins;
        OstrelRTP::RtpHost::Instance()->CurrentGameType = OstrelRTP::GameType::Tournament;
    }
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
