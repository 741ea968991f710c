#pragma once

#include "castle/wall/CastleCommonSetting.h"
#include "core/Deadline.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

class IInventoryController;
class ITimeService;
class IVipSystemService;
class RollTableService;
class WallData;

enum class IncomeKind { Coins, Scrolls, Cards };

/// How one store of the income stands.
struct CastleResourceWidgetData {
    eng::AssetAddress Icon;
    int CurrentRate = 0, NextRate = 0; // an hour; what the next level adds
    int Filled = 0, MaxCapacity = 0;
};

/// What the castle makes by itself: hour by hour, also while the game is closed, until its stores are full.
/// Part of the castle skin service.
class CastleIncome {
public:
    CastleIncome(WallData& data, IContext& context);

    /// Adds the hours that have passed. False: nothing has changed.
    bool Tick();
    CastleResourceWidgetData GetResourceData(IncomeKind kind) const;
    float GetTotalRewardProgress() const; // 0 to 1
    bool IsIdleRewardFull() const { return GetTotalRewardProgress() > 0.95f; }
    bool HasNothingToClaim() const;
    eng::DateTime GetNextTime() const; // more comes then, in UTC
    eng::DateTime GetTimeUntilFull() const; // the last store is full then, in UTC

    RewardInfo ClaimResources(); // the hour that has begun is lost
    void FinishIdleReward(); // full at once

private:
    const ICastleGenerationSettings& Rates() const;
    int HourlyAmount(IncomeKind kind, int levelsAhead = 0) const; // with the bonus
    int Capacity(IncomeKind kind) const;
    int& Stored(IncomeKind kind) const;
    Deadline& NextHour(IncomeKind kind) const;
    bool Tick(IncomeKind kind, eng::DateTime now);
    void Roll(const RollTableSettingId& table, int count, ItemList& rewards) const;

    WallData& m_Data;
    const CastleCommonSetting& m_Common;
    IInventoryController& m_Inventory;
    ITimeService& m_TimeService;
    const RollTableService& m_Rolls;
    const IVipSystemService& m_VipSystemService;
};

} // namespace Corvane
