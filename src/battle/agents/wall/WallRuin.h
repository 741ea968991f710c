#pragma once

#include "battle/agents/wall/WallDefendedBaseData.h"

namespace Corvane {

class BattleEffects;
class GameplayCommonSetting;

/// Breaks a wall stage by stage as it loses health, and lets it stand again when it is healed.
class WallRuin {
public:
    void Begin(WallDefendedBaseData* body); // whole

    int SetHealth(float health); // a share of the most; answers how many stages stand again
    /// In every frame: stages fall one after the other.
    void OnUpdate(const BattleEffects& effects, const GameplayCommonSetting& common);

    int GetBrokenStages() const { return static_cast<int>(m_NextToFall) - 1; } // that have been seen to break
    void Flash(eng::Colour colour); // of all that it is built of

private:
    eng::Handle<WallDefendedBaseData> m_Body;
    size_t m_WallNextStage = 1; // those before it are broken
    size_t m_NextToFall = 1; // those before it have been seen to break
    std::vector<std::shared_ptr<eng::Material>> m_Materials; // its own copies
};

} // namespace Corvane
