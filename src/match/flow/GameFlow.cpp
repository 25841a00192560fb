#include "match/flow/GameFlow.h"

#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/players/BoosterHand.h"
#include "match/players/GamePlayer.h"
#include "match/players/SetupGamePlayers.h"
#include "match/popups/PopupManager.h"
#include "match/state/EndState.h"
#include "match/state/ExecutableBooster.h"
#include "match/state/TWEmulatedRoomHandler.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "platform/log/Debug.h"
#include "platform/text/Guid.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/RtpHost.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/boosters/Booster.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/MatchFigures.h"
#include "services/player/UserMethods.h"
#include "words/BoardLanguageSettings.h"
#include "words/Dictionary.h"
#include "words/Letters.h"
#include "words/LoadBoardLanguage.h"

REGISTER_COMPONENT(GameFlow)

using namespace OstrelRTP;

namespace {

constexpr float VersusIntroTime = 4.5f;
constexpr float DealTime = 0.5f;

// Returns the match's first state. Returns nothing if the life cycle has ended or failed, or if its room has no match
// of this player.
std::optional<GameState> ReadFirstState(const RtpLifeCycleHandler& lifeCycle)
{
    const ProcessState process = lifeCycle.GetProcessState();
    if (process == ProcessState::Ended || process == ProcessState::Error) return {};
    try {
        auto state = lifeCycle.GetRoomHandler()->GetCurrentState<GameState>(GameState::GetGameStateId());
        const auto player = UserMethods::Player();
        const bool isOwn = state && player && state->player1Id != state->player2Id && state->m_maxTurns > 0 &&
                           (state->player1Id == player->userId || state->player2Id == player->userId);
        if (isOwn) return state;
        Debug::LogError("The room has no match for this player");
    } catch (const std::exception& error) {
        Debug::LogException(error);
    }
    return {};
}

} // namespace

GameFlow::~GameFlow() = default;

void GameFlow::OnWake()
{
    Singleton::OnWake();
    if (!m_setupPlayers) return; // only a board, without players or a match
    Debug::Log("GAME TYPE " + EnumeratorName(GetGameType()));
    UserMethods::UpdatePlayerApplicationActivity(RtpHost::IsTournamentMatch()
                                                     ? OnlineApplicationActivity::PlayingTournamentTurn1
                                                     : OnlineApplicationActivity::PlayingTurn1,
                                                 /*send=*/false); // the next request reports the activity
    m_localGameUUID = NewGuid();
    EnterRoom();
    m_roomHandler->AddStateListener(GameState::GetGameStateId(), this, &GameFlow::OnGameStateUpdate);
    m_roomHandler->AddStateListener(EndState::GetEndStateId(), this, &GameFlow::OnEndStateUpdate);
    ReadEarlyResult();
    SetUpLanguage();
}

// The match may have ended while this scene was loading.
void GameFlow::ReadEarlyResult()
{
    try {
        if (const auto end = m_roomHandler->GetCurrentState<EndState>(EndState::GetEndStateId()))
            m_endState = std::make_shared<EndState>(*end);
    } catch (const std::exception& error) {
        Debug::LogException(error);
    }
}

// Joins the room that was found for the match, or creates one on this device. Also reads the match's first state and
// sets up the players.
void GameFlow::EnterRoom()
{
    RtpHost* host = RtpHost::Instance();
    if (const auto lifeCycle = host ? host->GetActiveLifeCycleHandler() : nullptr) {
        m_roomHandler = lifeCycle->GetRoomHandler();
        if (auto state = ReadFirstState(*lifeCycle)) {
            m_gameState = std::move(*state);
            SetUpPlayers();
        } else {
            host->AbortActiveLifeCycleHandler();
            m_roomHandler = nullptr;
        }
    }
    if (!m_roomHandler) { // the match takes place on this device alone
        SetUpPlayers();
        m_roomHandler = std::make_shared<TWEmulatedRoomHandler>(GetNumberOfTurns(), m_playersInOrder);
        m_gameState = m_roomHandler->GetCurrentState<GameState>(GameState::GetGameStateId()).value();
    }
    if (m_isGameAgainstAI) {
        TWUserState bot = AIBehaviourManager::Instance()->GetSelectedAIBehaviour().GetAITarnwickPlayerState();
        m_gameState.SetDataForBot(bot.TileBackId, TWEmulatedRoomHandler::GetBoostersForUser(bot));
    }
}

void GameFlow::SetUpPlayers()
{
    m_playersInOrder = m_setupPlayers->GetGamePlayersForGame(); // without a server, also stakes the trophies
    m_isGameAgainstAI = GetOpponentPlayer().IsBot();
    const RtpHost* host = RtpHost::Instance();
    if (m_isGameAgainstAI && host && host->GetActiveLifeCycleHandler())
        host->GetActiveLifeCycleHandler()->SetOpponent(
            AIBehaviourManager::Instance()->GetSelectedAIBehaviour().GetAITarnwickUser());
    for (const Ref<GamePlayer>& player : m_playersInOrder)
        player->SetUpPlayer();
}

void GameFlow::SetUpLanguage()
{
    const BoardLanguageSettings& settings = GetLanguageSettings();
    m_language = settings.GetLanguage();
    m_dictionary->LoadDictionary(settings.GetDictionaryReference(), /*loadSolverWordList=*/true);
    m_tileBag->SetUpFrom(settings);
    m_gameBoard->SetupBonusSquares();
}

