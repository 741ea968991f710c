#pragma once

#include "battle/agents/enemies/EnemyBase.h"
#include "engine/render/ModelRenderer.h"

namespace Corvane {

class ProjectileBase;
class ProjectileManager;

/// An enemy that fights the wall from afar.
class ShootingEnemy : public EnemyBase {
    DESCRIBED(ShootingEnemy, EnemyBase)
    FIELD(eng::Handle<eng::ModelRenderer>, m_Model); // whose joint "hold" is the next shot; may be none

public:
    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override;

protected:
    struct Aim {
        eng::Vec3 From, To;
    };
    enum class Decoys { Heed, Ignore };
    /// From its attack point straight to the wall, or to the decoy that stands there. At the height where
    /// shots fly.
    Aim AimAtWall(Decoys decoys = Decoys::Heed) const;
    ProjectileBase* Shoot(const Aim& aim); // none: it has nothing to shoot
    void ShowShotInHand(bool isShown);
    eng::ModelRenderer* Model() const { return m_Model.get(); }

private:
    ProjectileManager* m_ProjectileManager = nullptr;
};

} // namespace Corvane
