#include "framework/StateMachineController.h"

#include "core/ICrashService.h"
#include "core/pools/CollectionsCache.h"
#include "engine/tasks/Gather.h"

namespace Corvane {

/// A locator from the machine's store, filled for one call and given back empty.
class StateMachineController::Delivery {
public:
    Delivery(StateMachineController& machine, std::initializer_list<Locatable*> data)
        : m_Machine(machine)
    {
        if (m_Machine.m_DataCache.empty()) {
            m_Locator = std::make_unique<RuntimeDataDelivery>();
        } else {
            m_Locator = std::move(m_Machine.m_DataCache.back());
            m_Machine.m_DataCache.pop_back();
        }
        for (Locatable* object : data)
            if (object)
                m_Locator->Register(*object);
    }
    ~Delivery()
    {
        m_Locator->UnregisterAll();
        m_Machine.m_DataCache.push_back(std::move(m_Locator));
    }
    Delivery(const Delivery&) = delete;
    Delivery& operator=(const Delivery&) = delete;
    const DependencyLocator& operator*() const { return *m_Locator; }

private:
    StateMachineController& m_Machine;
    std::unique_ptr<RuntimeDataDelivery> m_Locator;
};

StateMachineController::StateMachineController(IContext& context, std::string id)
    : m_Context(context)
    , m_CrashService(context.Services().Get<ICrashService>())
    , m_Id(std::move(id))
{
}

StateMachineController::~StateMachineController() = default;

eng::Task<> StateMachineController::Initialize(std::vector<std::unique_ptr<BaseState>> states)
{
    m_CurrentState = nullptr;
    m_StateLocator.UnregisterAll();
    m_Listeners.clear();
    m_States = std::move(states);
    ScratchList<eng::Task<>> running(m_States.size());
    for (const auto& state : m_States) {
        m_StateLocator.Register(*state);
        running->push_back(state->Initialize(m_Context, *this));
    }
    co_await eng::allIn(*running);
}

void StateMachineController::DeInitialize()
{
    for (const auto& state : m_States)
        state->OnDeInitialize();
    m_StateLocator.UnregisterAll();
    m_CurrentState = nullptr;
    m_States.clear();
    m_Listeners.clear();
}

void StateMachineController::Start(std::initializer_list<Locatable*> data)
{
    const Delivery delivery(*this, data);
    for (const auto& state : m_States)
        state->Start(*delivery);
    if (!m_States.empty())
        SwitchToState(*m_States.front(), *delivery);
}

void StateMachineController::Finish()
{
    for (const auto& state : m_States)
        state->Finish();
    m_CurrentState = nullptr;
}

void StateMachineController::Update(float time)
{
    if (m_CurrentState)
        m_CurrentState->Update(time);
}

void StateMachineController::AddListener(IStateMachineListener& listener)
{
    if (std::find(m_Listeners.begin(), m_Listeners.end(), &listener) == m_Listeners.end())
        m_Listeners.push_back(&listener);
}

void StateMachineController::RemoveListener(IStateMachineListener& listener)
{
    std::erase(m_Listeners, &listener);
}

BaseState* StateMachineController::NextState(std::initializer_list<Locatable*> data)
{
    if (m_States.empty())
        return nullptr;
    const Delivery delivery(*this, data);
    const auto current = std::find_if(m_States.begin(), m_States.end(),
        [this](const auto& state) { return state.get() == m_CurrentState; });
    const auto next = current == m_States.end() || std::next(current) == m_States.end() ? m_States.begin()
                                                                                        : std::next(current);
    SwitchToState(**next, *delivery);
    return m_CurrentState;
}

BaseState* StateMachineController::SwitchTo(
    BaseState* state, const std::type_info& asked, std::initializer_list<Locatable*> data)
{
    if (!state) {
        ReportMissing(asked);
        return m_CurrentState;
    }
    const Delivery delivery(*this, data);
    SwitchToState(*state, *delivery);
    return m_CurrentState;
}

void StateMachineController::SwitchToState(BaseState& state, const DependencyLocator& dataDelivery)
{
    if (&state == m_CurrentState) {
        Report(FailureOf(
            "StateController: SwitchToState: You can't switch to same state!!! " + eng::className(state)));
        return;
    }
    try {
        BaseState* previous = m_CurrentState;
        if (previous)
            previous->Exit();
        m_CurrentState = &state;
        state.SetPause(false);
        state.Enter(dataDelivery);
        for (size_t i = 0; i < m_Listeners.size(); ++i)
            m_Listeners[i]->Changed(previous, &state);
    } catch (...) {
        Report(std::current_exception());
    }
}

void StateMachineController::ReportMissing(const std::type_info& asked)
{
    Report(FailureOf("Missing state " + eng::className(asked)));
}

void StateMachineController::Report(const std::exception_ptr& failure) const
{
    if (m_CrashService)
        m_CrashService->LogException(failure, m_Id);
    else
        eng::logException(failure);
}

} // namespace Corvane
