#pragma once

#include "castle/CastleIds.h"
#include "engine/data/DateTime.h"
#include "userdata/DataModule.h"

namespace Corvane {

struct CastleSkinData {
    DESCRIBED(CastleSkinData)
    FIELD(CastleSkinSettingsId, CSId);
    FIELD(eng::Int2, D) { 0, 1 }; // owned, has a badge

    const CastleSkinSettingsId& Id() const { return CSId; }
    bool Purchased() const { return D.x > 0; }
    bool HasNotification() const { return D.y > 0; }
};

struct CastleSkillData {
    DESCRIBED(CastleSkillData)
    FIELD(CastleSkillSettingId, CSId);
    FIELD(eng::Int4, D) { 0 }; // level, unlocked; the others are unused

    const CastleSkillSettingId& Id() const { return CSId; }
    int Level() const { return D.x; }
    bool Unlocked() const { return D.y > 0; }
};

struct WallSkinData {
    DESCRIBED(WallSkinData)
    FIELD(WallSkinSettingsId, WSId);
    FIELD(eng::Int4, D) { 0 }; // owned, unlocked; the others are unused

    const WallSkinSettingsId& Id() const { return WSId; }
    bool Purchased() const { return D.x > 0; }
    bool Unlocked() const { return D.y > 0; }
};

struct WallSkillData {
    DESCRIBED(WallSkillData)
    FIELD(WallSkillSettingId, WSId);
    FIELD(eng::Int4, D) { 1, 0, 0, 0 }; // level; the others are unused

    const WallSkillSettingId& Id() const { return WSId; }
    int Level() const { return std::max(D.x, 1); }
};

/// All that the player owns of the castle and the wall. It decides nothing: CastleSkinService and
/// WallSkinService do, each over its own half.
class WallData final : public DataModule {
    DESCRIBED(WallData, DataModule)
public:
    FIELD(eng::Int4, m_Data) {
        1,
        1,
        0,
        0
    }; // levels of wall and castle; 1: the badge of its unlocking was given
    FIELD(CastleSkinSettingsId, m_EquippedCastleSkinID);
    FIELD(std::vector<CastleSkinData>, m_CastleSkinData);
    FIELD(std::vector<CastleSkillData>, m_CastleSkillData);
    // The next hour of income is full at these times, in UTC. The smallest time: nothing is made.
    FIELD(eng::DateTime, m_NextCoinTime);
    FIELD(eng::DateTime, m_NextScrollTime);
    FIELD(eng::DateTime, m_NextCardTime);
    FIELD(eng::Int4, m_GeneratedResourcesData) { 0 }; // coins, scrolls, cards
    FIELD(WallSkinSettingsId, m_EquippedSkinID);
    FIELD(std::vector<WallSkinData>, m_SkinData);
    FIELD(std::vector<WallSkillData>, m_WallSkillData);

    SavedSlot Slot() const override { return {"WallData", 1}; }
};

/// The record of an id, or none.
template <class Records, class Id> auto* FindRecord(Records& records, const Id& id)
{
    const auto found
        = std::find_if(records.begin(), records.end(), [&](const auto& record) { return record.Id() == id; });
    return found == records.end() ? nullptr : &*found;
}

/// The same for those that always exist: throws.
template <class Records, class Id> auto& GetRecord(Records& records, const Id& id)
{
    if (auto* record = FindRecord(records, id))
        return *record;
    throw eng::Error(eng::ErrorKind::Argument, id.ToString() + " isn't among what the castle saves");
}

/// Drops what no settings know any more, and of several records of one id all but the last.
template <class Record> void DropStrangers(std::vector<Record>& records)
{
    for (size_t i = records.size(); i-- > 0;) {
        const auto later = records.begin() + static_cast<ptrdiff_t>(i) + 1;
        const auto isSame = [&](const Record& other) { return other.Id() == records[i].Id(); };
        if (!records[i].Id().IsValid(Report::Silent) || std::any_of(later, records.end(), isSame))
            records.erase(later - 1);
    }
}

} // namespace Corvane
