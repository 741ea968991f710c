#include "quests/system/QuestSystemSettings.h"

#include "framework/ITimeCondition.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NamedByOthers<QuestSystemGroupSetting> Named;
const CheckedClass<QuestSettings> Checked([](const QuestSettings& quest) {
    Mistakes mistakes;
    if (quest.Goals.empty())
        mistakes.emplace_back("has no Goals");
    if (quest.Goals.size() > 1)
        mistakes.emplace_back("has several Goals: players read of the first alone");
    if (quest.Rewards.empty())
        mistakes.emplace_back("has no Rewards");
    return mistakes;
});
const OwnMembers<QuestSystemVendorSetting> Own{"QuestGroups"};
const CheckedClass<QuestSystemVendorSetting> CheckedVendor([](const QuestSystemVendorSetting& vendor) {
    Mistakes mistakes;
    if (vendor.TimeCondition && !dynamic_cast<const ITimeCondition*>(vendor.TimeCondition.get()))
        mistakes.emplace_back("has a TimeCondition that names no time");
    return mistakes;
});

} // namespace

} // namespace Corvane
