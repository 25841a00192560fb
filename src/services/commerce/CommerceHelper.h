#pragma once

class CommerceHelper {
public:
    // For now or for ever.
    static bool IsAdsFreePurchased();
};
