#pragma once

#include "cards/CardIds.h"
#include "engine/data/Clock.h"
#include "engine/data/DateTime.h"
#include "engine/render/Palette.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/ItemSettings.h"
#include "quests/system/QuestIds.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// Groups what profiles can wear: for the texts beside it, and for how often simulated opponents wear it.
class AvatarTypeSettings final : public SettingObject {
    DESCRIBED(AvatarTypeSettings, SettingObject)
public:
    FIELD(LocalizedTermId, Name);
    FIELD(eng::Colour, NameColor); // of the names of all that it holds
    FIELD(int, m_Priority) = 0;
    FIELD(float, m_SelectionProbability) = 0;
};

class AvatarTypesCollection final : public SettingsCollection<AvatarTypeSettings> {
    DESCRIBED(AvatarTypesCollection, SettingsCollection<AvatarTypeSettings>)
};

/// Something that a profile can wear.
class AvatarItemSettings : public ItemSettings, public IItemDescription {
    DESCRIBED(AvatarItemSettings, ItemSettings)
public:
    FIELD(LocalizedTermId, m_Description);
    FIELD(LocalizedTermId, m_ObtainHint);
    FIELD(SettingsID<AvatarTypeSettings>, m_GroupType);
    FIELD(bool, m_IsEnabled) = true;
    FIELD(std::optional<eng::DateTime>, m_EnabledSince); // UTC; then `m_IsEnabled` doesn't count
    FIELD(eng::DateTime, m_DateAdded); // UTC; who has played before that hears of it
    FIELD(bool, m_IsBuyable) = false; // for its price
    FIELD(InventoryItemCreateData, m_Price);
    FIELD(ShopProductSettingsId, m_ShopProduct); // otherwise sells it, perhaps with more; may be none
    FIELD(std::vector<SpecialOfferSettingID>, m_SpecialOffers); // that sell it while they run
    FIELD(QuestNavigationSettingId, m_Way); // to where it can be earned; may be none
    FIELD(bool, IsAvailable) = false; // simulated opponents may wear it

    bool IsStackable() const override { return true; }
    std::string GetDescription() const override { return m_Description.GetTranslation(); }

    bool IsCurrentlyEnabled() const // by the device's clock
    {
        return m_EnabledSince ? eng::now() >= *m_EnabledSince : m_IsEnabled;
    }
};

class PlayerIconSetting final : public AvatarItemSettings {
    DESCRIBED(PlayerIconSetting, AvatarItemSettings)
public:
    FIELD(CharacterSettingId, m_CharacterSettingId); // whose owner gets it; may be none

    int Category() const override { return ItemCategory::PlayerIcon; }
};

class AvatarFrameSetting final : public AvatarItemSettings {
    DESCRIBED(AvatarFrameSetting, AvatarItemSettings)
public:
    int Category() const override { return ItemCategory::AvatarFrame; }
};

class NameFrameSetting final : public AvatarItemSettings {
    DESCRIBED(NameFrameSetting, AvatarItemSettings)
public:
    FIELD(eng::Hue, m_Hue) = "night"; // of the ribbon

    int Category() const override { return ItemCategory::NameFrame; }
};

class NameTextColorSetting final : public AvatarItemSettings {
    DESCRIBED(NameTextColorSetting, AvatarItemSettings)
public:
    FIELD(eng::Colour, m_Color);

    int Category() const override { return ItemCategory::NameTextColor; }
};

template <class T> class AvatarItemCollection : public SettingsCollection<T> {
    DESCRIBED_TEMPLATE(AvatarItemCollection, SettingsCollection<T>)
public:
    FIELD(SettingsID<T>, Default); // that a new profile wears
    FIELD(float, DefaultSelectionProbability) = 0; // how often simulated opponents wear it

    std::vector<SettingsID<T>> GetEnabledSettingIds() const
    {
        std::vector<SettingsID<T>> ids = this->GetAllSettingIds();
        std::erase_if(ids, [](const SettingsID<T>& id) { return !id->IsCurrentlyEnabled(); });
        return ids;
    }
};

class PlayerIconSettingCollection final : public AvatarItemCollection<PlayerIconSetting> {
    DESCRIBED(PlayerIconSettingCollection, AvatarItemCollection<PlayerIconSetting>)
};
class AvatarFrameSettingCollection final : public AvatarItemCollection<AvatarFrameSetting> {
    DESCRIBED(AvatarFrameSettingCollection, AvatarItemCollection<AvatarFrameSetting>)
};
class NameFrameSettingCollection final : public AvatarItemCollection<NameFrameSetting> {
    DESCRIBED(NameFrameSettingCollection, AvatarItemCollection<NameFrameSetting>)
};
class NameTextColorSettingCollection final : public AvatarItemCollection<NameTextColorSetting> {
    DESCRIBED(NameTextColorSettingCollection, AvatarItemCollection<NameTextColorSetting>)
};

} // namespace Corvane
