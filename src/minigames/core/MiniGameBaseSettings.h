#pragma once

#include "events/eventery/EventeryEventSetting.h"
#include "inventory/RewardLadder.h"
#include "minigames/core/MiniGameRewards.h"
#include "quests/system/QuestIds.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// A minigame that runs as an event for some days: what it costs, and what its wins earn in the long run.
class MiniGameBaseSettings : public EventeryEventSetting {
    DESCRIBED(MiniGameBaseSettings, EventeryEventSetting)
public:
    FIELD(bool, m_HolidayEvent) = false; // runs beside the usual one
    FIELD(LocalizedTermId, m_DescriptionTermId); // the rules
    FIELD(eng::AssetAddress, m_HubGuest); // a model that stands before the castle while it runs
    FIELD(ItemSettingsID, m_CurrencySettingId); // the tickets
    FIELD(
        InventoryItemCreateData, m_TicketReplacement); // what becomes of each ticket that is left at the end
    FIELD(RewardSteps, m_WinCountRewards); // for wins in all; at most 32
    FIELD(std::vector<int>, m_VipRewards); // places of those that only players with gold VIP can take
    FIELD(QuestSystemVendorSettingId, m_QuestSystemVendorSettingId);
    FIELD(
        std::vector<ShopProductSettingsId>, m_MarketProducts); // tickets; the first is free from time to time
    FIELD(std::vector<ShopProductSettingsId>, m_ShopProducts); // packs with more than tickets

    ItemList GetTopRewards() const override
    {
        ItemList rewards;
        for (const RewardStep& step : m_WinCountRewards)
            rewards.insert(rewards.end(), step.Rewards.begin(), step.Rewards.end());
        return rewards;
    }
    RewardLadder Chests() const { return {m_WinCountRewards, RewardLadder::Goals::InAll}; }

    /// What the game leaves in the inventory, and what each piece of it turns into; perhaps nothing.
    struct Leftover {
        ItemSettingsID Item;
        InventoryItemCreateData Replacement;
    };
    virtual std::vector<Leftover> GetLeftovers() const
    {
        return {{m_CurrencySettingId, m_TicketReplacement}};
    }

protected:
    const MiniGameRewards& FindRewards(
        const std::vector<MiniGameRewards>& rewards, const RaritySettingId& rarity) const
    {
        const auto found = std::ranges::find(rewards, rarity, &MiniGameRewards::Rarity);
        if (found == rewards.end())
            throw eng::Error(
                eng::ErrorKind::InvalidState, ToString() + " has no rewards for " + rarity.ToString());
        return *found;
    }
};

} // namespace Corvane
