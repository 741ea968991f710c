#include "ui/conditions/ConditionWrapperService.h"

#include "device/IDebugService.h"
#include "engine/base/Error.h"
#include "framework/RegisterService.h"

#include <sstream>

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
    ConditionInfo GetStatus(const IContext& context) const override
    {
        ConditionInfo info = Condition::GetStatus(context);
        if (m_ConditionWrapperSettingId.IsValid() && m_ConditionWrapperSettingId->m_Condition)
            info.Childs.push_back(m_ConditionWrapperSettingId->m_Condition->GetStatus(context));
        return info;
    }
};

/// For designers who wonder why something is shut.
void Explain(const std::string& name, const IContext& context)
{
    const auto& all = context.Settings<ConditionWrapperSettingCollection>();
    for (size_t i = 0; i < all.GetChildCount(); ++i) {
        if (all[i].GetName() != name || !all[i].m_Condition)
            continue;
        std::istringstream tree(all[i].m_Condition->DEBUG_GetConditionInfo(context));
        for (std::string line; std::getline(tree, line);) // the console shows one line of each message
            eng::logInfo(line);
        return;
    }
    throw eng::Error(eng::ErrorKind::Argument, "there is no such condition: " + name);
}

} // namespace

void ConditionWrapperService::OnStart(IContext&)
{
    if (auto* debug = Services().Get<IDebugService>())
        debug->AddCommand({"condition", "tells which parts of a named condition hold: condition Arena open",
            [this](const std::string& name) { Explain(name, Context()); }});
}

bool ConditionWrapperService::IsTrue(const ConditionWrapperSettingId& id) const
{
    if (!id.IsValid())
        return false;
    if (m_TrueConditions.contains(id))
        return true;
    const ConditionWrapperSetting& wrapper = *id.GetSettings();
    const bool isTrue
        = wrapper.m_Condition ? wrapper.m_Condition->Holds(Context()) : wrapper.m_ReturnTrueOnNull;
    if (isTrue && wrapper.m_SaveAsTrue)
        m_TrueConditions.insert(id);
    return isTrue;
}

} // namespace Corvane
