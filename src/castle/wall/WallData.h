#pragma once

#include "castle/CastleIds.h"
#include "core/Deadline.h"
#include "userdata/DataModule.h"
#include "userdata/KnownRecords.h"

namespace Corvane {

// Saved games hold these records as vectors; numbers above 0 are a yes.

struct CastleSkinState {
    DESCRIBED(CastleSkinState)
    FIELD(int, WasOwned, eng::storedAs("x")) = 0; // in saves that didn't leave it to the inventory
    FIELD(int, HasBadge, eng::storedAs("y")) = 1;
};

struct CastleSkillState {
    DESCRIBED(CastleSkillState)
    FIELD(int, Level, eng::storedAs("x")) = 0;
    FIELD(int, IsUnlocked, eng::storedAs("y")) = 0;
};

struct WallSkinState {
    DESCRIBED(WallSkinState)
    FIELD(int, IsOwned, eng::storedAs("x")) = 0;
    FIELD(int, IsUnlocked, eng::storedAs("y")) = 0;
};

struct WallSkillState {
    DESCRIBED(WallSkillState)
    FIELD(int, Level, eng::storedAs("x")) = 1;
};

struct WallLevels {
    DESCRIBED(WallLevels)
    FIELD(int, Wall, eng::storedAs("x")) = 1;
    FIELD(int, Castle, eng::storedAs("y")) = 1;
    FIELD(int, WallBadgeWasGiven, eng::storedAs("z")) = 0; // that of the unlocked skills
    FIELD(int, CastleBadgeWasGiven, eng::storedAs("w")) = 0; // that of the unlocked looks
};

/// What the castle has made by itself.
struct CastleStores {
    DESCRIBED(CastleStores)
    FIELD(int, Coins, eng::storedAs("x")) = 0;
    FIELD(int, Scrolls, eng::storedAs("y")) = 0;
    FIELD(int, Cards, eng::storedAs("z")) = 0;
};

struct CastleSkinData {
    DESCRIBED(CastleSkinData)
    FIELD(CastleSkinSettingsId, Setting, eng::storedAs("CSId"));
    FIELD(CastleSkinState, State, eng::storedAs("D"));
};

struct CastleSkillData {
    DESCRIBED(CastleSkillData)
    FIELD(CastleSkillSettingId, Setting, eng::storedAs("CSId"));
    FIELD(CastleSkillState, State, eng::storedAs("D"));

    int Level() const { return State.Level; }
    bool Unlocked() const { return State.IsUnlocked > 0; }
};

struct WallSkinData {
    DESCRIBED(WallSkinData)
    FIELD(WallSkinSettingsId, Setting, eng::storedAs("WSId"));
    FIELD(WallSkinState, State, eng::storedAs("D"));

    bool Purchased() const { return State.IsOwned > 0; }
    bool Unlocked() const { return State.IsUnlocked > 0; }
};

struct WallSkillData {
    DESCRIBED(WallSkillData)
    FIELD(WallSkillSettingId, Setting, eng::storedAs("WSId"));
    FIELD(WallSkillState, State, eng::storedAs("D"));

    int Level() const { return std::max(State.Level, 1); }
};

/// All that the player owns of the castle and the wall. It decides nothing: CastleSkinService and
/// WallSkinService do, each over its own half.
class WallData final : public DataModule {
    DESCRIBED(WallData, DataModule)
public:
    FIELD(WallLevels, m_Levels, eng::storedAs("m_Data"));
    FIELD(CastleSkinSettingsId, m_EquippedCastleSkinID);
    FIELD(std::vector<CastleSkinData>, m_CastleSkinData);
    FIELD(std::vector<CastleSkillData>, m_CastleSkillData);
    // The next hour of income is full at these times, in UTC. The smallest time: nothing is made.
    FIELD(Deadline, m_NextCoinTime);
    FIELD(Deadline, m_NextScrollTime);
    FIELD(Deadline, m_NextCardTime);
    FIELD(CastleStores, m_Stores, eng::storedAs("m_GeneratedResourcesData"));
    FIELD(WallSkinSettingsId, m_EquippedSkinID);
    FIELD(std::vector<WallSkinData>, m_SkinData);
    FIELD(std::vector<WallSkillData>, m_WallSkillData);

    SavedSlot Slot() const override { return {"WallData", 1}; }
};

/// Keeps the last of several records of one thing.
template <class Record> void DropDoubles(std::vector<Record>& records)
{
    for (size_t i = records.size(); i-- > 0;) {
        const auto later = records.begin() + static_cast<ptrdiff_t>(i) + 1;
        if (std::ranges::find(later, records.end(), records[i].Setting, &Record::Setting) != records.end())
            records.erase(later - 1);
    }
}

} // namespace Corvane
