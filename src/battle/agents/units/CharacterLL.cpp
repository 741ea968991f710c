/*
 * Hangs a weapon on a character, hides the joints listed in m_LaidDown, and swaps his idle and
 * fire clips for those of the slot, if it has any.
 */
#include "battle/agents/units/CharacterLL.h"

#include "cards/CharacterSetting.h"
#include "engine/assets/Asset.h"
#include "engine/render/ModelRenderer.h"

namespace Corvane {

using eng::Clip;

eng::Task<> CharacterLL::TakeWeapon(eng::Object& weapon, size_t slot, const CharacterSetting& character)
{
    weapon.setParent(m_WeaponSlots.at(slot).get(), eng::KeepPlace::Local);
    if (auto* body = object().get<eng::ModelRenderer>())
        for (const std::string& thing : m_LaidDown)
            body->showJoint(body->joint(thing), false);
    if (slot >= character.m_AnimsPerWeapon.size())
        co_return;
    const AnimSetLL& clips = character.m_AnimsPerWeapon[slot];
    const eng::Asset<Clip> idle = co_await eng::load<Clip>(clips.Idle, eng::life(*this));
    const eng::Asset<Clip> fire = co_await eng::load<Clip>(clips.Fire, eng::life(*this));
    // Both clips are loaded before either is replaced, so he never stands with the new one and
    // fires with the old.
    m_Animator->replaceClip(character.m_DefaultIdleAnimName, idle.reference());
    m_Animator->replaceClip(character.m_DefaultFireAnimName, fire.reference());
}

} // namespace Corvane
