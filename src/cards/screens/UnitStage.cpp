#include "cards/screens/UnitStage.h"

#include "engine/assets/Asset.h"

namespace Corvane {

eng::Task<> UnitStage::Show(UnitSettingId unit)
{
    m_Shown = unit;
    const auto visual = co_await eng::load<eng::Object>(unit->VisualTemplate, eng::life(*this));
    if (!(m_Shown == unit))
        co_return; // it's somebody else's turn meanwhile
    if (m_Living)
        eng::destroy(m_Living.get());
    const auto* body = visual->below<eng::ModelRenderer>(eng::Inactive::Include);
    const bool isTrap = unit->m_CardType == UnitCardType::Trap && body;
    m_Trap->object().setActive(isTrap);
    if (isTrap) // their own templates belong to a battle
        m_Trap->setModel(body->shareModel());
    else
        m_Living = &eng::copy(*visual, unit->CanEquip() ? m_WeaponPlace.get() : m_HeroPlace.get());
}

} // namespace Corvane
