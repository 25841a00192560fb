#pragma once

// Where `CommerceMethods` begins: with what the last run has stored, until the backend tells what is new.
namespace CommerceStore {

void LoadWallets();
void LoadCatalogue();
void RequestCatalogue();
// Of purchases that an earlier run has begun.
void ListenToStoredPurchases();

} // namespace CommerceStore
