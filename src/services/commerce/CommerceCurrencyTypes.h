#pragma once

// Currencies that players earn and spend in the game, by the ids that wallets and prices use.
enum class CommerceCurrencyTypes { Coin = 1, Gem = 10, Dust = 11 };
