#pragma once

#include "framework/ITimeCondition.h"
#include "settings/SettingObject.h"
#include "shop/deals/DealProduct.h"

namespace Corvane {

/// What follows when the player has bought all that a merchant had brought.
ENUMERATION(BuyAllBehaviour, Wait, // for the rotation's end
    SpawnNew, // others at once
    Cooldown) // others sooner

/// Somebody who comes with a few products, drawn from a deck: all are seen before one returns.
class DealShopSetting final : public SettingObject {
    DESCRIBED(DealShopSetting, SettingObject)
public:
    FIELD(int, m_RollCount) = 3;
    FIELD(BuyAllBehaviour, m_BuyAllBehaviour) = BuyAllBehaviour::Wait;
    FIELD(std::unique_ptr<Condition>, RotationCondition); // its end brings other products
    FIELD(std::unique_ptr<Condition>, CooldownCondition); // the same, once all are bought
    FIELD(std::unique_ptr<Condition>, ActivationCondition); // none: the merchant is always there
    FIELD(std::vector<DealProduct>, Items);

    eng::DateTime GetRotationEnd(eng::DateTime now, const IContext& context) const
    {
        return PeriodOf(RotationCondition.get(), now, context).End;
    }
    eng::DateTime GetEndOfAllBought(eng::DateTime now, const IContext& context) const
    {
        return m_BuyAllBehaviour == BuyAllBehaviour::SpawnNew
            ? now
            : PeriodOf(CooldownCondition.get(), now, context).End;
    }
};

using DealShopSettingId = SettingsID<DealShopSetting>;

} // namespace Corvane
