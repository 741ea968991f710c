#include "cloud/links/DeepLinkShowSceneryActionSetting.h"
#include "events/eventery/EventData.h"

namespace Corvane {

/// Opens the screen of a group of events.
class EventeryDeepLinkShowSceneryActionSetting final : public DeepLinkShowSceneryActionSetting {
    DESCRIBED(EventeryDeepLinkShowSceneryActionSetting, DeepLinkShowSceneryActionSetting)
    FIELD(EventeryGroupSettingId, m_EventeryGroupSettingId);

    SceneryData GetMainData() const override { return SceneryData(EventGroupData(m_EventeryGroupSettingId)); }
};

} // namespace Corvane
