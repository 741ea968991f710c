#pragma once

#include "battle/agents/enemies/SpecialEnemySettings.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"

namespace Corvane {

/// Lets the enemies' leader speak in battle.
class EnemyLeaderService final : public IInitializeWithContext {
public:
    void Initialize(IContext& context) override;

    void Emit(const SettingsID<EnemyLeaderReactionSetting>& reaction); // an empty one says nothing
    eng::Notice<const EnemyLeaderReactionSetting&> Reacts;

private:
    void OnBossAnnounced();
    const EnemyLeaderReactionSettingCollection* m_Reactions = nullptr;
};

} // namespace Corvane
