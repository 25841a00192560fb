#pragma once

// What `CommerceMethods` starts with: data stored by the last run of the game, until the backend sends newer data.
namespace CommerceStore {

void LoadWallets();
void LoadCatalogue();
// Asks the backend for the catalogue. With it, also applies what the player owns but hasn't used: opens bundles, adds
// energy, turns advertising off.
void RequestCatalogue();
// Handles the backend's answers to purchases that an earlier run of the game has begun.
void ListenToStoredPurchases();

} // namespace CommerceStore
