#pragma once

#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "ui/conditions/ConditionWrapperSetting.h"

#include <unordered_set>

namespace Corvane {

/// Answers named conditions.
class ConditionWrapperService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;
    bool IsTrue(const ConditionWrapperSettingId& id) const; // false for an invalid id

private:
    mutable std::unordered_set<ConditionWrapperSettingId>
        m_TrueConditions; // when they were asked, and stay so
};

} // namespace Corvane
