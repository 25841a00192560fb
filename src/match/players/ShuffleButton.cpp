#include "match/players/ShuffleButton.h"

#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/BoosterHand.h"
#include "match/players/GamePlayer.h"
#include "match/state/MatchBroadcasts.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/Time.h"
#include "platform/touch/ClickableItem.h"
#include "realtime/room/IRoomHandler.h"

REGISTER_COMPONENT(ShuffleButton)

void ShuffleButton::OnStart()
{
    GameFlow& match = *GameFlow::Instance();
    m_localPLayer = match.GetLocalPlayer();
    m_shufflePressButton->OnClick.Add(this, &ShuffleButton::ClickShuffleButton);
    m_playerHand->OnAddedToHand.Add(this, &ShuffleButton::OnAddedToHand);
    match.GetGameBoard().OnBoardChanged.Add(this, &ShuffleButton::OnBoardChanged);
}

void ShuffleButton::ClickShuffleButton()
{
    const GameFlow& match = *GameFlow::Instance();
    if (!m_enabled || match.GetBoosterExecutor()->IsBoosterExecuting()) return;
    if (m_localPLayer->IsTurnFinished() || !HasPlacedTiles()) {
        m_playerHand->Shuffle(/*raiseTile=*/true);
        SendShuffleTiles();
    } else {
        match.GetGameBoard().ReturnTilesToHand();
        SendReturnTiles();
    }
}

// Sends the new order of the hand, but only once in `m_maxTimeSend` seconds. Skipping a message does no harm, since
// each one has the whole order.
void ShuffleButton::SendShuffleTiles()
{
    if (Time::Now() <= m_time + m_maxTimeSend) return;
    m_time = Time::Now();
    ShuffleTilesBroadCast broadcast;
    broadcast.m_tiles = m_playerHand->GetAllTiles();
    GameFlow::Instance()->GetRoomConnection().Broadcast(ShuffleTilesBroadCast::GetShuffleTilesBroadCastId(), broadcast,
                                                        OnlyToOpponent);
}

void ShuffleButton::SendReturnTiles()
{
    GameFlow::Instance()->GetRoomConnection().Broadcast(ReturnAllTilesBroadcast::GetReturnAllTilesBroadcastId(),
                                                        ReturnAllTilesBroadcast(), OnlyToOpponent);
}

void ShuffleButton::OnBoardChanged() { SwapIcons(m_localPLayer->IsTurnFinished() || !HasPlacedTiles()); }

void ShuffleButton::OnAddedToHand(ActiveLetterTile& tile)
{
    if (!HasPlacedTiles()) SwapIcons(/*shuffle=*/true);
}

// When the turn is over, some seconds pass before the board changes. The icon for shuffling is shown at once.
void ShuffleButton::OnUpdate()
{
    if (m_localPLayer->IsTurnFinished()) SwapIcons(/*shuffle=*/true);
}

bool ShuffleButton::HasPlacedTiles() const
{
    return !GameFlow::Instance()->GetGameBoard().FindBoardPositionsForPlacedTiles().empty();
}

void ShuffleButton::SwapIcons(bool shuffle)
{
    // `m_backgroundName` is the icon for returning tiles.
    for (Sprite* face : {m_background.Get(), m_backgroundPressed.Get()})
        face->SetSprite(shuffle ? m_shuffleName : m_backgroundName);
}
