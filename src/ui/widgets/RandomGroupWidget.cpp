#include "engine/data/Random.h"
#include "engine/objects/Object.h"
#include "ui/conditions/ConditionWrapperService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

namespace {

using Objects = std::vector<eng::Handle<eng::Object>>;

/// Shows one of them, never the same twice in a row.
void ShowAnother(const Objects& objects, int& shown)
{
    const int count = static_cast<int>(objects.size());
    if (count == 0)
        return;
    eng::Generator& random = eng::visualRandom();
    const bool wasShown = shown >= 0 && shown < count;
    shown = wasShown ? (shown + 1 + random.range(0, count - 1)) % count : random.range(0, count);
    for (int i = 0; i < count; ++i)
        if (const auto& object = objects[static_cast<size_t>(i)])
            object->setActive(i == shown);
}

} // namespace

/// Shows another one of its objects whenever it is seen anew.
class SelectOneGOWidget final : public eng::Component {
    DESCRIBED(SelectOneGOWidget, eng::Component)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Objects);
    int m_RandomIndex = -1;

    void enabled() override { ShowAnother(m_Objects, m_RandomIndex); }
};

/// The same, but for who is new it chooses among fewer.
class RandomGroupWidget final : public ScreenWidget {
    DESCRIBED(RandomGroupWidget, ScreenWidget)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_AllGroups);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_StartGroups); // until the condition holds
    FIELD(ConditionWrapperSettingId, m_Condition);
    int m_RandomIndex = -1;

    void enabled() override
    {
        const bool knowsAll = HasContext() && Service<ConditionWrapperService>().IsTrue(m_Condition);
        for (const Objects& group : {m_AllGroups, m_StartGroups})
            for (const eng::Handle<eng::Object>& object : group)
                object->setActive(false);
        ShowAnother(knowsAll ? m_AllGroups : m_StartGroups, m_RandomIndex);
    }
};

} // namespace Corvane
