#pragma once

// What `CommerceMethods` starts with: data stored by the last run of the game, until the backend sends newer data.
namespace CommerceStore {

void LoadWallets();
void LoadCatalogue();
void RequestCatalogue();
// Handles the answers to purchases that an earlier run of the game has started.
void ListenToStoredPurchases();

} // namespace CommerceStore
