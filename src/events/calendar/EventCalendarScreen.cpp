/*
 * Draws the calendar as a grid that scrolls: a column for each day, a pennant for each run and a
 * line at the present moment. A refresh asks the service for the runs, which come with their rows
 * already chosen, and turns days into x and rows into y. It happens when the event service reports
 * a change and when the date changes. Between refreshes, each update moves the line, lets the row
 * of dates follow the grid sideways and shifts the pennants' labels so that they stay in view. A
 * tap on a pennant goes through the service, which picks the screen to open.
 */
#include "ads/IAnalyticGameService.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/text/Texts.h"
#include "events/IEventeryService.h"
#include "events/calendar/EventCalendarService.h"
#include "events/calendar/EventCalendarSettings.h"
#include "events/calendar/PennantGraphic.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// One day: its column, or its date above that.
class EventCalendarDateWidget final : public ScreenWidget {
    DESCRIBED(EventCalendarDateWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_DayText); // "Tue"; none: a column
    FIELD(eng::Handle<TextHandler>, m_DateText); // "12 May"
    FIELD(eng::Handle<eng::Object>, m_TodayGroup);
    FIELD(eng::Handle<eng::Object>, m_PastGroup);

public:
    // Both must be at midnight, or no day would equal today. Refresh sees to that: the first day
    // and today are both made from a date without its time.
    void Show(eng::DateTime date, eng::DateTime today)
    {
        m_TodayGroup->setActive(date == today);
        m_PastGroup->setActive(date < today);
        if (!m_DayText)
            return;
        const std::string day = "CALENDAR_DAY_" + std::to_string(static_cast<int>(date.weekday()));
        m_DayText->SetText(eng::translate(date == today ? "CALENDAR_TODAY" : day));
        m_DateText->SetText(eng::format(eng::translate("DATE_DAY_MONTH"), date.day(),
            eng::translate("MONTH_SHORT_" + std::to_string(date.month()))));
    }
};

/// One run of an event. Its name stays in view for as long as any of it does.
class EventCalendarWidget final : public ScreenWidget {
    DESCRIBED(EventCalendarWidget, ScreenWidget)
    FIELD(eng::Handle<PennantGraphic>, m_Pennant);
    FIELD(eng::Handle<eng::Rectangle>, m_Label); // icon, name and time
    FIELD(eng::Handle<eng::Object>, m_IconGroup);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<eng::Rectangle>, m_Words); // name and time, at the label's right end
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<TextHandler>, m_Time);
    FIELD(eng::Handle<eng::Image>, m_TimeIcon);
    FIELD(eng::AssetAddress, m_RunningIcon);
    FIELD(eng::AssetAddress, m_WaitingIcon);
    FIELD(eng::AssetAddress, m_LockedIcon);
    FIELD(eng::Handle<eng::Object>, m_NewGroup);
    FIELD(eng::Handle<eng::Object>, m_NotificationGroup);
    FIELD(eng::Handle<GuiButton>, m_Button);
    EventCalendarInfo m_Event;

public:
    void Show(const EventCalendarInfo& event, eng::DateTime now, eng::DateTime end)
    {
        m_Event = event;
        const bool isOpen = event.IsOpen(now);
        // A locked run is grey whatever its kind. The second value tells if the run ends within
        // the days shown: with days up to 15 May 00:00, one that ends on 14 May gives true, one
        // that ends on the 15th at 00:00 or later gives false.
        m_Pennant->Set(
            event.IsUnlocked && event.Type.IsValid() ? event.Type->GroupHue : "stone", event.End < end);
        // Faded are the unlocked ones that can't be played now: those to come and those over or
        // won. Locked ones keep full strength, as their colour sets them apart.
        m_Pennant->setAlpha(isOpen || !event.IsUnlocked ? 1 : 0.62f);
        eng::detach(LoadSprite(m_Icon, event.IsUnlocked ? event.Icon : eng::AssetAddress("icons/lock")));
        m_Name->SetText(event.Name);
        m_Time->SetText(GetTimeText(now));
        eng::detach(LoadSprite(m_TimeIcon,
            !event.IsUnlocked ? m_LockedIcon
                : isOpen      ? m_RunningIcon
                              : m_WaitingIcon));
        m_NewGroup->setActive(isOpen && event.IsNew);
        m_NotificationGroup->setActive(isOpen && event.HasNotification);
        m_Button->SetListener({this, &EventCalendarWidget::Open});
    }

    /// `edge`: where the view begins, in the pennant's units. A short one has its name alone, the shortest
    /// its icon.
    void KeepLabelInView(float edge)
    {
        // For three days the width is 3 * 176 - 6 = 522. With the view's edge left of the pennant,
        // place is 24 and room 454, cut to 440: icon and words. With the edge at 200, place is 224
        // and room 254: words alone, as both would need 372. With the edge at 300, room is 154:
        // the icon alone.
        constexpr float Margin = 24, Notch = 44, IconWidth = 122, Least = 120, LeastWords = 250, Most = 440;
        const float width = eng::Rectangle::require(object()).size().x;
        // The inner max keeps the upper bound from falling below the lower one, which std::clamp
        // doesn't allow. As place stops at width - Least, even the smallest label ends within a
        // pennant of a day or more.
        const float place = std::clamp(edge + Margin, Margin, std::max(width - Least, Margin));
        const float room = std::clamp(width - place - Notch, Least, Most);
        // One of the two is shown in any case: without words there is the icon.
        const bool hasWords = room >= LeastWords, hasIcon = !hasWords || room >= IconWidth + LeastWords;
        m_Label->setPosition({place, m_Label->position().y});
        m_Label->setSize({room, m_Label->size().y});
        m_IconGroup->setActive(hasIcon);
        m_Words->object().setActive(hasWords);
        m_Words->setSize({room - (hasIcon ? IconWidth : 0), m_Words->size().y});
    }

