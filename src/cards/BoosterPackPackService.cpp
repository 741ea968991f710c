#include "abilities/loot/RollTableService.h"
#include "cards/ICardService.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {
namespace {

/// Keeps cards that the player hasn't unlocked out of the tables that say so.
class BoosterPackPackService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override
    {
        for (const RollTableSettingId& table :
            context.Settings().Require<RollTableSettingCollection>()->GetAllSettingIds())
            if (dynamic_cast<const RollTableRemovesLockedUnits*>(table.GetSettings()))
                Service<RollTableService>().RegisterRollOverride(
                    table, [this](const ItemSettingsID& item, double weight) {
                        return IsLocked(item) ? 0 : weight;
                    });
    }

private:
    bool IsLocked(const ItemSettingsID& item) const
    {
        if (item->Category() != ItemCategory::Unit)
            return false;
        const UnitInventoryItem* card = Service<ICardService>().GetCard(UnitSettingId(item.GetGuid()));
        return card && !(card->IsAvailable() && card->IsUnlocked());
    }
};

const RegisterService<BoosterPackPackService> Registered;

} // namespace
} // namespace Corvane
