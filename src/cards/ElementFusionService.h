#pragma once

#include "cards/CardUpgradeSettings.h"
#include "core/Lifecycle.h"

#include <optional>

namespace Corvane {

class IInventoryController;

/// Makes the better grades of upgrade currencies out of the lower ones: dust into shards, shards into orbs.
class ElementFusionService final : public IInitializeWithContext, public IStarteableWithContext {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;

    struct Conversion {
        ItemSettingsID Target;
        ElementFusionRecipe Recipe;
    };
    std::optional<Conversion> GetConversion(const ItemSettingsID& source) const; // none for the best grade
    int GetMaxFuses(const ItemSettingsID& source) const; // as many as can be paid and fit
    ItemList GetPrice(const ItemSettingsID& source, int quantity) const; // none: it can't be had
    bool Fuse(const ItemSettingsID& source, int quantity); // false: nothing has changed

private:
    IContext* m_Context = nullptr;
    IInventoryController* m_Inventory = nullptr;
    const CardUpgradeSettings* m_Currencies = nullptr;
    const ElementFusionSettings* m_Settings = nullptr;
    bool m_IsFusing = false; // whoever hears of it can't fuse again
};

} // namespace Corvane
