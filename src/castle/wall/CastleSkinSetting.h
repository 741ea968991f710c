#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "battle/BattleIds.h"
#include "engine/data/DateTime.h"
#include "events/EventIds.h"
#include "inventory/IItemSettings.h"
#include "inventory/InventoryIds.h"
#include "settings/SettingsCollection.h"
#include "shop/ShopIds.h"
#include "ui/UiIds.h"

namespace Corvane {

struct ShopProductPriceTier;

/// A look of the castle. Who wears it gets its attributes.
class CastleSkinSetting : public SettingObject {
    DESCRIBED(CastleSkinSetting, SettingObject)
public:
    FIELD(bool, m_EnabledWholeYear) = true;
    FIELD(bool, m_EnabledByDate) = false; // each year between these two; their years don't count
    FIELD(eng::DateTime, m_StartDate);
    FIELD(eng::DateTime, m_EndDate);
    FIELD(int, SortOrder) = 0;
    FIELD(eng::AssetAddress, m_Template);
    FIELD(eng::AssetAddress, m_CastleIcon);
    FIELD(ElementSettingId, m_ElementSettingId);
    FIELD(LocalizedTermId, m_CastleName);
    FIELD(LocalizedTermId, m_CastleDescription);
    FIELD(bool, m_EquippedByDefault) = false; // of several the last one
    FIELD(bool, m_PurchasedByDefault) = false;
    FIELD(ShopProductSettingsId, m_SkinShopProduct); // gives the item below
    FIELD(ItemSettingsID, m_UnlockItem); // who has it owns the skin
    FIELD(AttackActionSettingId, m_OnWaveEndHealActionId); // heals the wall as each new wave comes
    FIELD(BasicAttributeProviderSetting, m_AttributeProviderSetting);
    FIELD(BasicAttributeProviderSetting, m_WallAttributeProviderSetting);
    FIELD(NewNotificationSettingID, m_NewNotificationSettingID);

    const ShopProductPriceTier* GetFirstPrice() const; // none: it isn't sold
    std::vector<BasicAttributeProviderSetting> GetBonuses() const
    {
        return {m_AttributeProviderSetting, m_WallAttributeProviderSetting};
    }
    bool HasPower() const // makes somebody stronger
    {
        return !m_AttributeProviderSetting.Attributes.empty()
            || !m_WallAttributeProviderSetting.Attributes.empty();
    }
};

/// A skin of a live event: players win it there, or buy it around that time.
class CastleSkinLiveOpsSetting final : public CastleSkinSetting {
    DESCRIBED(CastleSkinLiveOpsSetting, CastleSkinSetting)
public:
    FIELD(EventeryEventSettingId, m_EventeryEventSettingId);
};

class CastleSkinSettingCollection final : public SettingsCollection<CastleSkinSetting> {
    DESCRIBED(CastleSkinSettingCollection, SettingsCollection<CastleSkinSetting>)
public:
    FIELD(ScenerySettingId, m_DefaultCastleSkinSceneryId); // lists them
};

} // namespace Corvane
