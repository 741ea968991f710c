#include "abilities/loot/RollTableService.h"
#include "cards/BaseUnitSetting.h"
#include "cards/CardUpgradeService.h"
#include "cards/ICardService.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {
namespace {

/// Keeps cards that the player hasn't unlocked, and dust that no card takes any more, out of the tables that
/// say so. Cards at their highest level come out only where there is hardly anything else.
class BoosterPackPackService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override
    {
        for (const RollTableSettingId& table :
            context.Settings().Require<RollTableSettingCollection>()->GetAllSettingIds())
            if (dynamic_cast<const RollTableRemovesLockedUnits*>(table.GetSettings()))
                Service<RollTableService>().RegisterRollOverride(table,
                    [this](const ItemSettingsID& item, double weight) { return weight * ChanceOf(item); });
    }

private:
    double ChanceOf(const ItemSettingsID& item) const
    {
        constexpr double OfFullyGrown = 0.001; // not 0: a chest of cards is never empty
        const auto* unit = dynamic_cast<const BaseUnitSetting*>(item.GetSettings());
        const UnitInventoryItem* card
            = unit ? Service<ICardService>().GetCard(UnitSettingId(item.GetGuid())) : nullptr;
        if (!card)
            return Service<CardUpgradeService>().IsOfUse(item) ? 1 : 0;
        if (!card->IsAvailable() || !card->IsUnlocked())
            return 0;
        return unit->ReachedMaxLevel(card->GetLevel()) ? OfFullyGrown : 1;
    }
};

const RegisterService<BoosterPackPackService> Registered;

} // namespace
} // namespace Corvane
