/*
 * Pretends to download packs by letting byte counts grow with real time. Fetch starts Deliver,
 * which calls Advance once per step for one pack after another, and all progress and failures go
 * out through News. A finished pack is marked in the preferences, which MissingPacks reads, while
 * the bytes of a half one live only in memory. Fault is read at each step, so a change reaches a
 * running delivery.
 */
#include "desktop/SimulatedPackStore.h"

#include "engine/data/Preferences.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

const RegisterService<SimulatedPackStore> Registered("PackStore");

constexpr double Step = 0.1; // real seconds between two news

std::string KeyOf(const std::string& pack)
{
    return "SimulatedPacks." + pack;
}

uint64_t BytesOf(double megabytes)
{
    return static_cast<uint64_t>(megabytes * 1e6);
}

PackError ErrorOf(PackFault fault)
{
    switch (fault) {
    case PackFault::NoNetwork:
        return PackError::NoNetwork;
    case PackFault::DiskIsFull:
        return PackError::NoRoom;
    case PackFault::Denies:
        return PackError::AccessDenied;
    case PackFault::HasNoSuchPack:
        return PackError::Unavailable;
    default:
        return PackError::None;
    }
}

} // namespace

std::vector<std::string> SimulatedPackStore::MissingPacks() const
{
    std::vector<std::string> missing;
    for (const SimulatedPack& pack : Settings<SimulatedPacksSetting>().Packs)
        if (!eng::Preferences::current().has(KeyOf(pack.Name)))
            missing.push_back(pack.Name);
    return missing;
}

void SimulatedPackStore::Fetch(const std::vector<std::string>& packs)
{
    // A cancelled source would end the new delivery at its first wait, so each fetch gets its own.
    m_End = {};
    eng::detach(Deliver(packs, m_End.token()));
}

eng::Task<> SimulatedPackStore::AskForMobileData()
{
    // Counted before the fault is looked at: a question that fails counts as well.
    ++Questions;
    if (Fault == PackFault::CantAsk)
        throw eng::Error(eng::ErrorKind::InvalidState, "the simulated store has no window");
    return eng::finished();
}

eng::Task<> SimulatedPackStore::Deliver(std::vector<std::string> packs, eng::CancelToken end)
{
    const auto& all = Settings<SimulatedPacksSetting>().Packs;
    for (const SimulatedPack& pack : all)
        if (std::ranges::find(packs, pack.Name) != packs.end())
            News.tell({pack.Name, PackStatus::Downloading, PackError::None, BytesOf(pack.Megabytes),
                m_Bytes[pack.Name]});
    // Packs arrive in the order of the settings, not of the request, and one that fails ends the
    // delivery for those after it.
    for (const SimulatedPack& pack : all)
        while (std::ranges::find(packs, pack.Name) != packs.end()
            && !eng::Preferences::current().has(KeyOf(pack.Name))) {
            co_await eng::delay(Step, eng::Clock::Real, end);
            if (!Advance(pack))
                co_return;
        }
}

bool SimulatedPackStore::Advance(const SimulatedPack& pack)
{
    const auto& settings = Settings<SimulatedPacksSetting>();
    if (const PackError error = ErrorOf(Fault); error != PackError::None) {
        News.tell({pack.Name, PackStatus::Failed, error});
        return false;
    }
    // The loop goes on without news, and the pack moves again once the fault is lifted.
    if (Fault == PackFault::FallsSilent)
        return true;
    if (settings.IsMobile && Questions < 2) {
        News.tell({pack.Name, PackStatus::WaitsForWifi});
        return true;
    }
    const uint64_t size = BytesOf(pack.Megabytes);
    uint64_t& there = m_Bytes[pack.Name];
    if (Fault != PackFault::Stands)
        there = std::min(size, there + BytesOf(settings.MegabytesPerSecond * Step));
    const bool isDone = there == size;
    if (isDone) {
        eng::Preferences::current().set(KeyOf(pack.Name), 1);
        eng::Preferences::current().save();
    }
    News.tell({pack.Name, isDone ? PackStatus::Done : PackStatus::Downloading, PackError::None, size, there});
    return true;
}

} // namespace Corvane
