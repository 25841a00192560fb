#pragma once

// Ids of the soft currencies, as wallets and prices name them.
enum class CommerceCurrencyTypes { Coin = 1, Gem = 10, Dust = 11 };
