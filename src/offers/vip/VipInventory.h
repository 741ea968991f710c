#pragma once

#include "core/Deadline.h"
#include "core/RanAhead.h"
#include "inventory/InventoryBase.h"
#include "offers/vip/VipPassSetting.h"
#include "userdata/KnownRecords.h"

namespace Corvane {

/// A pass that the player holds. Its times are UTC.
class VipPassPassInventoryItem final : public InventoryItem {
    DESCRIBED(VipPassPassInventoryItem, InventoryItem)
    FIELD(eng::DateTime, m_PassEndTime);
    FIELD(Deadline, m_DailyRewardResetTime);
    FIELD(eng::DateTime, m_SetTime); // when its end was; the smallest in older saves

public:
    static constexpr int CategoryNumber = ItemCategory::VipPass;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return false; }

    const VipPassSetting& Pass() const { return *GetSettings<VipPassSetting>(); }
    // The saved numbers behind the unique id.
    bool IsDailyRewardClaimed() const { return ID.y == 1; }
    bool IsInstantRewardClaimed() const { return ID.z == 1; }
    bool IsActivated() const { return ID.w > 0; }
    void SetDailyRewardClaimed(bool claimed) { ID.y = claimed; }
    void SetInstantRewardClaimed(bool claimed) { ID.z = claimed; }
    void Activate(eng::DateTime end, eng::DateTime now)
    {
        ID.w = 1;
        m_PassEndTime = end;
        m_SetTime = now;
    }
    bool MendTimes(eng::DateTime now)
    {
        return TakeBack(m_SetTime, m_PassEndTime, now);
    } // true: they were wrong

    eng::DateTime GetPassEndTime() const { return m_PassEndTime; }
    Deadline GetDailyRewardResetTime() const { return m_DailyRewardResetTime; }
    void SetDailyRewardResetTime(eng::DateTime time)
    {
        m_DailyRewardResetTime = std::min(time, m_PassEndTime);
    }

private:
    void OnCreated(const InventoryItemCreateData&) override { ID.y = 0; } // it is no stack
};

class VipPassInventory final : public InventoryTemplate<VipPassPassInventoryItem> {
    DESCRIBED(VipPassInventory, InventoryTemplate<VipPassPassInventoryItem>)
public:
    SavedSlot Slot() const override { return {"VipPassInv", 1}; }
};

class VipTokenInventoryItem final : public InventoryItem {
    DESCRIBED(VipTokenInventoryItem, InventoryItem)
public:
    static constexpr int CategoryNumber = ItemCategory::VipToken;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return false; }
};

class VipTokenInventory final : public InventoryTemplate<VipTokenInventoryItem> {
    DESCRIBED(VipTokenInventory, InventoryTemplate<VipTokenInventoryItem>)
public:
    SavedSlot Slot() const override { return {"VipTokenInv", 1}; }
};

/// What a pass has left when it ended.
struct VipPassData {
    DESCRIBED(VipPassData)
    FIELD(VipPassSettingId, m_VipPassSettingId);
    FIELD(ItemList, m_SavedRewards); // never empty
};

class VipSystemData final : public DataModule {
    DESCRIBED(VipSystemData, DataModule)
public:
    FIELD(std::vector<VipPassData>, m_VipPassDatas); // one for each pass at most
    FIELD(Deadline, m_DailyDropCurrencyResetTime); // local

    SavedSlot Slot() const override { return {"VipData", 1}; }

    void SaveRewards(const VipPassSettingId& pass, const ItemList& rewards)
    {
        VipPassData& left = ChangeRecordOf(m_VipPassDatas, &VipPassData::m_VipPassSettingId, pass);
        std::ranges::copy(rewards, std::back_inserter(left.m_SavedRewards));
        MarkAsDirty();
    }
    bool HasUnclaimedRewards(const VipPassSettingId& pass) const
    {
        return HasKnownItems(RecordOf(m_VipPassDatas, &VipPassData::m_VipPassSettingId, pass).m_SavedRewards);
    }
    ItemList TakeUnclaimedRewards(const VipPassSettingId& pass)
    {
        const auto found = std::ranges::find(m_VipPassDatas, pass, &VipPassData::m_VipPassSettingId);
        if (found == m_VipPassDatas.end())
            return {};
        ItemList rewards = TakeKnownItems(found->m_SavedRewards);
        if (found->m_SavedRewards.empty())
            m_VipPassDatas.erase(found);
        MarkAsDirty();
        return rewards;
    }
};

} // namespace Corvane
