#include "abilities/loot/RollTableService.h"
#include "cards/ICardService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {
namespace {

/// Keeps cards that the player hasn't unlocked out of the tables that say so.
class BoosterPackPackService final : public IInitializeWithContext, public IStarteableWithContext {
public:
    void Initialize(IContext& context) override
    {
        m_RollTableService = context.Services().Require<RollTableService>();
        m_CardService = context.Services().Require<ICardService>();
    }

    void OnStart(IContext& context) override
    {
        for (const RollTableSettingId& table :
            context.Settings().Require<RollTableSettingCollection>()->GetAllSettingIds())
            if (dynamic_cast<const RollTableRemovesLockedUnits*>(table.GetSettings()))
                m_RollTableService->RegisterRollOverride(
                    table, [this](const ItemSettingsID& item, double weight) {
                        return IsLocked(item) ? 0 : weight;
                    });
    }

private:
    bool IsLocked(const ItemSettingsID& item) const
    {
        if (item->Category() != ItemCategory::Unit)
            return false;
        const UnitInventoryItem* card = m_CardService->GetCard(UnitSettingId(item.GetGuid()));
        return card && !(card->IsAvailable() && card->IsUnlocked());
    }

    RollTableService* m_RollTableService = nullptr;
    const ICardService* m_CardService = nullptr;
};

const RegisterService<BoosterPackPackService> Registered;

} // namespace
} // namespace Corvane
