#pragma once

#include "device/content/IPackStore.h"
#include "engine/tasks/Cancel.h"
#include "framework/UsesContext.h"
#include "settings/SettingObject.h"

#include <map>

namespace Corvane {

struct SimulatedPack {
    DESCRIBED(SimulatedPack)
    FIELD(std::string, Name);
    FIELD(int, Megabytes) = 10;
};

/// What the simulated store has. Nothing: the game is whole as it comes.
class SimulatedPacksSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(SimulatedPacksSetting, SettingObject)
public:
    FIELD(std::vector<SimulatedPack>, Packs);
    FIELD(float, MegabytesPerSecond) = 5;
    FIELD(bool, IsMobile) = false; // the device has no Wi-Fi
};

/// What can go wrong with real ones, from now on.
ENUMERATION(PackFault, None, NoNetwork, FallsSilent, Stands, DiskIsFull, Denies, HasNoSuchPack, CantAsk)

/// Stands in for the store of a phone: packs without content, which take their time. Nobody answers its
/// question about mobile data; whoever lets it ask again means yes.
class SimulatedPackStore final : public IPackStore, public UsesContext {
public:
    std::vector<std::string> MissingPacks() const override;
    void Fetch(const std::vector<std::string>& packs) override;
    void StopFetching() override { m_End.cancel(); }
    eng::Task<> AskForMobileData() override;
    bool HasNetwork() const override { return Fault != PackFault::NoNetwork; }
    std::optional<uint64_t> FreeBytes() const override { return Room; }

    PackFault Fault = PackFault::None;
    uint64_t Room = uint64_t(1) << 40; // bytes
    int Questions = 0;

private:
    eng::Task<> Deliver(std::vector<std::string> packs, eng::CancelToken end);
    bool Advance(const SimulatedPack& pack); // false: the store has given up

    eng::CancelSource m_End;
    std::map<std::string, uint64_t> m_Bytes; // that are there
};

} // namespace Corvane
