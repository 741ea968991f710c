/*
 * Describes a currency as a stackable item with a translated description; it can be derived from,
 * as scrolls do.
 */
#pragma once

#include "inventory/ItemSettings.h"

namespace Corvane {

class CurrencySettings : public ItemSettings, public IItemDescription {
    DESCRIBED(CurrencySettings, ItemSettings)
public:
    FIELD(LocalizedTermId, m_Description);

    int Category() const override { return ItemCategory::Currency; }
    bool IsStackable() const override { return true; }
    // Translated at each call, so no text is stored here.
    std::string GetDescription() const override { return m_Description.GetTranslation(); }
};

using CurrencySettingId = SettingsID<CurrencySettings>;

} // namespace Corvane
