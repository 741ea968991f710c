#include "events/calendar/ICalendarSource.h"
#include "framework/RegisterService.h"
#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Brings the running offers into the calendar: a few, the most important first.
class OfferCalendar final : public ICalendarSource, public UsesContext {
    static constexpr size_t MostOffers = 3;
    static constexpr double ShortestDays = 1.75; // shorter ones would be too narrow to read

    void AddCalendarEvents(
        eng::DateTime from, eng::DateTime to, std::vector<EventCalendarInfo>& events) const override
    {
        std::vector<Row> rows = GetAll();
        std::erase_if(rows,
            [&](const Row& row) { return row.Info.End < from || row.Info.Start > to || row.Priority < 0; });
        std::ranges::sort(rows, {},
            [](const Row& row) { return std::tuple(-row.Priority, std::string_view(row.Info.Name)); });
        rows.resize(std::min(rows.size(), MostOffers));
        for (Row& row : rows) {
            const auto& types = Settings<SpecialOfferSettingCollection>();
            row.Info.Type = &row == &rows.front() ? types.MainCalendarType : types.CalendarType;
            row.Info.IsOffer = true;
            row.Info.Start = std::min(row.Info.Start, row.Info.End - eng::TimeSpan::ofDays(ShortestDays));
            events.push_back(std::move(row.Info));
        }
    }

    struct Row {
        int Priority = 0;
        EventCalendarInfo Info{};
    };
    std::vector<Row> GetAll() const
    {
        std::vector<Row> rows;
        for (const SpecialOfferData& offer : Service<SpecialOfferService>().GetRunningOffers()) {
            const SpecialOfferSetting& setting = *offer.SpecialOffer();
            if (!IsTrue(setting.ActivationCondition.get(), Context()))
                continue;
            EventCalendarInfo& info = rows.emplace_back(offer.IsTimed() ? setting.CalendarPriority : -1).Info;
            info.Name = setting.OfferName.GetTranslation();
            info.Icon = offer.GetMiniIcon();
            info.Start = offer.Start();
            info.End = offer.End();
            info.IsNew = offer.HasNotification();
            info.Scenery = setting.SceneryId;
            info.Data = SceneryData(SpecialOfferToShow(offer.SpecialOffer()));
        }
        const auto& spending = Service<SpendingRewardsService>();
        for (const UniqueOffersTypeSettingId& offer : spending.GetRunningOffers()) {
            const UniqueOfferData& data = *spending.GetOfferData(offer);
            if (offer->IsAllClaimed(data) || offer->GetEndTime(data) == eng::DateTime::max())
                continue;
            EventCalendarInfo& info = rows.emplace_back(offer->m_CalendarPriority).Info;
            info.Name = offer->m_Title.GetTranslation();
            info.Icon = offer->m_Icon;
            info.Start = data.m_StartTime;
            info.End = offer->GetEndTime(data);
            info.HasNotification = spending.HasNotification(offer);
            info.Scenery = offer->m_ScenerySettingId;
            info.Data = SceneryData(UniqueOfferToShow(offer));
        }
        return rows;
    }
};

const RegisterService<OfferCalendar> Registered;

} // namespace
} // namespace Corvane
