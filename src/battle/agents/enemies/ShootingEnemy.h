#pragma once

#include "battle/agents/enemies/EnemyBase.h"
#include "engine/render/ModelRenderer.h"

namespace Corvane {

class ProjectileBase;

/// An enemy that fights the wall from afar.
class ShootingEnemy : public EnemyBase {
    DESCRIBED(ShootingEnemy, EnemyBase)
    FIELD(eng::Handle<eng::ModelRenderer>, m_Model); // whose joint "hold" is the next shot; may be none

protected:
    struct Way {
        eng::Vec3 From, To;
    };
    enum class Decoys { Heed, Ignore };
    /// From its attack point straight to the wall, or to the decoy that stands there. At the height where
    /// shots fly.
    Way WayToWall(Decoys decoys = Decoys::Heed) const;
    ProjectileBase* Shoot(const Way& way); // none: it has nothing to shoot
    void ShowShotInHand(bool isShown);
    eng::ModelRenderer* Model() const { return m_Model.get(); }
};

} // namespace Corvane
