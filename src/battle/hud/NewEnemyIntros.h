#pragma once

#include "battle/BattleIds.h"
#include "battle/hud/SeenEnemyData.h"

namespace Corvane {

/// Introduces the kinds of enemies that the player sees for the first time ever, one after the other. Of
/// those that come meanwhile only the last one waits, and makes the present one shorter.
class NewEnemyIntros {
public:
    void Start(std::vector<EnemySettingId> kinds); // a run: whom it introduces
    void EnemySpawned(const EnemySettingId& enemy);
    void Update(float time); // seconds
    void Close(); // the player has read enough

    static constexpr float ShortestTime = 5, LongestTime = 10; // seconds, as the next
    static constexpr float CloseTime = 0.2f;
    enum class State { Hidden, Showing, Closing };
    State GetState() const { return m_State; }
    const EnemySettingId& GetEnemy() const { return m_Shown; } // while it isn't hidden

private:
    void Show(const EnemySettingId& enemy);

    std::vector<EnemySettingId> m_Kinds;
    SeenEnemyData m_Seen;
    State m_State = State::Hidden;
    EnemySettingId m_Shown, m_Next; // the next one may be empty
    float m_Time = 0; // in this state
};

} // namespace Corvane
