#include "engine/ui/ScrollView.h"
#include "events/IEventeryService.h"
#include "events/calendar/EventCalendarService.h"
#include "events/hub/EventTileWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// The tab with all live events: a tile for each that runs, and below them what comes next.
class EventsScreen final : public SimpleScreen {
    DESCRIBED(EventsScreen, SimpleScreen)
    FIELD(eng::Handle<eng::ScrollView>, m_List);
    FIELD(eng::Handle<EventTileWidget>, m_Tile); // the first child of the tiles that run
    FIELD(eng::Handle<eng::Object>, m_ActiveContent);
    FIELD(eng::Handle<eng::Object>, m_UpcomingContent);
    FIELD(eng::Handle<eng::Object>, m_UpcomingHeading);
    FIELD(std::vector<EventCalendarGroupSettingId>, m_ShownElsewhere); // they have a place of their own
    eng::DateTime m_NextChange; // something begins or ends

    void OnShow(bool isOnTop) override
    {
        SimpleScreen::OnShow(isOnTop);
        Follow(Service<IEventeryService>().Changed, {this, &EventsScreen::Refresh});
        if (HasJustCome())
            m_List->setNormalisedPosition(eng::Axis::Vertical, 1);
    }
    void OnUpdate(float, bool) override
    {
        if (Service<ITimeService>().Now() >= m_NextChange)
            Refresh();
    }

    void Refresh()
    {
        auto [active, upcoming] = Service<EventCalendarService>().GetChallenges();
        m_NextChange
            = Service<ITimeService>().Now() + eng::TimeSpan::ofSeconds(30); // news come by themselves
        Show(active, *m_ActiveContent);
        Show(upcoming, *m_UpcomingContent);
        m_UpcomingHeading->setActive(!upcoming.empty());
    }

    void Show(std::vector<EventCalendarInfo>& events, eng::Object& content)
    {
        std::erase_if(events, [this](const EventCalendarInfo& event) {
            return std::ranges::find(m_ShownElsewhere, event.Type) != m_ShownElsewhere.end();
        });
        // Where everything glows, nothing does: what is only new waits until nothing free waits any more.
        if (std::ranges::any_of(events, &EventCalendarInfo::HasNotification))
            for (EventCalendarInfo& event : events)
                event.IsNew = false;
        const eng::DateTime now = Service<ITimeService>().Now();
        const auto tiles = PopulateChildWidgets(content, *m_Tile, events.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < tiles.size(); ++i) {
            tiles[i]->Show(events[i], now);
            const eng::DateTime change = events[i].IsUpcoming(now) ? events[i].Start : events[i].End;
            m_NextChange = std::min(m_NextChange, change);
        }
        content.setActive(!events.empty());
    }
};

} // namespace Corvane
