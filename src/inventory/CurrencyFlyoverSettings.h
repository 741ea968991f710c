#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/base/Maths.h"
#include "inventory/IItemSettings.h"
#include "inventory/InventoryIds.h"
#include "settings/GuidReference.h"

namespace Corvane {

struct CurrencyPerIcon {
    DESCRIBED(CurrencyPerIcon)
    FIELD(ItemSettingsID, Item);
    FIELD(int, Amount) = 1;
    FIELD(AudioActionSettingsId, ImpactSound); // none: that of all others
};

/// How currencies that were won fly into their counters. Times in real seconds.
class CurrencyFlyoverSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(CurrencyFlyoverSettings, SettingObject)
public:
    FIELD(eng::AssetAddress, m_CanvasAsset); // above all screens. Copied: first its icon, then its light
    FIELD(float, ScatterDistance) = 110; // pixels of a phone 1080 wide
    FIELD(float, SpawnDuration) = 0.5f; // from the first icon to the last
    FIELD(float, ScatterDuration) = 1;
    FIELD(float, FlyoverDuration) = 1;
    FIELD(float, StartScale) = 1.4f; // shrinks to 1
    FIELD(int, m_MaxParticleAmount) = 10;
    FIELD(int, m_DefaultAmountPerParticle) = 15;
    FIELD(std::vector<CurrencyPerIcon>, m_AmountPerParticle);
    FIELD(AudioActionSettingsId, m_ImpactSound);

    int GetParticleAmount(const ItemSettingsID& item, int amount) const
    {
        const CurrencyPerIcon* own = FindOwn(item);
        const int perIcon = std::max(own ? own->Amount : m_DefaultAmountPerParticle, 1);
        return std::clamp(eng::nearestInt(static_cast<double>(amount) / perIcon), 1, m_MaxParticleAmount);
    }
    const AudioActionSettingsId& GetSoundForItem(const ItemSettingsID& item) const
    {
        const CurrencyPerIcon* own = FindOwn(item);
        return own && own->ImpactSound.IsValid() ? own->ImpactSound : m_ImpactSound;
    }

private:
    const CurrencyPerIcon* FindOwn(const ItemSettingsID& item) const
    {
        const auto own = std::ranges::find(m_AmountPerParticle, item, &CurrencyPerIcon::Item);
        return own == m_AmountPerParticle.end() ? nullptr : &*own;
    }
};

} // namespace Corvane
