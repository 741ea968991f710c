#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "engine/assets/AssetRef.h"
#include "engine/render/Palette.h"
#include "events/RepeatingPeriod.h"
#include "events/eventery/EventeryEventSetting.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// What the temple gives to the player's side, as long as it lasts.
class BlessingSetting : public SettingObject {
    DESCRIBED(BlessingSetting, SettingObject)
public:
    FIELD(LocalizedTermId, BlessingName);
    FIELD(LocalizedTermId, BlessingDescription); // what gets stronger: "Wall health"
    FIELD(eng::AssetAddress, BlessingIcon);
    FIELD(BasicAttributeProviderSetting, m_AttributeProviderSetting);
    FIELD(LocalizedTermId, m_OverrideDescription); // its power, from those of all attributes; none: the first

    std::string GetPower() const; // "+15%"
};

/// One that holds for a whole period, for everybody.
class WeeklyBlessing final : public BlessingSetting {
    DESCRIBED(WeeklyBlessing, BlessingSetting)
public:
    FIELD(eng::AssetAddress, TempleVisual); // the figure that stands in the temple
};

/// One that the player pays for.
class DailyBlessing final : public BlessingSetting {
    DESCRIBED(DailyBlessing, BlessingSetting)
public:
    FIELD(eng::TimeSpan, Duration) = eng::TimeSpan::ofHours(8);
    FIELD(eng::Hue, Hue) = "sky"; // of its card
};

using WeeklyBlessingId = SettingsID<WeeklyBlessing>;
using DailyBlessingId = SettingsID<DailyBlessing>;

/// What the temple offers on one of its altars, by weekday.
struct BlessingTier {
    DESCRIBED(BlessingTier)
    FIELD(std::vector<DailyBlessingId>, m_Blessings); // the first one on Fridays; fewer than seven repeat
};

/// All altars in one period. The player may pay to see those of the next one.
struct DailyBlessingRotation {
    DESCRIBED(DailyBlessingRotation)
    FIELD(std::vector<BlessingTier>, Tiers); // the altars
};

/// The temple: when it is open, and what it offers when. All its times are UTC.
class TempleCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(TempleCommonSetting, SettingObject)
public:
    FIELD(std::shared_ptr<Condition>, m_ActiveCondition); // none: always open
    FIELD(RepeatingPeriod, Periods);
    FIELD(std::vector<WeeklyBlessingId>, m_BlessingRotation); // one a period, in turn
    FIELD(std::vector<DailyBlessingRotation>, m_DailyBlessingRotation); // the same
    FIELD(std::vector<ShopProductSettingsId>, SlotProducts); // what an altar costs, one for each
    FIELD(ShopProductSettingsId, m_RefreshShopProductSettingsId); // other offers now
    FIELD(std::unique_ptr<Condition>, m_AutomaticRefreshTimeCondition); // how long offers last; none: a day
    FIELD(ScenerySettingId, m_TempleScenery);

    // --- in the calendar
    FIELD(EventCalendarGroupSettingId, m_CalendarGroup);
    FIELD(eng::AssetAddress, m_CalendarBanner); // in lists
    FIELD(SettingsID<LocalizedConditionWrapperSetting>, m_CalendarUnlockCondition);

    const WeeklyBlessing* GetWeeklyBlessing(int period) const; // none without any
    DailyBlessingId GetDailyBlessing(size_t slot, int period, eng::Weekday day) const;
};

class WeeklyBlessingCollection final : public SettingsCollection<WeeklyBlessing> {
    DESCRIBED(WeeklyBlessingCollection, SettingsCollection<WeeklyBlessing>)
};

class DailyBlessingCollection final : public SettingsCollection<DailyBlessing> {
    DESCRIBED(DailyBlessingCollection, SettingsCollection<DailyBlessing>)
};

} // namespace Corvane
