#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/estimates/BestGems.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "framework/Condition.h"
#include "inventory/badges/MiniNotificationService.h"
#include "inventory/items/GemInventory.h"

namespace Corvane {

/// The player can raise a hero, weapon or trap.
class ConditionUnitUpgradeAvailable final : public Condition {
    DESCRIBED(ConditionUnitUpgradeAvailable, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<CardService>().CanLevelUpAnyCard();
    }
};

/// The player has a clearly stronger weapon than the one in hand.
class ConditionBetterWeapon final : public Condition {
    DESCRIBED(ConditionBetterWeapon, Condition)
    bool Holds(const IContext& context) const override
    {
        return !context.Service<CardService>().GetBetterWeapon().IsEmpty();
    }
};

/// The player's gear can become better.
class ConditionGearUpgradeAvailable final : public Condition {
    DESCRIBED(ConditionGearUpgradeAvailable, Condition)
    bool Holds(const IContext& context) const override
    {
        const auto& gear = context.Service<CharacterInventoryService>();
        return gear.AnyEquipmentUpgradeAvailable() || !context.Service<BestGems>().Plan().empty();
    }
};

/// The player's gear can become better, and nothing else that he can pay for is worth more.
class ConditionGearHelpsMost final : public Condition {
    DESCRIBED(ConditionGearHelpsMost, Condition)
    bool Holds(const IContext& context) const override
    {
        const auto advice = context.Service<IUpgradeAdvisor>().GetAdvice();
        return advice && advice->Kind == UpgradeKind::Gear && advice->CanPay;
    }
};

/// There is a jewel that the player hasn't looked at, and that the set in use lacks.
class ConditionNewGem final : public Condition {
    DESCRIBED(ConditionNewGem, Condition)
    bool Holds(const IContext& context) const override
    {
        const auto& news = context.Service<MiniNotificationService>();
        return std::ranges::any_of(context.Service<CharacterInventoryService>().GetSpareGems(),
            [&](const GemInventoryItem* gem) { return news.HasNewInventoryItem(gem->ItemUID()); });
    }
};

} // namespace Corvane
