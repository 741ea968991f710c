#include "offers/special/SpecialOfferSetting.h"

#include "framework/ITimeCondition.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"

#include <algorithm>

namespace Corvane {

namespace {

const CheckedNumbers<SpecialOfferSetting> Signed(
    NumberRange::AnySign, {"MiniWidgetPriority", "CalendarPriority"});
const CheckedClass<SpecialOfferSetting> Checked([](const SpecialOfferSetting& offer) {
    constexpr size_t MostProducts = 31; // bits of what was bought
    Mistakes mistakes;
    for (int segment = -1; segment < static_cast<int>(offer.SegmentedProducts.size()); ++segment)
        if (const size_t count = offer.GetProducts(segment).size(); count == 0 || count > MostProducts)
            mistakes.push_back("offers " + std::to_string(count) + " products");
    for (const Corvane::SegmentedProducts& segment : offer.SegmentedProducts)
        if (!segment.SegmentCondition)
            mistakes.emplace_back("has SegmentedProducts for everybody: they have no SegmentCondition");
    if (offer.Type == SpecialOfferType::Timed
        && !dynamic_cast<const ITimeCondition*>(offer.TimeCondition.get()))
        mistakes.emplace_back("ends at a time, but its TimeCondition names none");
    if (offer.m_StartUpCmdSetup.Events.empty())
        mistakes.emplace_back("never begins: its m_StartUpCmdSetup has no events");
    return mistakes;
});

} // namespace

const std::vector<ShopProductSettingsId>& SpecialOfferSetting::GetProducts(int segmentIndex) const
{
    const auto segment = static_cast<size_t>(segmentIndex); // -1 lies behind them all
    return segment < SegmentedProducts.size() ? SegmentedProducts[segment].ShopProductIds : ShopProductIds;
}

int SpecialOfferSetting::GetSegmentIndex(IContext& context) const
{
    const auto found = std::ranges::find_if(SegmentedProducts, [&](const Corvane::SegmentedProducts& entry) {
        return IsTrue(entry.SegmentCondition.get(), context);
    });
    return found == SegmentedProducts.end() ? -1 : static_cast<int>(found - SegmentedProducts.begin());
}

eng::DateTime SpecialOfferSetting::GetAvailabilityAfterBuyEndTime(
    eng::DateTime utcNow, eng::TimeSpan localOffset) const
{
    switch (AAB) {
    case OfferAvailabilityAfterBuy::Instant:
        return utcNow;
    case OfferAvailabilityAfterBuy::Never:
        return eng::DateTime::max();
    case OfferAvailabilityAfterBuy::AfterTime:
        return utcNow + AvailableAfterTime;
    case OfferAvailabilityAfterBuy::NextDay:
        return (utcNow + localOffset).date() + eng::TimeSpan::ofDays(1) + AvailableAfterTime - localOffset;
    }
    return utcNow;
}

eng::AssetAddress SpecialOfferSetting::GetPicture(int segmentIndex) const
{
    const std::vector<ShopProductSettingsId>& products = GetProducts(segmentIndex);
    return Icon.isEmpty() && !products.empty() ? products.front()->GetPicture(products.front()->GetRewards())
                                               : Icon;
}

} // namespace Corvane
