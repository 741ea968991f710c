#pragma once

#include "abilities/AbilityIds.h"
#include "castle/wall/ICastleGenerationSettings.h"
#include "framework/Condition.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"
#include "ui/UiIds.h"

namespace Corvane {

/// One level of the castle: what it costs to reach, and what the castle then makes in an hour.
struct CastleLevelCost {
    DESCRIBED(CastleLevelCost)
    FIELD(ItemList, Cost);
    FIELD(int, m_CoinGenerationAmount) = 11;
    FIELD(int, m_CardGenerationAmount) = 1;
    FIELD(int, m_ScrollGenerationAmount) = 0;
};

/// The castle's levels and its income while the player is away.
class CastleCommonSetting final : public SettingObject,
                                  public ILocatorSettings,
                                  public ICastleGenerationSettings {
    DESCRIBED(CastleCommonSetting, SettingObject)
public:
    FIELD(LocalizedTermId, m_NoUniqueSkillDescription);
    // Each store fills in the time of its rate. Coins are paid as they are, the others are rolled.
    FIELD(ItemSettingsID, m_CoinItem);
    FIELD(eng::AssetAddress, m_CoinIcon);
    FIELD(eng::TimeSpan, m_CoinRegenRate);
    FIELD(RollTableSettingId, m_ScrollRollTable);
    FIELD(eng::AssetAddress, m_ScrollIcon);
    FIELD(eng::TimeSpan, m_ScrollRegenRate);
    FIELD(RollTableSettingId, m_CardRollTable);
    FIELD(eng::AssetAddress, m_CardIcon);
    FIELD(eng::TimeSpan, m_CardRegenRate);
    FIELD(std::vector<CastleLevelCost>, m_CastleLevelData); // the first one is that of level 1, never paid
    FIELD(std::unique_ptr<Condition>, m_SkinUnlockCondition); // for upgrades of the castle too
    FIELD(std::unique_ptr<Condition>, m_SkillUnlockCondition);
    FIELD(NewNotificationSettingID, m_SkinsUnlockedNotificationID);
    FIELD(InventoryItemCreateData, m_PrizeIfOwned); // for who wins a skin that he has already
    // The list of skins shows those of live events only around their time.
    FIELD(int, m_MaxStartingSoonCount) = 1;
    FIELD(int, m_StartingSoonDays) = 30;
    FIELD(int, m_RecentlyEndedDays) = 3;

    int GetMaxLevel() const { return static_cast<int>(m_CastleLevelData.size()); }
    const CastleLevelCost& GetLevel(int level) const; // beyond the last one, the last; throws without any

    eng::TimeSpan GetCoinRegenRate() const override { return m_CoinRegenRate; }
    eng::TimeSpan GetScrollRegenRate() const override { return m_ScrollRegenRate; }
    eng::TimeSpan GetCardRegenRate() const override { return m_CardRegenRate; }
    float GetResourceBonusPercentage() const override { return 0; }
};

} // namespace Corvane
