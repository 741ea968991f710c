/*
 * Holds the data that some special enemies need beyond the common settings, and what the enemy's
 * leader says. The channeler and the teleporter cast their setting to the type here when an
 * instance is made and throw if it is another.
 */
#pragma once

#include "battle/agents/enemies/BaseEnemySetting.h"

namespace Corvane {

class OrbChannelerEnemySetting final : public BaseEnemySetting {
    DESCRIBED(OrbChannelerEnemySetting, BaseEnemySetting)
public:
    FIELD(eng::AssetAddress, m_BeamEmitterTemplate);
    // May be empty; slow devices then use the normal template.
    FIELD(eng::AssetAddress, m_BeamEmitterTemplateLow); // for slow devices
};

// One row of the teleporter's table: how far it carries this kind of enemy.
struct EnemyDistanceInfo {
    DESCRIBED(EnemyDistanceInfo)
    FIELD(Corvane::EnemySettingId, EnemyId);
    FIELD(int, Distance) = 0;
};

/// Carries enemies near it forward.
class TeleporterEnemySetting final : public BaseEnemySetting {
    DESCRIBED(TeleporterEnemySetting, BaseEnemySetting)
public:
    FIELD(float, TeleportRadius) = 0;
    FIELD(float, TeleportCooldown) = 0; // seconds
    FIELD(std::vector<EnemyDistanceInfo>, TeleportDistancePerEnemy);

    // The first row for the enemy counts, so a second one for the same kind has no effect. A kind
    // without a row gets 0, which the teleporter takes as not to be carried.
    int GetTeleportDistance(const EnemySettingId& enemy) const
    {
        for (const EnemyDistanceInfo& info : TeleportDistancePerEnemy)
            if (info.EnemyId == enemy)
                return info.Distance;
        return 0;
    }
};

/// What the enemy's leader says during a battle.
class EnemyLeaderReactionSetting final : public SettingObject {
    DESCRIBED(EnemyLeaderReactionSetting, SettingObject)
public:
    FIELD(LocalizedTermId, Text);
    FIELD(float, ShowForXSeconds) = 3;
};

class EnemyLeaderReactionSettingCollection final : public SettingsCollection<EnemyLeaderReactionSetting> {
    DESCRIBED(EnemyLeaderReactionSettingCollection, SettingsCollection<EnemyLeaderReactionSetting>)
public:
    FIELD(SettingsID<EnemyLeaderReactionSetting>, BossEnemyLeaderReaction);
};

} // namespace Corvane
