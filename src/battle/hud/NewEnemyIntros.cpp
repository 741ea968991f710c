/*
 * Steps from Hidden to Showing to Closing, and then back to Hidden or on to the waiting enemy.
 * Update drives this with m_Time, which starts at zero in each shown or closing phase. Start has
 * to come first, as it loads the list of seen enemies that EnemySpawned checks and extends.
 */
#include "battle/hud/NewEnemyIntros.h"

namespace Corvane {

void NewEnemyIntros::Start(std::vector<EnemySettingId> kinds)
{
    m_Kinds = std::move(kinds);
    m_Seen = SeenEnemyData::Load();
    m_State = State::Hidden;
    m_Next = {};
}

void NewEnemyIntros::EnemySpawned(const EnemySettingId& enemy)
{
    if (std::ranges::find(m_Kinds, enemy) == m_Kinds.end() || m_Seen.IsSeen(enemy.GetGuid()))
        return;
    // Marked even if it has to wait, so a kind that another replaces in m_Next isn't introduced
    // later either.
    m_Seen.MarkSeen(enemy.GetGuid());
    if (m_State == State::Hidden)
        Show(enemy);
    else
        m_Next = enemy;
}

void NewEnemyIntros::Show(const EnemySettingId& enemy)
{
    m_Shown = enemy;
    m_Next = {};
    m_State = State::Showing;
    m_Time = 0;
}

void NewEnemyIntros::Update(float time)
{
    m_Time += time;
    // If one comes at second 7, the present one closes at the next update, being past 5 already.
    if (m_State == State::Showing && m_Time >= (m_Next.IsEmpty() ? LongestTime : ShortestTime)) {
        Close();
    } else if (m_State == State::Closing && m_Time >= CloseTime) {
        if (m_Next.IsEmpty())
            m_State = State::Hidden;
        else
            Show(EnemySettingId(m_Next));
    }
}

void NewEnemyIntros::Close()
{
    if (m_State != State::Showing)
        return;
    m_State = State::Closing;
    m_Time = 0;
}

} // namespace Corvane
