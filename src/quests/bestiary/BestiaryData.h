#pragma once

#include "battle/BattleIds.h"
#include "inventory/RewardLadder.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// What is still wanted of the bestiary as the first versions of the game saved it.
class BestiaryData final : public DataModule {
    DESCRIBED(BestiaryData, DataModule)
public:
    FIELD(bool, m_Opened) = false;

    SavedSlot Slot() const override { return {"Bestiary", 1}; }
};

/// Kills of one kind, and their rewards.
struct BestiaryEnemyData : LadderProgress {
    DESCRIBED(BestiaryEnemyData, LadderProgress)
    FIELD(EnemySettingId, Enemy, eng::storedAs("E"));
};

struct BestiaryVisits {
    DESCRIBED(BestiaryVisits)
    FIELD(int, WasOpened, eng::storedAs("x")) = 0; // its screen, ever
};

/// How many enemies of each kind the player has defeated.
class BestiaryDataV2 final : public MigratingDataModule<BestiaryData> {
    DESCRIBED(BestiaryDataV2, MigratingDataModule<BestiaryData>)
    // In the order in which they were first defeated.
    FIELD(std::vector<BestiaryEnemyData>, m_Enemies, eng::storedAs("BED"));
    FIELD(BestiaryVisits, m_Visits, eng::storedAs("D")); // a vector in saved games

public:
    SavedSlot Slot() const override { return {"Bestiary", 2}; }

    const std::vector<BestiaryEnemyData>& GetEnemies() const { return m_Enemies; }
    /// None for one that was never defeated.
    BestiaryEnemyData* Find(const EnemySettingId& enemy)
    {
        const auto found = std::ranges::find(m_Enemies, enemy, &BestiaryEnemyData::Enemy);
        return found == m_Enemies.end() ? nullptr : &*found;
    }
    BestiaryEnemyData& Add(const EnemySettingId& enemy)
    {
        m_Enemies.emplace_back().Enemy = enemy;
        return m_Enemies.back();
    }

    bool WasOpened() const { return m_Visits.WasOpened != 0; }
    void SetOpened()
    {
        constexpr int Opened = 666;
        if (std::exchange(m_Visits.WasOpened, Opened) != Opened)
            MarkAsDirty();
    }

private:
    /// By design everybody starts anew: old saves counted no kills.
    void Migrate(BestiaryData& oldData) override
    {
        if (oldData.m_Opened)
            SetOpened();
    }
};

} // namespace Corvane
