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

ConditionInfo Condition::GetStatus(const IContext& context) const
{
    return {eng::className(*this), Holds(context), {}};
}

std::string Condition::DEBUG_GetConditionInfo(const IContext& context) const
{
    std::string text;
    Write(GetStatus(context), "  └", text);
    return text;
}

ConditionInfo ConditionGroup::GetStatus(const IContext& context) const
{
    ConditionInfo info = Condition::GetStatus(context);
    for (const auto& operand : m_Operands)
        if (operand)
            info.Childs.push_back(operand->GetStatus(context));
    return info;
}

bool ANDCondition::Holds(const IContext& context) const
{
    return std::ranges::all_of(
        m_Operands, [&](const auto& operand) { return IsTrue(operand.get(), context); });
}

bool ORCondition::Holds(const IContext& context) const
{
    bool hasOperand = false;
    for (const auto& operand : m_Operands) {
        if (!operand)
            continue;
        if (operand->Holds(context))
            return true;
        hasOperand = true;
    }
    return !hasOperand;
}

} // namespace Corvane
