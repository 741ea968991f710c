#pragma once

#include "engine/data/DateTime.h"
#include "framework/Condition.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

struct GemRefineCost {
    DESCRIBED(GemRefineCost)
    FIELD(RaritySettingId, Rarity);
    FIELD(InventoryItemCreateData, Cost);
};

/// What the jeweller does for players, and what he takes.
class JewelerSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(JewelerSetting, SettingObject)
public:
    FIELD(std::unique_ptr<Condition>, m_JewelerUnlockCondition); // none: he is there from the start
    FIELD(RaritySettingId, RarityImposible); // gems of it are never melted down
    FIELD(std::vector<GemRefineCost>, RefineCosts); // gems of other rarities can't be refined

    FIELD(InventoryItemCreateData, m_JewelerReward); // his crystal, every so often
    FIELD(eng::TimeSpan, m_CrystalRechargeTime) { eng::TimeSpan::TicksPerDay };
    FIELD(InventoryItemCreateData, m_FinishNowPrice); // for each hour that is left
    FIELD(int, m_FinishNowCharges)
        = 3; // how often players may pay for it, until TimeCondition's time is over
    FIELD(std::unique_ptr<Condition>, TimeCondition); // a span of time; none: each day, by UTC
};

} // namespace Corvane
