#include "castle/buildings/ResourceSystemUserData.h"

namespace Corvane {

namespace {

constexpr eng::DateTime Never = eng::DateTime::max();

} // namespace

int ResourceVendorData::CountFinished() const
{
    return static_cast<int>(std::ranges::count_if(m_Resources, &ResourceData::IsFinished));
}

const ResourceData* ResourceVendorData::InProgress() const
{
    return m_Resources.empty() || m_Resources.back().IsFinished() ? nullptr : &m_Resources.back();
}

float ResourceVendorData::GetPieceProgress(eng::DateTime now) const
{
    const ResourceData* next = InProgress();
    const double whole = Level().GenerationDuration.totalSeconds();
    if (!next || whole <= 0)
        return next ? 1 : 0;
    return static_cast<float>(std::clamp(1 - (next->m_TimeLeft - now).totalSeconds() / whole, 0., 1.));
}

eng::DateTime ResourceVendorData::GetTimeUntilFull() const
{
    const ResourceData* next = InProgress();
    if (!next)
        return eng::DateTime::min();
    const int others = Level().StorageCapacity - CountFinished() - 1;
    return next->m_TimeLeft + eng::TimeSpan(others * Level().GenerationDuration.ticks());
}

// --- time

void ResourceVendorData::AddFinished(eng::DateTime now)
{
    const ResourcesSettingId& kind = m_VendorId->m_GeneratedResource;
    const auto behindFinished = std::ranges::find_if_not(m_Resources, &ResourceData::IsFinished);
    m_Resources.insert(behindFinished,
        {.m_SettingsId = kind,
            .m_Status = ResourceStatus::Active,
            .m_TimeLeft = kind->m_DoesSpoil ? now + kind->m_DeleteTime : Never});
}

void ResourceVendorData::Open(eng::DateTime now)
{
    m_State = ResourceVendorState::Active;
    for (int i = 0; i < std::min(m_VendorId->m_StartingCount, Level().StorageCapacity); ++i)
        AddFinished(now);
}

bool ResourceVendorData::MendTimes(eng::DateTime now)
{
    bool changed = false;
    if (m_State == ResourceVendorState::Building)
        changed |= m_TimeLeft.Limit(now + m_VendorId->m_BuildingTime);
    if (m_UpgradeInProgress
        && m_VendorLevel < m_VendorId->GetMaxLevel()) // else another version knows how long
        changed |= m_TimeLeft.Limit(now + Level().UpgradeDuration);
    if (InProgress())
        changed |= m_Resources.back().m_TimeLeft.Limit(now + Level().GenerationDuration);
    return changed;
}

std::vector<ResourceData>::iterator ResourceVendorData::FindSpoiled(eng::DateTime now)
{
    const auto spoilsAt = [](const ResourceData& piece) -> eng::DateTime {
        return piece.IsFinished() ? piece.m_TimeLeft : Never;
    };
    const auto first = std::ranges::min_element(m_Resources, {}, spoilsAt);
    return first != m_Resources.end() && spoilsAt(*first) <= now ? first : m_Resources.end();
}

bool ResourceVendorData::Advance(eng::DateTime now)
{
    bool changed = false;
    for (auto spoiled = FindSpoiled(now); spoiled != m_Resources.end(); spoiled = FindSpoiled(now)) {
        const eng::DateTime when = spoiled->m_TimeLeft;
        m_Resources.erase(spoiled);
        Produce(when, now); // there was room from then on
        changed = true;
    }
    if (m_UpgradeInProgress && m_TimeLeft <= now) {
        Produce(m_TimeLeft, now); // as fast as it was until then
        CompleteUpgrade(m_TimeLeft, now);
        changed = true;
    }
    return Produce(now, now) || changed;
}

/// Finishes what was done until then, as far as there is room, and begins the next piece. Pieces that were
/// finished while nobody looked spoil from now on, so that players don't come back to an empty store.
bool ResourceVendorData::Produce(eng::DateTime until, eng::DateTime now)
{
    bool changed = false;
    eng::DateTime begin = until;
    while (true) {
        if (const ResourceData* next = InProgress()) {
            if (next->m_TimeLeft > until)
                return changed;
            begin = next->m_TimeLeft;
            m_Resources.pop_back();
            AddFinished(now);
            changed = true;
        }
        if (CountFinished() >= Level().StorageCapacity)
            return changed;
        m_Resources.push_back({.m_SettingsId = m_VendorId->m_GeneratedResource,
            .m_TimeLeft = begin + Level().GenerationDuration});
        changed = true;
    }
}

void ResourceVendorData::CompleteUpgrade(eng::DateTime when, eng::DateTime now)
{
    const eng::TimeSpan before = Level().GenerationDuration;
    m_UpgradeInProgress = false;
    ++m_VendorLevel;
    if (InProgress())
        m_Resources.back().m_TimeLeft
            = std::max(m_Resources.back().m_TimeLeft + (Level().GenerationDuration - before), when);
    if (Level().Reward && CountFinished() < Level().StorageCapacity)
        AddFinished(now);
    Produce(when, now); // a store that was full has room again since then
}

// --- the player

void ResourceVendorData::FinishNext()
{
    if (InProgress())
        m_Resources.pop_back();
    m_Resources.push_back({m_VendorId->m_GeneratedResource, ResourceStatus::Active, Never});
}

int ResourceVendorData::TakeFinished()
{
    return static_cast<int>(
        std::erase_if(m_Resources, [](const ResourceData& piece) { return piece.IsFinished(); }));
}

bool ResourceVendorData::TakeFinished(size_t index)
{
    if (index >= m_Resources.size() || !m_Resources[index].IsFinished())
        return false;
    m_Resources.erase(m_Resources.begin() + static_cast<ptrdiff_t>(index));
    return true;
}

// --- old saves

void ResourceSystemUserData::Migrate(OldResourceSystemUserData& old)
{
    m_Vendors.clear();
    for (const OldResourceVendorData& from : old.m_Vendors) {
        ResourceVendorData& to = m_Vendors.emplace_back();
        to.m_VendorId = from.m_VendorId;
        to.m_State = from.m_State;
        to.m_VendorLevel = from.m_VendorLevel;
        to.m_UpgradeInProgress = from.m_UpgradeInProgress;
        to.m_TimeLeft = from.m_TimeLeft;
        const auto* settings
            = from.m_VendorId.IsValid(Report::Silent) ? from.m_VendorId.GetSettings() : nullptr;
        if (!settings)
            continue;
        for (int i = 0; i < std::clamp(from.m_Ready, 0, to.Level().StorageCapacity); ++i)
            to.m_Resources.push_back({settings->m_GeneratedResource, ResourceStatus::Active, Never});
        if (from.m_NextTime != eng::DateTime::min() && to.CountFinished() < to.Level().StorageCapacity)
            to.m_Resources.push_back(
                {.m_SettingsId = settings->m_GeneratedResource, .m_TimeLeft = from.m_NextTime});
    }
}

} // namespace Corvane
