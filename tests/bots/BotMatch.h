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

// A whole match on one device, which the test steps by hand: between two bots, or between a bot and the client.
class BotMatch : public Object {
    // Gives access to a protected member of `GameFlow`, so that a bot can take the player's place.
    struct ProtectedMembers : GameFlow {
        static constexpr auto players = &ProtectedMembers::m_playersInOrder;
    };

public:
    static constexpr int NoTournament = -1;

    struct Move {
        bool isOwn;       // of the player on this device, not of the opponent
        std::string word; // empty if none was laid
        int32_t score;
        float time; // seconds that the turn took
    };

    // `player` plays for this device's player, `bot` is the opponent.
    BotMatch(const AIBehaviour& bot, const AIBehaviour& player, Language language, int seed)
        : BotMatch(bot, seed, language)
    {
        client.Do([&] {
            SelectBot(player);
            ReplacePlayer(*Scenes::Find("match/auto_player")->GetComponent<AIOpponentPlayer>());
        });
        client.onOwnTurn = [] {}; // the second bot moves instead
    }
    // `client` plays against the bot. With a number of earlier wins this is a match of a tournament.
    BotMatch(const AIBehaviour& bot, int seed, Language language = Language::en, int tournamentWins = NoTournament)
    {
        client.Do([&] {
            ::Random::Seed(seed);
            LanguageSelection::SetAppLanguage(language);
            if (tournamentWins != NoTournament) EnterTournament(tournamentWins);
            SelectBot(bot);
        });
        client.EnterMatch();
        client.Do([&] {
            client.flow->OnTurnBegin.Add(this, &BotMatch::OnTurnBegin);
            client.flow->OnTurnWillEnd.Add(this, &BotMatch::OnTurnWillEnd);
        });
    }

    // Plays to the end. Returns false if the match hasn't ended after 20 minutes.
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
    static void SelectBot(const AIBehaviour& behaviour)
    {
        AIBehaviourManager& manager = *AIBehaviourManager::Instance();
        manager.ResetAIBehaviour();
        manager.GetSelectedAIBehaviour() = behaviour;
    }
    void ReplacePlayer(AIOpponentPlayer& bot)
    {
        std::array<Ref<GamePlayer>, 2>& players = (*client.flow).*ProtectedMembers::players;
        for (Ref<GamePlayer>& player : players)
            if (player->IsLocalPlayer()) player = bot;
        bot.GetObject().SetActive(true);
        bot.SetUpPlayer();
    }

    void OnTurnBegin(const Turn&) { m_turnStart = Time::Now(); }
    void OnTurnWillEnd(const Turn& turn)
    {
        const GameFlow& match = *client.flow;
        const int32_t score = turn.GetPlayer()->GetScore();
        int32_t& before = m_scores[turn.m_index % 2];
        const auto& results = match.GetGameBoard().GetAllMoveResults();
        const bool hasMoved = results.size() > m_wordCount;
        m_wordCount = results.size();
        moves.push_back({turn.GetPlayer()->IsLocalPlayer(), hasMoved ? results.back().GetWord() : "", score - before,
                         static_cast<float>(Time::Now() - m_turnStart)});
        before = score;
    }

    double m_turnStart = 0;
    size_t m_wordCount = 0;            // up to the last turn
    std::array<int32_t, 2> m_scores{}; // of both players, up to their last turns
};
