#include "framework/Condition.h"

#include <algorithm>

namespace Corvane {

namespace {

void Write(const ConditionInfo& info, const std::string& prefix, std::string& text)
{
    text += (text.empty() ? "" : "\n") + prefix + info.Name + ": " + (info.Status ? "True" : "False");
    for (const ConditionInfo& child : info.Childs)
        Write(child, "  │" + prefix, text);
}

} // namespace

void Condition::SetContexts(IContext& context)
{
    m_IContextProvider = context.Services().Get<IContextProvider>();
    OnGameContexts(context);
}

IContext* Condition::GetCurrentSceneContext() const
{
    if (!m_IContextProvider)
        throw eng::Error(
            eng::ErrorKind::InvalidState, eng::className(*this) + " was asked before it was bound");
    return m_IContextProvider->GetCurrentSceneContext();
}

ConditionInfo Condition::GetStatus() const
{
    return {eng::className(*this), OnIsTrue(), {}};
}

std::string Condition::DEBUG_GetConditionInfo() const
{
    std::string text;
    Write(GetStatus(), "  └", text);
    return text;
}

ConditionInfo ConditionGroup::GetStatus() const
{
    ConditionInfo info = Condition::GetStatus();
    for (const auto& operand : m_Operands)
        if (operand)
            info.Childs.push_back(operand->GetStatus());
    return info;
}

void ConditionGroup::OnPrepare()
{
    for (const auto& operand : m_Operands)
        if (operand)
            operand->Prepare();
}

void ConditionGroup::OnGameContexts(IContext& context)
{
    for (size_t i = m_Operands.size(); i-- > 0;)
        if (m_Operands[i])
            m_Operands[i]->SetContexts(context);
}

bool ANDCondition::OnIsTrue() const
{
    return std::all_of(m_Operands.begin(), m_Operands.end(),
        [](const auto& operand) { return !operand || operand->IsTrue(); });
}

bool ORCondition::OnIsTrue() const
{
    bool hasOperand = false;
    for (const auto& operand : m_Operands) {
        if (!operand)
            continue;
        if (operand->IsTrue())
            return true;
        hasOperand = true;
    }
    return !hasOperand;
}

bool IsTrue(Condition* condition, IContext& context)
{
    if (!condition)
        return true;
    condition->SetContexts(context);
    condition->Prepare();
    return condition->IsTrue();
}

} // namespace Corvane