private:
    std::string GetTimeText(eng::DateTime now) const
    {
        const auto& time = Service<ITimeService>();
        if (!m_Event.IsUnlocked)
            return m_Event.Unlock;
        // Comes before the countdown, since a run that was won may still have time left.
        if (m_Event.IsExpired(now))
            return eng::translate(m_Event.GetEndTerm());
        const bool isUpcoming = m_Event.IsUpcoming(now);
        const std::string left = time.GetLocalizedTime((isUpcoming ? m_Event.Start : m_Event.End) - now);
        if (m_Event.End - m_Event.Start < eng::TimeSpan::ofDays(2))
            return left; // there is no room for more
        const LocalizedTermId text(isUpcoming ? "CALENDAR_STARTS" : "CALENDAR_ENDS");
        return text.GetTranslationFormatted(left);
    }
    void Open()
    {
        // Offers are reported before they open, with whether they stand in the top row.
        if (m_Event.IsOffer)
            Service<IAnalyticGameService>().OpenCalendarOffer(m_Event.Row < 1);
        Service<EventCalendarService>().Open(m_Event);
    }
};

/// All that is on, day by day.
class EventCalendarScreen final : public SimpleScreen {
    DESCRIBED(EventCalendarScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Running);
    FIELD(LocalizedTermId, m_RunningText); // {0}: how many
    FIELD(eng::Handle<eng::Rectangle>, m_View);
    FIELD(eng::Handle<eng::Rectangle>, m_Grid); // what scrolls
    FIELD(eng::Handle<eng::Object>, m_Columns);
    FIELD(eng::Handle<EventCalendarDateWidget>, m_Column); // the first child of the columns
    FIELD(eng::Handle<eng::Rectangle>, m_Days); // scrolls sideways only
    FIELD(eng::Handle<EventCalendarDateWidget>, m_Day); // the first child of the days
    FIELD(eng::Handle<eng::Object>, m_Events);
    FIELD(eng::Handle<EventCalendarWidget>, m_Event); // the first child of the events
    FIELD(eng::Handle<eng::Rectangle>, m_Now); // a line
    // Set by ShowEvents, one for each run in the same order, and gone through in each update to
    // shift the labels.
    std::vector<EventCalendarWidget*> m_Pennants;
    eng::Vec2 m_GridSize{0}; // of all days and rows
    eng::DateTime m_Today; // that is shown

    static constexpr float DayWidth = 176, RowHeight = 172, PennantHeight = 146;

    void OnShow(bool isOnTop) override
    {
        SimpleScreen::OnShow(isOnTop);
        Follow(Service<IEventeryService>().Changed, {this, &EventCalendarScreen::Refresh});
        if (!HasJustCome())
            return; // from an event: the player goes on where he was
        // With three days back, today is the fourth column: (3 - 0.25) * 176 = 484 units are
        // scrolled away, and 44 units of yesterday remain at the left. It relies on m_Today, which
        // Refresh sets.
        const float yesterday
            = (DaysBetween(Service<EventCalendarService>().GetFirstDay(), m_Today) - 0.25f) * DayWidth;
        m_Grid->setPosition({-yesterday, 0}); // its end still shows
    }

