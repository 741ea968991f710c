/*
 * Runs one state at a time and lets the old one exit before the new one enters. Start prepares all
 * states before it enters the first, and Next wraps round from the last to the first.
 */
#include "battle/agents/enemies/EnemyStateMachine.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <string>

namespace Corvane {

void EnemyStateMachine::Start()
{
    for (const auto& state : m_States)
        state->Start();
    SwitchTo(*m_States.front());
}

void EnemyStateMachine::Switch(EnemyStateKind kind)
{
    if (EnemyState* state = m_ByKind[static_cast<size_t>(kind)])
        SwitchTo(*state);
    else
        eng::logError("An enemy lacks its state " + std::to_string(static_cast<int>(kind)));
}

void EnemyStateMachine::Next()
{
    const auto current = std::ranges::find(m_States, m_Current, &std::unique_ptr<EnemyState>::get);
    SwitchTo(current + 1 < m_States.end() ? **(current + 1) : *m_States.front());
}

void EnemyStateMachine::SwitchTo(EnemyState& state)
{
    if (m_Current)
        m_Current->Exit();
    // Set before Enter, so a state that switches again while it enters is itself exited properly.
    m_Current = &state;
    state.Enter();
}

} // namespace Corvane
