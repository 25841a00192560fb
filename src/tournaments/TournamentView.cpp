#include "tournaments/TournamentView.h"

REGISTER_COMPONENT(TournamentView)
