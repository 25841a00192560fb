#pragma once

// Where `CommerceMethods` begins: with what the last run has stored, until the backend tells what is new.
namespace CommerceStore {

void LoadWallets();
void LoadCatalogue();
void RequestCatalogue();

} // namespace CommerceStore
