#pragma once

#include "battle/run/BetweenRuns.h"
#include "inventory/IInventoryController.h"
#include "offers/IVipSystemService.h"
#include "offers/vip/VipInventory.h"

namespace Corvane {

/// Keeps the VIP passes: they begin when they come into the inventory, give something each day, and end or,
/// with their lifetime token, begin anew.
class VipSystemService final : public IVipSystemService, public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    bool IsPassActive(const VipPassSettingId& pass) const { return GetInventoryItem(pass) != nullptr; }
    bool IsPassActiveLifeTime(const VipPassSettingId& pass) const;
    const VipPassPassInventoryItem* GetInventoryItem(const VipPassSettingId& pass) const; // none: not held
    bool HasRewardsReady(const VipPassSettingId& pass) const; // also of one that has ended
    bool HasAnyRewardsReady() const;
    /// What passes bring once a day on top, to be used wherever it counts.
    struct DailyDrops {
        int Left = 0, Count = 0;
        eng::DateTime Next; // local
    };
    DailyDrops GetDailyDrops() const;
    /// Everything that is due. An empty answer: there is nothing.
    RewardInfo ClaimReward(const VipPassSettingId& pass);

    bool HasLifeTime(const Locatable& effect) const override;
    bool IsSilverActive() const override;
    bool IsGoldActive() const override;

private:
    using Pass = std::shared_ptr<VipPassPassInventoryItem>;
    std::vector<Pass> GetHeld() const;
    std::vector<const Locatable*> GetPasses() const override { return m_Effects; }
    void FindEffects();

    void OnPassChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff);
    void Begin(VipPassPassInventoryItem& pass);
    void Revoke(const VipPassSetting& pass);
    void BeginBetweenRuns() override;
    void UpdateBetweenRuns() override;
    bool Update(VipPassPassInventoryItem& pass); // true: something has changed
    void Finish(const VipPassPassInventoryItem& pass);
    void RenewDailyDrops();
    void GiveMissingPasses();
    void GiveMissingExtras();
    void ResetDailyDrops();
    ItemList TakeDue(VipPassPassInventoryItem& pass) const;

    VipSystemData& Saved() const { return UserData<VipSystemData>(); }
    const VipSystemCommonSetting& Common() const { return Settings<VipSystemCommonSetting>(); }
    IInventoryController& Inventory() const { return Service<IInventoryController>(); }

    std::vector<const Locatable*> m_Effects; // of the passes that are held
};

} // namespace Corvane
