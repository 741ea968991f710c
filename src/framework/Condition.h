#pragma once

#include "engine/types/Described.h"
#include "framework/IContext.h"

#include <memory>
#include <string>
#include <vector>

namespace Corvane {

/// A condition's answer at one moment, for debugging.
struct ConditionInfo {
    std::string Name;
    bool Status = false;
    std::vector<ConditionInfo> Childs;
};

/// A question that designers put into settings: does this hold now? It remembers nothing: whoever asks brings
/// the game along.
class Condition : public virtual Locatable {
    DESCRIBED(Condition)
public:
    virtual bool Holds(const IContext& context) const = 0;
    virtual ConditionInfo GetStatus(const IContext& context) const;
    std::string DEBUG_GetConditionInfo(const IContext& context) const;

protected:
    /// A service of the scene that is shown now, whoever asks; may be none.
    template <class T> static T* InScene(const IContext& context)
    {
        return context.Service<IContextProvider>().GetCurrentSceneContext()->Services().Get<T>();
    }
};

/// Joins other conditions. Without any it is true; so is a missing one.
class ConditionGroup : public Condition {
    DESCRIBED(ConditionGroup, Condition)
public:
    FIELD(std::vector<std::unique_ptr<Condition>>, m_Operands);

    ConditionInfo GetStatus(const IContext& context) const override;
};

class ANDCondition final : public ConditionGroup {
    DESCRIBED(ANDCondition, ConditionGroup)
    bool Holds(const IContext& context) const override;
};

class ORCondition final : public ConditionGroup {
    DESCRIBED(ORCondition, ConditionGroup)
    bool Holds(const IContext& context) const override;
};

class TrueCondition final : public Condition {
    DESCRIBED(TrueCondition, Condition)
    bool Holds(const IContext&) const override { return true; }
};

class FalseCondition final : public Condition {
    DESCRIBED(FalseCondition, Condition)
    bool Holds(const IContext&) const override { return false; }
};

/// A missing condition holds.
inline bool IsTrue(const Condition* condition, const IContext& context)
{
    return !condition || condition->Holds(context);
}

} // namespace Corvane
