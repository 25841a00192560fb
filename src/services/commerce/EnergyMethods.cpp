#include "services/commerce/EnergyMethods.h"

#include "connector/Times.h"
#include "platform/objects/WorldValue.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// Players who own fewer cards use up no energy.
constexpr int32_t CardsUntilEnergyIsUsed = 4;

const WorldValue<Event<>> s_onEnergyChanged;

// The time from one gain of energy to the next.
int64_t PeriodInTicks()
{
    const double ticks = EnergyConfigMethods::MinutesPerEnergyGain() * static_cast<double>(Times::TicksPerMinute);
    return std::max<int64_t>(1, std::llround(ticks));
}

int64_t TicksUntilNextEnergy()
{
    return PeriodInTicks() -
           (CommonHelper::GetCurrentServerTicks() - UserMethods::PlayerState().lastEnergyGivenTimestamp);
}

// Returns the player's energy. Fills the bar first if the player is new.
int32_t& GetOrInitEnergy()
{
    if (UserMethods::PlayerState().currentEnergy < 0) EnergyMethods::TryRegenerateEnergy();
    return UserMethods::PlayerState().currentEnergy;
}

void Save()
{
    UserMethods::UpdatePlayerState();
    (*s_onEnergyChanged)();
}

} // namespace

Event<>& EnergyMethods::OnEnergyChanged() { return *s_onEnergyChanged; }

bool EnergyMethods::IsEnergyFull()
{
    return UserMethods::PlayerState().currentEnergy >= EnergyConfigMethods::GetMaxEnergy();
}

bool EnergyMethods::CanRefill()
{
    TryRegenerateEnergy();
    return !IsEnergyFull() && !UserMethods::PlayerState().HasUserUnlimitedEnergy();
}

// The notification tells that energy is full.
bool EnergyMethods::ShouldScheduleNotification() { return !IsEnergyFull(); }

int64_t EnergyMethods::TimeUntilNextEnergy() { return TicksUntilNextEnergy() / Times::TicksPerMillisecond; }

// Returns a duration in ticks, despite the function's name.
int64_t EnergyMethods::TimeUntilEnergyFullTimestamp()
{
    const int64_t missing = EnergyConfigMethods::GetMaxEnergy() - UserMethods::PlayerState().currentEnergy;
    const int64_t gain = std::max(1, EnergyConfigMethods::EnergyPerEnergyGain());
    const int64_t gains = (missing + gain - 1) / gain;
    return TicksUntilNextEnergy() + (gains - 1) * PeriodInTicks();
}

void EnergyMethods::TryRegenerateEnergy()
{
    TWUserState& state = UserMethods::PlayerState();
    const int64_t before = state.currentEnergy, most = EnergyConfigMethods::GetMaxEnergy();
    if (before >= most) return;
    const int64_t period = PeriodInTicks();
    const int64_t now = CommonHelper::GetCurrentServerTicks(), elapsed = now - state.lastEnergyGivenTimestamp;
    if (elapsed < 0) { // at the last gain, the clock was ahead
        state.lastEnergyGivenTimestamp = now;
        return Save();
    }
    if (elapsed <= period) return;
    // A new player's energy is -1, and their last gain was in the year 1. Counts no more gains than can fill the bar,
    // or the energy would become too large a number.
    const int64_t gains = std::min(elapsed / period, most - std::min<int64_t>(before, 0));
    const int64_t energy = before + gains * EnergyConfigMethods::EnergyPerEnergyGain();
    state.lastEnergyGivenTimestamp = now - elapsed % period;
    state.currentEnergy = static_cast<int32_t>(std::min(most, energy));
    if (state.currentEnergy != before) Save();
}

int32_t EnergyMethods::EnergyDrawnForSelection()
{
    int32_t energy = 0;
    for (const std::string& booster : BoosterHelper::GetSelectedHand(BoosterSelectType::Classic))
        if (!booster.empty()) energy += EnergyConfigMethods::GetPowerLevelForBooster(booster);
    return energy;
}

int32_t EnergyMethods::AdditionalEnergyNeededForSelection()
{
    return std::max(0, EnergyDrawnForSelection() - GetOrInitEnergy());
}

void EnergyMethods::TryConsumeEnergyForSelection()
{
    TWUserState& state = UserMethods::PlayerState();
    if (BoosterHelper::GetAmountOfBoostersUserOwns() < CardsUntilEnergyIsUsed || state.HasUserUnlimitedEnergy()) return;
    const int32_t energy = GetOrInitEnergy();
    if (IsEnergyFull())
        state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks(); // energy begins to come back now
    state.currentEnergy = std::max(0, energy - EnergyDrawnForSelection());
    Save();
}

void EnergyMethods::RefillEnergyAmount(int32_t amount, bool withOverShoot)
{
    if (amount < 0) return;
    int32_t& energy = GetOrInitEnergy();
    // Energy that is already beyond the end of the bar isn't lost.
    const int32_t most = withOverShoot && EnergyConfigMethods::CanOvershoot()
                             ? std::numeric_limits<int32_t>::max()
                             : std::max(energy, EnergyConfigMethods::GetMaxEnergy());
    energy = static_cast<int32_t>(std::min<int64_t>(int64_t{energy} + amount, most));
    Save();
}

void EnergyMethods::RefillEnergyToMax()
{
    int32_t& energy = UserMethods::PlayerState().currentEnergy;
    energy = std::max(energy, EnergyConfigMethods::GetMaxEnergy());
    Save();
}

void EnergyMethods::TakeBackEnergy(int32_t amount)
{
    int32_t& energy = UserMethods::PlayerState().currentEnergy;
    energy = std::max(0, energy - amount);
    Save();
}
