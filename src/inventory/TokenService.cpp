#include "cards/ICardService.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/TokenSettings.h"

namespace Corvane {
namespace {

/// Turns every token into what it stands for as soon as the player gets it. None stays.
class TokenService final : public IInitializeWithContext {
public:
    void Initialize(IContext& context) override
    {
        m_InventoryController = context.Services().Require<IInventoryController>();
        m_UnitCardService = context.Services().Require<ICardService>();
        m_InventoryController->RegisterCategoryChange(
            ItemCategory::Token, {this, &TokenService::OnTokenChanged});
    }

private:
    void OnTokenChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff)
    {
        if (status != ItemChangeStatus::IncreasedCount && status != ItemChangeStatus::NewItem)
            return;
        if (!m_InventoryController->Consume(item->ItemUID(), countDiff))
            return;
        if (const auto* unlock = item->GetSettings<UnitCardUnlockTokenSetting>())
            m_UnitCardService->UseUnlockToken(*unlock, countDiff);
    }

    IInventoryController* m_InventoryController = nullptr;
    ICardService* m_UnitCardService = nullptr;
};

const RegisterService<TokenService> Registered;

} // namespace
} // namespace Corvane
