#include "quests/awards/AwardSetting.h"

#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"
#include "settings/SettingsManager.h"

namespace Corvane {

namespace {

const CheckedNumbers<AwardSetting> Signed(NumberRange::AnySign, {"SortOrder"});
const OwnMembers<AwardSetting> Own{"AwardName"};
const CheckedClass<AwardSetting> Checked([](const AwardSetting& award) {
    Mistakes mistakes;
    if (award.Tiers.empty())
        mistakes.emplace_back("has no Tiers");
    if (!award.Counts)
        mistakes.emplace_back("has no Counts: nothing leads to its Tiers");
    for (size_t i = 1; i < award.Tiers.size(); ++i)
        if (award.Tiers[i].Goal <= award.Tiers[i - 1].Goal)
            mistakes.push_back("has a tier for " + std::to_string(award.Tiers[i].Goal) + " behind one for "
                + std::to_string(award.Tiers[i - 1].Goal));
    const auto* all = SettingsManager::Get<AchievementSettingCollection>();
    for (size_t i = 0; all && i < all->GetChildCount(); ++i)
        if (const AwardSetting& other = (*all)[i];
            &other != &award && !award.StoreId.empty() && other.StoreId == award.StoreId)
            mistakes.push_back("has the StoreId of " + other.GetPath() + ": the platform hears of neither");
    return mistakes;
});

} // namespace

} // namespace Corvane
