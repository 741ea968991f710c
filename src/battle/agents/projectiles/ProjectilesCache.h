#pragma once

#include "battle/BattleIds.h"
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/pools/TemplateCache.h"

namespace Corvane {

class ProjectilesCache final : public TemplateCache<AttackActionSettingId, ProjectileBase> {
public:
    void InitializeCache(IContext& context);
    /// With those of all attacks that it can set off.
    eng::Task<> AllocateProjectile(AttackActionSettingId attack);

private:
    /// As the player's character shoots it.
    const eng::AssetAddress& GetProjectileTemplate(const ProjectileAttackActionSetting& setting) const;
    void OnNewInstance(const AttackActionSettingId& attack, ProjectileBase& newInstance) override;

    IContext* m_Context = nullptr;
    bool m_IsSlowDevice = false;
};

} // namespace Corvane
