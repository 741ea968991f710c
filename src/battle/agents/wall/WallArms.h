#pragma once

#include "battle/agents/features/BaseAttackFeature.h"
#include "battle/agents/wall/WallArmsSetup.h"
#include "battle/agents/wall/WallWeapon.h"
#include "engine/assets/Asset.h"

namespace Corvane {

/// All that strikes from the wall by itself, in one run.
class WallArms {
public:
    /// `weapons` is where they stand, `character` where the feature's attacks begin.
    static eng::Task<std::unique_ptr<WallArms>> Load(WallArmsSetup setup, IContext& context,
        GameAttackActionAgent& wall, eng::Handle<eng::Object> weapons, eng::Vec3 character);
    WallArms() = default;
    WallArms(const WallArms&) = delete;
    WallArms& operator=(const WallArms&) = delete;
    ~WallArms();
    void MoveTo(const eng::Handle<eng::Object>& weapons); // another wall's; none: they go with theirs
    void OnUpdate(float time);
    const WallWeapon* FirstWeapon() const { return m_Weapons.empty() ? nullptr : m_Weapons.front().get(); }

private:
    eng::Asset<eng::Object> m_Template;
    std::vector<eng::Handle<WallWeapon>> m_Weapons;
    std::unique_ptr<BaseAttackFeature> m_Feature; // may be none
};

} // namespace Corvane
