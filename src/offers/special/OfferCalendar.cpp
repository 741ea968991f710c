#include "events/calendar/ICalendarSource.h"
#include "framework/RegisterService.h"
#include "offers/special/SpecialOfferService.h"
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
        std::vector<SpecialOfferData> offers = Service<SpecialOfferService>().GetRunningOffers();
        std::erase_if(offers, [&](const SpecialOfferData& offer) {
            return !offer.IsTimed() || offer.End() < from || offer.Start() > to
                || offer.SpecialOffer()->CalendarPriority < 0;
        });
        std::ranges::sort(offers, std::greater(),
            [](const SpecialOfferData& offer) { return offer.SpecialOffer()->CalendarPriority; });
        offers.resize(std::min(offers.size(), MostOffers));
        for (const SpecialOfferData& offer : offers) {
            EventCalendarInfo& info = events.emplace_back();
            const auto& types = Settings<SpecialOfferSettingCollection>();
            info.Type = &offer == &offers.front() ? types.MainCalendarType : types.CalendarType;
            info.Name = offer.SpecialOffer()->OfferName.GetTranslation();
            info.Icon = offer.SpecialOffer()->GetMiniIcon();
            info.Start = std::min(offer.Start(), offer.End() - eng::TimeSpan::ofDays(ShortestDays));
            info.End = offer.End();
            info.IsNew = offer.HasNotification();
            info.IsOffer = true;
            info.Scenery = offer.SpecialOffer()->SceneryId;
            info.Data = SceneryData(SpecialOfferToShow(offer.SpecialOffer()));
        }
    }
};

const RegisterService<OfferCalendar> Registered;

} // namespace
} // namespace Corvane
