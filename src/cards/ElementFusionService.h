#pragma once

#include "cards/CardUpgradeSettings.h"
#include "framework/UsesContext.h"

#include <optional>

namespace Corvane {

/// Makes the better grades of upgrade currencies out of the lower ones: dust into shards, shards into orbs.
class ElementFusionService final : public UsesContext {
public:
    struct Conversion {
        ItemSettingsID Target;
        ElementFusionRecipe Recipe;
    };
    std::optional<Conversion> GetConversion(const ItemSettingsID& source) const; // none for the best grade
    int GetMaxFuses(const ItemSettingsID& source) const; // as many as can be paid and fit
    ItemList GetPrice(const ItemSettingsID& source, int quantity) const; // none: it can't be had
    bool Fuse(const ItemSettingsID& source, int quantity); // false: nothing has changed

private:
    bool m_IsFusing = false; // whoever hears of it can't fuse again
};

} // namespace Corvane
