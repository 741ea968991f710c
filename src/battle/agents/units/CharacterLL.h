#pragma once

#include "engine/motion/Animator.h"
#include "engine/tasks/Task.h"

namespace Corvane {

class CharacterSetting;

/// A character who can hold a weapon, instead of standing beside it. His model is on the same object.
class CharacterLL final : public eng::Component {
    DESCRIBED(CharacterLL, eng::Component)
    FIELD(eng::Handle<eng::Animator>, m_Animator);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_WeaponSlots); // where weapons hang in his hands
    FIELD(std::vector<std::string>, m_LaidDown); // joints of what he holds otherwise

public:
    /// He holds it at once, and moves as his setting says for that slot as soon as those clips are loaded.
    eng::Task<> TakeWeapon(eng::Object& weapon, size_t slot, const CharacterSetting& character);
};

} // namespace Corvane
