#pragma once

#include "platform/device/DeviceService.h"

#include <map>
#include <string>

struct Revenue {
    double amount = 0;
    std::string currency; // ISO code
};

// A service that finds out which campaign has brought a player. It knows the game's events by their tokens.
class AttributionService : public DeviceService<AttributionService> {
public:
    using Parameters = std::map<std::string, std::string>;

    virtual void Start(const std::string& applicationToken, bool isProduction) {}
    virtual void Track(const std::string& eventToken, const Parameters& parameters) {}
    virtual void TrackRevenue(const std::string& eventToken, const Revenue& revenue) {}
};

// Reports events to a social network.
class SocialKit : public DeviceService<SocialKit> {
public:
    using Parameters = std::map<std::string, std::string>;

    virtual void ActivateApp() {} // reports that the player has opened the game or returned to it
    virtual void LogEvent(const std::string& name, const Parameters& parameters) {}
    virtual void LogPurchase(const Revenue& revenue) {}
};
