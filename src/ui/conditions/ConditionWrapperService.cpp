#include "ui/conditions/ConditionWrapperService.h"

#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<ConditionWrapperService> Registered;

/// Asks a named condition from within other conditions.
class ConditionIsConditionWrapper final : public Condition {
    DESCRIBED(ConditionIsConditionWrapper, Condition)
    FIELD(ConditionWrapperSettingId, m_ConditionWrapperSettingId);
    FIELD(bool, m_IsTrue) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<ConditionWrapperService>().IsTrue(m_ConditionWrapperSettingId) == m_IsTrue;
    }
};

} // namespace

bool ConditionWrapperService::IsTrue(const ConditionWrapperSettingId& id)
{
    if (!id.IsValid())
        return false;
    if (m_TrueConditions.contains(id))
        return true;
    const ConditionWrapperSetting& wrapper = *id.GetSettings();
    if (!wrapper.m_Condition)
        return wrapper.m_ReturnTrueOnNull;
    const bool isTrue = wrapper.m_Condition->Holds(*m_Context);
    if (isTrue && wrapper.m_SaveAsTrue)
        m_TrueConditions.insert(id);
    return isTrue;
}

} // namespace Corvane