    void Refresh()
    {
        const auto& service = Service<EventCalendarService>();
        const int dayCount = Settings<EventCalendarCommonSettings>().MaxDaysToShow;
        const eng::DateTime first = service.GetFirstDay(), now = Service<ITimeService>().Now();
        const std::vector<EventCalendarInfo> events = service.GetEventsToShow();
        // Kept so that OnUpdate can tell when midnight has passed and the columns must move on by
        // a day.
        m_Today = now.date();
        ShowDays(first, m_Today, static_cast<size_t>(dayCount));
        ShowEvents(events, first, first + eng::TimeSpan::ofDays(dayCount));
        // Locked, upcoming, ended and completed runs are in the list too, but don't count as
        // running.
        const auto running = std::ranges::count_if(
            events, [now](const EventCalendarInfo& event) { return event.IsOpen(now); });
        m_Running->SetText(m_RunningText.GetTranslationFormatted(running));
    }

    static float DaysBetween(eng::DateTime from, eng::DateTime to)
    {
        // Parts of a day count: 36 hours give 1.5, so runs and the line for now can stand in the
        // middle of a column.
        return static_cast<float>((to - from).totalDays());
    }

    void ShowDays(eng::DateTime first, eng::DateTime today, size_t count)
    {
        // Columns and dates lie in different parents but get the same x, so each date stands above
        // its column. Their y is left as it was laid out.
        for (const auto& [parent, original] :
            {std::pair(m_Columns.get(), m_Column.get()), std::pair(&m_Days->object(), m_Day.get())}) {
            const auto days = PopulateChildWidgets(*parent, *original, count, Widgets(), Surplus::Hide);
            for (size_t i = 0; i < days.size(); ++i) {
                days[i]->Show(first + eng::TimeSpan::ofDays(static_cast<double>(i)), today);
                auto& place = eng::Rectangle::require(days[i]->object());
                place.setPosition({static_cast<float>(i) * DayWidth, place.position().y});
            }
        }
    }

    void ShowEvents(const std::vector<EventCalendarInfo>& events, eng::DateTime first, eng::DateTime end)
    {
        m_Pennants = PopulateChildWidgets(*m_Events, *m_Event, events.size(), Widgets(), Surplus::Hide);
        int rows = 0;
        for (size_t i = 0; i < events.size(); ++i) {
            const EventCalendarInfo& event = events[i];
            // A run is cut to the days shown. With 1 May as the first day, one from 29 April to 4
            // May gets from 0 and days 3: it is 522 wide and stands at x 3. One of six hours is
            // drawn as a whole day, 170 wide, so that there is room for its icon.
            const float from = DaysBetween(first, std::max(event.Start, first));
            const float days = std::max(DaysBetween(first, std::min(event.End, end)) - from, 1.f);
            auto& place = eng::Rectangle::require(m_Pennants[i]->object());
            place.setSize({days * DayWidth - 6, PennantHeight});
            // Takes 3 units off at either side, so runs that follow each other without a break
            // have a gap of 6 between them. Further rows have a lower y.
            place.setPosition({from * DayWidth + 3, -static_cast<float>(event.Row) * RowHeight});
            m_Pennants[i]->Show(event, Service<ITimeService>().Now(), end);
            rows = std::max(rows, event.Row + 1);
        }
        // Two rows make 2 * 172 + 60 = 404: some space stays free below the last one.
        m_GridSize = {DaysBetween(first, end) * DayWidth, static_cast<float>(rows) * RowHeight + 60};
        FillView();
    }
    // Width and height are compared each on its own, so the grid fills the view even with few
    // events.
    void FillView() { m_Grid->setSize(glm::max(m_GridSize, m_View->size())); }

    void OnUpdate(float, bool) override
    {
        const eng::DateTime now = Service<ITimeService>().Now();
        // Must come before the rest: the first day moves with the date, and the pennants have to
        // be placed by the same first day as the line.
        if (now.date() != m_Today)
            Refresh();
        const float time = DaysBetween(Service<EventCalendarService>().GetFirstDay(), now) * DayWidth;
        m_Now->setPosition({std::round(time), m_Now->position().y}); // a whole unit: it is painted anew
        FillView(); // the window may have grown
        const float left = m_Grid->position().x;
        m_Days->setPosition({left, m_Days->position().y});
        // The grid's x is negative once scrolled, so -left is where the view begins in the grid;
        // less the pennant's x, it is in the pennant's own units. With left at -484 and a pennant
        // at 355, the edge is 129 and the label starts at 153.
        for (EventCalendarWidget* pennant : m_Pennants)
            pennant->KeepLabelInView(-left - eng::Rectangle::require(pennant->object()).position().x);
    }
};

} // namespace Corvane
