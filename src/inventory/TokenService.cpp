/*
 * Listens to the token category and spends each gain at once, handing unlock tokens to the card
 * service.
 */
#include "cards/ICardService.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/TokenSettings.h"

namespace Corvane {
namespace {

/// Turns every token into what it stands for as soon as the player gets it. None stays.
class TokenService final : public IInitializeWithContext, public UsesContext {
public:
    void Initialize(IContext&) override
    {
        Service<IInventoryController>().RegisterCategoryChange(
            ItemCategory::Token, {this, &TokenService::OnTokenChanged});
    }

private:
    void OnTokenChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff)
    {
        // Losses must not get through: spending a token is itself a change of this category.
        if (status != ItemChangeStatus::IncreasedCount && status != ItemChangeStatus::NewItem)
            return;
        // Spent before it is used, so a token that can't be consumed unlocks nothing.
        if (!Service<IInventoryController>().Consume(item->ItemUID(), countDiff))
            return;
        // Tokens with other settings are consumed without any effect here.
        if (const auto* unlock = item->GetSettings<UnitCardUnlockTokenSetting>())
            Service<ICardService>().UseUnlockToken(*unlock, countDiff);
    }
};

// Constructed at program start, which registers the service without a call from elsewhere.
const RegisterService<TokenService> Registered;

} // namespace
} // namespace Corvane
