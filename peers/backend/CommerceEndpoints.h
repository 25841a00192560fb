#pragma once

class Backend;

// The prices, the players' balances, and all that they buy, open and sell.
void AddCommerceEndpoints(Backend& backend);
