#pragma once

class Backend;

// What players buy, own and sell.
void AddCommerceEndpoints(Backend& backend);
