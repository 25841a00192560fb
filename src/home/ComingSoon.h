#pragma once

// Says that something isn't there yet, in place of its screen.
void ShowComingSoon();
