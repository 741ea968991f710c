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

/// A question that designers put into settings: does this hold now? Bind it once with `SetContexts`, then
/// call `Prepare` and `IsTrue` for each answer.
class Condition : public virtual Locatable {
    DESCRIBED(Condition)
public:
    bool IsTrue() const { return OnIsTrue(); }
    void Prepare() { OnPrepare(); }
    void SetContexts(IContext& context);
    virtual ConditionInfo GetStatus() const;
    std::string DEBUG_GetConditionInfo() const;

protected:
    virtual bool OnIsTrue() const = 0;
    virtual void OnPrepare() { } // refreshes what the answer reads
    virtual void OnGameContexts(IContext& context) { static_cast<void>(context); }

    IContext* GetCurrentSceneContext() const;
    template <class T> T* GetService() const { return GetCurrentSceneContext()->Services().Get<T>(); }

private:
    IContextProvider* m_IContextProvider = nullptr;
};

/// Joins other conditions. Without any it is true; so is a missing one.
class ConditionGroup : public Condition {
    DESCRIBED(ConditionGroup, Condition)
public:
    FIELD(std::vector<std::unique_ptr<Condition>>, m_Operands);

    ConditionInfo GetStatus() const override;

protected:
    void OnPrepare() override;
    void OnGameContexts(IContext& context) override;
};

class ANDCondition final : public ConditionGroup {
    DESCRIBED(ANDCondition, ConditionGroup)
    bool OnIsTrue() const override;
};

class ORCondition final : public ConditionGroup {
    DESCRIBED(ORCondition, ConditionGroup)
    bool OnIsTrue() const override;
};

class TrueCondition final : public Condition {
    DESCRIBED(TrueCondition, Condition)
    bool OnIsTrue() const override { return true; }
};

class FalseCondition final : public Condition {
    DESCRIBED(FalseCondition, Condition)
    bool OnIsTrue() const override { return false; }
};

/// Binds, prepares and asks in one call; a missing condition holds.
bool IsTrue(Condition* condition, IContext& context);

} // namespace Corvane
