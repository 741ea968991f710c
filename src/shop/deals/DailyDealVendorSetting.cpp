#include "shop/deals/DailyDealVendorSetting.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<DailyDealVendorSetting> Checked([](const DailyDealVendorSetting& vendor) {
    Mistakes mistakes;
    if (!vendor.GetResetTime())
        mistakes.emplace_back("never gets new products: AutoResetCondition has no end");
    for (const Corvane::DailyDealTier& tier : vendor.DailyDealTier)
        if (tier.Rotation.empty())
            mistakes.emplace_back("has a place without any week of products");
    return mistakes;
});

} // namespace

const std::vector<DealProduct>& DailyDealRotation::GetItem(eng::Weekday day) const
{
    const std::vector<DealProduct>* const days[]
        = {&Sunday, &Monday, &Tuesday, &Wednesday, &Thursday, &Friday, &Saturday};
    return *days[static_cast<size_t>(day)];
}

} // namespace Corvane
