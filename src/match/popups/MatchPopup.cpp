/*
 * Registers the component; the popups that derive from it supply `ShowPopup`.
 */
#include "match/popups/MatchPopup.h"

REGISTER_COMPONENT(MatchPopup)
