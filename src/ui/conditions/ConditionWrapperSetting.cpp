#include "ui/conditions/ConditionWrapperSetting.h"

#include "settings/CheckedClass.h"
#include "settings/SettingsWalk.h"

#include <set>

namespace Corvane {

namespace {

/// All named conditions that this one asks, also by way of others.
void AddAsked(const ConditionWrapperSetting& asking, std::set<const ConditionWrapperSetting*>& asked)
{
    ForEachText(asking, [&asked](const std::string&, const eng::TextValue& type, const void* value) {
        if (type.type() != typeid(ConditionWrapperSettingId))
            return;
        const auto& id = *static_cast<const ConditionWrapperSettingId*>(value);
        if (id.IsValid() && asked.insert(id.GetSettings()).second)
            AddAsked(*id, asked);
    });
}

const CheckedClass<ConditionWrapperSetting> Checked([](const ConditionWrapperSetting& condition) {
    if (!condition.m_Condition && condition.m_ReturnTrueOnNull)
        return Mistakes{"has no m_Condition: if it always holds, write a TrueCondition"};
    std::set<const ConditionWrapperSetting*> asked;
    AddAsked(condition, asked);
    return asked.contains(&condition) ? Mistakes{"asks itself, and so has no answer"} : Mistakes();
});

} // namespace

std::string LocalizedConditionWrapperSetting::Translation() const
{
    return m_TermParams.empty()
        ? m_Term.GetTranslation()
        : m_Term.Fill(std::vector<eng::FormatValue>(m_TermParams.begin(), m_TermParams.end()));
}

} // namespace Corvane
