#pragma once

// Tells the player that what they have tapped is still to come. Call this instead of opening its screen.
void ShowComingSoon();
