#include "quests/system/QuestSystemSettings.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NamedByOthers<QuestSystemGroupSetting> Named;
const CheckedClass<QuestSettings> Checked([](const QuestSettings& quest) {
    Mistakes mistakes;
    if (quest.Goals.empty())
        mistakes.emplace_back("has no Goals");
    if (quest.Rewards.empty())
        mistakes.emplace_back("has no Rewards");
    return mistakes;
});

} // namespace

} // namespace Corvane
