#pragma once

#include "core/Lifecycle.h"
#include "ui/conditions/ConditionWrapperSetting.h"

#include <unordered_set>

namespace Corvane {

/// Answers named conditions.
class ConditionWrapperService final : public IStarteableWithContext {
public:
    void OnStart(IContext& context) override { m_Context = &context; }
    bool IsTrue(const ConditionWrapperSettingId& id); // false for an invalid id

private:
    IContext* m_Context = nullptr;
    std::unordered_set<ConditionWrapperSettingId> m_TrueConditions; // that stay so
};

} // namespace Corvane
