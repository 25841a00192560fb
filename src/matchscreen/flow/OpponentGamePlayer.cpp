#include "matchscreen/flow/OpponentGamePlayer.h"
