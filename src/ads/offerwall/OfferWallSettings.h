#pragma once

#include "framework/Condition.h"
#include "inventory/IItemSettings.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"
#include "ui/UiIds.h"

namespace Corvane {

/// A way to earn something by doing what others ask for.
class OfferWallActionSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(OfferWallActionSetting, SettingObject)
public:
    FIELD(std::string, PlacementId); // its name at the provider
    FIELD(LocalizedTermId, BuyButtonText); // of the buttons that lead there
};

/// What the provider may know of a player, to pick offers for him.
class OfferWallTagSetting final : public SettingObject {
    DESCRIBED(OfferWallTagSetting, SettingObject)
public:
    FIELD(std::string, Tag);
    FIELD(std::unique_ptr<Corvane::Condition>, Condition); // none: nobody has it
};

class OfferWallTagSettingCollection final : public SettingsCollection<OfferWallTagSetting> {
    DESCRIBED(OfferWallTagSettingCollection, SettingsCollection<OfferWallTagSetting>)
};

/// What the provider's own currency is worth here.
class TapJoyOfferWallSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(TapJoyOfferWallSetting, SettingObject)
public:
    FIELD(ItemSettingsID, TapjoyManagedCurrency); // one for one
    FIELD(ScenerySettingId, RewardScenery);
    FIELD(LocalizedTermId, RewardText); // what it is for
};

} // namespace Corvane