void GameFlow::OnStart()
{
    Singleton::OnStart();
    if (!m_setupPlayers) return;
    StartSequence(StartFirstGame());
    // If a player has quit while the scene was loading, the match ends at once. Any other result is shown after the
    // last turn.
    if (m_endState) EndIfPlayerQuit();
    RtpHost* host = RtpHost::Instance();
    if (!host) return;
    host->OnProcessStateChanged.Add(this, &GameFlow::OnProcessStateChanged);
    // The room may have closed already.
    if (const auto lifeCycle = host->GetActiveLifeCycleHandler()) OnProcessStateChanged(*lifeCycle);
}

Sequence GameFlow::StartFirstGame()
{
    m_isChangingTurns = true; // states from the room wait until the first turn has begun
    PopupManager::Instance()->ShowVsPopup();
    co_await Seconds(VersusIntroTime);
    for (const Ref<GamePlayer>& player : m_playersInOrder)
        player->DrawInitialHand();
    // If the room ends a turn before any device has sent a state, the match goes on from this deal.
    RememberDeal();
    co_await Seconds(DealTime);
    OnGameWillStart();

    AnalyticsManager::TrackStartGame(GetFigures());
    if (m_gameOver) co_return; // `RecordResult` counts the match as played instead
    ++UserMethods::PlayerState().GamesPlayed;
    // If the first turn is over already, this device has come late, and `ChangeTurns` shows what it has missed.
    const bool isAtFirstTurn = static_cast<int32_t>(m_gameState.m_turnsToRun.size()) == m_gameState.m_maxTurns;
    if (!isAtFirstTurn) co_return co_await ChangeTurns(m_gameState);
    co_await StartTurn(m_gameState);
    m_isChangingTurns = false;
    PlayBoostersOfOpponent();
}

bool GameFlow::IsLocalPlayersTurn() const
{
    const GamePlayer* player = m_currentTurn ? m_currentTurn->GetPlayer() : nullptr;
    return player && player->IsLocalPlayer();
}

bool GameFlow::HasGameBoard() const { return m_gameBoard && m_gameBoard->Width() > 0; }

GamePlayer& GameFlow::GetLocalPlayer() const
{
    const auto& [first, second] = m_playersInOrder;
    return first->IsLocalPlayer() ? *first : *second;
}

GamePlayer& GameFlow::GetOpponentPlayer() const
{
    const auto& [first, second] = m_playersInOrder;
    return first->IsLocalPlayer() ? *second : *first;
}

GamePlayer* GameFlow::GetGamePlayerWithId(int64_t userId) const
{
    for (const Ref<GamePlayer>& player : m_playersInOrder)
        if (player && player->GetUserId() == userId) return player.Get();
    return nullptr;
}

bool GameFlow::IsConnectedToRoom() const
{
    const RtpHost* host = RtpHost::Instance();
    const auto lifeCycle = host ? host->GetActiveLifeCycleHandler() : nullptr;
    return !lifeCycle || lifeCycle->GetProcessState() != ProcessState::ReconnectingToRoom;
}

GameType GameFlow::GetGameType() const
{
    const RtpHost* host = RtpHost::Instance();
    return host ? host->CurrentGameType : GameType::None;
}

const BoardLanguageSettings& GameFlow::GetLanguageSettings()
{
    if (!m_boardLanguage) m_boardLanguage = m_loadBoardLanguage->GetBoardLanguageSettings(m_gameState.language);
    return *m_boardLanguage;
}

std::string GameFlow::GetGameId() const
{
    const RtpHost* host = RtpHost::Instance();
    const auto lifeCycle = host ? host->GetActiveLifeCycleHandler() : nullptr;
    return lifeCycle ? lifeCycle->GetRoomId().value_or(m_localGameUUID) : m_localGameUUID;
}

MatchFigures GameFlow::GetFigures() const
{
    const auto text = [](const Tile& tile) { return Letters::ToText(tile.m_letter) + std::to_string(tile.m_score); };
    const auto append = [](std::string& list, const std::string& item) { list += (list.empty() ? "" : ",") + item; };
    const bool isFirst = m_gameState.IsPlayer1LocalPlayer();

    MatchFigures figures;
    figures.gameId = GetGameId();
    figures.playerUserId = GetLocalPlayer().GetUserId();
    figures.opponentUserId = GetOpponentPlayer().GetUserId();
    figures.isFirstPlayer = isFirst;
    if (m_isGameAgainstAI) figures.botProfile = AIBehaviourManager::Instance()->GetSelectedAIBehaviour().GetName();
    figures.turn = m_gameState.m_maxTurns - static_cast<int32_t>(m_gameState.m_turnsToRun.size()) + 1;
    figures.maxTurns = m_gameState.m_maxTurns;
    figures.score = isFirst ? m_gameState.m_player1Score : m_gameState.m_player2Score;
    figures.opponentScore = isFirst ? m_gameState.m_player2Score : m_gameState.m_player1Score;
    // A daily challenge counts these tiles, so they come from the state: the board on screen may be a turn behind.
    for (const SimpleBoardSquare& square : m_gameState.m_boardLayout)
        figures.tilesOnBoard += square.m_filled && square.m_filledWith->m_owner == figures.playerUserId;
    if (const BoosterHand* cards = GetLocalPlayer().GetBoosterHand())
        for (const auto& record : cards->GetHandOfExecutableBoosters())
            if (record->m_activated) figures.playedBoosters.push_back(record->GetBooster()->boosterInternalName);
    for (const auto& tile : m_tileBag->GetPlayableTilesForPlayer(GetLocalPlayer().GetUserId()))
        append(figures.hand, text(*tile));
    // The letters are those that the player sees.
    for (int y = 0; y < m_gameBoard->Height(); ++y)
        for (int x = 0; x < m_gameBoard->Width(); ++x) {
            const ActiveLetterTile* tile = m_gameBoard->GetSquare(x, y).GetCurrentTile();
            append(figures.board, tile ? text(*tile->GetTile()) : "-");
        }
    return figures;
}
