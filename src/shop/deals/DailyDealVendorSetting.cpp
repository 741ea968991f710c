#include "shop/deals/DailyDealVendorSetting.h"

namespace Corvane {

const std::vector<DealProduct>& DailyDealRotation::GetItem(eng::Weekday day) const
{
    const std::vector<DealProduct>* const days[]
        = {&Sunday, &Monday, &Tuesday, &Wednesday, &Thursday, &Friday, &Saturday};
    return *days[static_cast<size_t>(day)];
}

std::vector<std::string> DailyDealVendorSetting::GetMistakes() const
{
    std::vector<std::string> mistakes;
    if (!GetResetTime())
        mistakes.emplace_back("never gets new products: AutoResetCondition has no end");
    for (const Corvane::DailyDealTier& tier : DailyDealTier)
        if (tier.Rotation.empty())
            mistakes.emplace_back("has a place without any week of products");
    return mistakes;
}

} // namespace Corvane
