#pragma once

#include "framework/BaseState.h"
#include "framework/Context.h"

#include <memory>
#include <string>
#include <vector>

namespace Corvane {

class ICrashService;

class IStateMachineListener {
public:
    virtual void Changed(BaseState* previous, BaseState* current) = 0;

protected:
    ~IStateMachineListener() = default;
};

/// Moves between states that are found by their class. Refusals and failures are reported, not thrown: the
/// machine stays usable.
class StateMachineController final : public IStateController {
public:
    StateMachineController(IContext& context, std::string id);
    ~StateMachineController();

    eng::Task<> Initialize(std::vector<std::unique_ptr<BaseState>> states);
    void DeInitialize();
    void Start(std::initializer_list<Locatable*> data = {}); // enters the first state
    void Finish();
    void Update(float time);
    void AddListener(IStateMachineListener& listener); // after Initialize, which forgets them
    void RemoveListener(IStateMachineListener& listener);

    BaseState* NextState(std::initializer_list<Locatable*> data = {}) override;
    BaseState* CurrentState() const { return m_CurrentState; }

private:
    class Delivery;
    const DependencyLocator& States() const override { return m_StateLocator; }
    BaseState* SwitchTo(
        BaseState* state, const std::type_info& asked, std::initializer_list<Locatable*> data) override;
    void ReportMissing(const std::type_info& asked) override;
    void SwitchToState(BaseState& state, const DependencyLocator& dataDelivery);
    void Report(const std::exception_ptr& failure) const;

    IContext& m_Context;
    ICrashService* m_CrashService;
    std::vector<std::unique_ptr<BaseState>> m_States;
    DependencyLocator m_StateLocator;
    std::vector<std::unique_ptr<RuntimeDataDelivery>> m_DataCache;
    BaseState* m_CurrentState = nullptr;
    std::string m_Id;
    std::vector<IStateMachineListener*> m_Listeners;
};

} // namespace Corvane
