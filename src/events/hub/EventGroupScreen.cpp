#include "events/IEventeryService.h"
#include "events/calendar/EventCalendarService.h"
#include "events/eventery/EventData.h"
#include "events/eventery/EventeryEventSetting.h"
#include "events/hub/EventTileWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The events of one group: of that which it is given, or else of the last one that was opened. For groups
/// that have no page of their own.
class EventGroupScreen final : public SimpleScreen {
    DESCRIBED(EventGroupScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<EventTileWidget>, m_Tile); // the first child of the content
    EventeryGroupSettingId m_Group;
    ScenerySettingId m_Here;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Here = Service<ISceneryService>().GetTopScenery();
        const auto* asked = dataDelivery.Get<EventGroupData>();
        m_Group = asked ? asked->Group : Service<IEventeryService>().GetLastOpenedGroup();
        if (m_Group.IsValid())
            Service<IEventeryService>().SetLastOpenedGroup(m_Group);
        return eng::finished();
    }
    void OnShow(bool isOnTop) override
    {
        SimpleScreen::OnShow(isOnTop);
        Follow(Service<IEventeryService>().Changed, {this, &EventGroupScreen::Refresh});
    }

    /// What runs, then what comes.
    void Refresh()
    {
        std::vector<EventCalendarInfo> events;
        if (m_Group.IsValid()) {
            auto [active, upcoming] = Service<EventCalendarService>().GetChallenges(m_Group);
            events = std::move(active);
            std::ranges::move(upcoming, std::back_inserter(events));
        }
        for (EventCalendarInfo& event : events)
            if (event.Scenery == m_Here) // it has no page either, so a tap tells of it
                event.Scenery = {};
        m_Title->SetText(m_Group.IsValid() ? m_Group->GroupName.GetTranslation() : "");
        const auto tiles = PopulateChildWidgets(*m_Content, *m_Tile, events.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < tiles.size(); ++i)
            tiles[i]->Show(events[i], Service<ITimeService>().Now());
    }
};

} // namespace Corvane
