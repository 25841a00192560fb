/*
 * Gives the player's user id, or 0 without a user.
 */
#include "matchscreen/flow/GamePlayer.h"

#include "services/TarnwickUser.h"

int64_t GamePlayer::GetUserId() const { return m_user ? m_user->userId : 0; }
