#pragma once

#include "cards/BaseUnitSetting.h"
#include "engine/assets/AssetRef.h"
#include "engine/render/ModelRenderer.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// Where a unit stands behind its page: heroes and weapons alive, traps as they wait for enemies.
class UnitStage final : public eng::Component {
    DESCRIBED(UnitStage, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_HeroPlace);
    FIELD(eng::Handle<eng::Object>, m_WeaponPlace);
    FIELD(eng::Handle<eng::ModelRenderer>, m_Trap);

public:
    eng::Task<> Show(UnitSettingId unit);

private:
    UnitSettingId m_Shown;
    eng::Handle<eng::Object> m_Living;
};

} // namespace Corvane
