/*
 * Reads the result of a match from the room's bytes and picks out the part for the player on this
 * device. `FromBytes` reads both players through `Read`, which keeps the public states as texts
 * and also parses them. Choosing the local player's part needs the running match, because the
 * result itself doesn't say who is local.
 */
#include "match/state/EndState.h"

#include "match/flow/GameFlow.h"
#include "realtime/schema/Tables.h"
#include "services/player/TWPublicUserState.h"

#include <stdexcept>

namespace {

std::optional<std::string> Text(const flatbuffers::String* text)
{
    // An absent text stays distinct from an empty one.
    if (!text) return {};
    return text->str();
}

std::shared_ptr<TWPublicUserState> Parse(const std::optional<std::string>& text)
{
    return std::make_shared<TWPublicUserState>(TWPublicUserState::GetPublicUserStateFromString(text));
}

EndStateForPlayer Read(const EndStateForPlayerProto* table)
{
    // A nested table is optional in FlatBuffers, so a missing one arrives as null and has to be
    // refused before it is read.
    if (!table) throw std::runtime_error("an end state lacks the result of one player");
    EndStateForPlayer state;
    state.m_status = table->Status();
    state.m_gainedCoins = table->GainedCoins();
    state.m_prevPublicClientStringState = Text(table->PrevPublicClientReadState());
    state.m_newPublicClientStringState = Text(table->NewPublicClientReadState());
    // Parses the copies made above, so these two lines have to follow them.
    state.m_prevPublicClientUserState = Parse(state.m_prevPublicClientStringState);
    state.m_newPublicClientUserState = Parse(state.m_newPublicClientStringState);
    state.resetTimeInUtc = table->ResetTimeInUtc();
    return state;
}

} // namespace

void EndState::FromBytes(std::span<const uint8_t> bytes)
{
    const auto& table = ReadTable<EndStateProto>(bytes);
    m_player1EndState = Read(table.Player1EndState());
    m_player2EndState = Read(table.Player2EndState());
}

std::vector<uint8_t> EndState::ToBytes() const { throw std::logic_error("only a room can write an end state"); }

const EndStateForPlayer& EndState::GetLocalPlayerEndState() const
{
    // Relies on both results being in the order of the players in `GameState`.
    return GameFlow::Instance()->GetGameState().IsPlayer1LocalPlayer() ? m_player1EndState : m_player2EndState;
}
