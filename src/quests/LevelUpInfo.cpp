#include "quests/LevelUpInfo.h"

#include "inventory/items/TokenSettings.h"

namespace Corvane {

ItemList TokensAsCards(ItemList rewards)
{
    for (InventoryItemCreateData& reward : rewards)
        if (const auto* token = eng::as<const UnitCardUnlockTokenSetting>(reward.Sid.GetSettings()))
            reward.Sid = ItemSettingsID(token->m_UnitSettingIdToUnlock.GetGuid());
    return rewards;
}

} // namespace Corvane
