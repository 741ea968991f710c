#pragma once

#include "engine/tasks/Task.h"
#include "framework/IContext.h"

namespace Corvane {

class BaseState;

/// What a state may do with its machine.
class IStateController {
public:
    /// To the next in the machine's order; the last one is followed by the first. Answers the present state.
    virtual BaseState* NextState(std::initializer_list<Locatable*> data = {}) = 0;
    template <class T> BaseState* SwitchState(std::initializer_list<Locatable*> data = {})
    {
        return SwitchTo(States().Get<T>(), typeid(T), data);
    }
    /// None, and a report, when no state is a T.
    template <class T> T* GetState()
    {
        T* state = States().Get<T>();
        if (!state)
            ReportMissing(typeid(T));
        return state;
    }

protected:
    ~IStateController() = default;
    virtual const DependencyLocator& States() const = 0;
    virtual BaseState* SwitchTo(
        BaseState* state, const std::type_info& asked, std::initializer_list<Locatable*> data)
        = 0;
    virtual void ReportMissing(const std::type_info& asked) = 0;
};

/// One phase of a run or of an enemy's behaviour. Data is handed over by type and must be read inside the
/// call.
class BaseState : public virtual Locatable {
public:
    eng::Task<> Initialize(IContext& context, IStateController& controller)
    {
        m_StateController = &controller;
        return OnInitialize(context);
    }

    virtual eng::Task<> OnInitialize(IContext& context)
    {
        static_cast<void>(context);
        return eng::finished();
    }
    virtual void OnDeInitialize() { }
    virtual void Start(const DependencyLocator& dataDelivery) { static_cast<void>(dataDelivery); }
    virtual void Finish() { }
    virtual void Enter(const DependencyLocator& dataDelivery) { static_cast<void>(dataDelivery); }
    virtual void Update(float time) { static_cast<void>(time); }
    virtual void Exit() { }
    virtual void SetPause(bool pause) { static_cast<void>(pause); }

protected:
    IStateController* m_StateController = nullptr;
};

} // namespace Corvane
