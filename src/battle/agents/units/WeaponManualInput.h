#pragma once

#include "engine/base/Values.h"
#include "engine/objects/Object.h"

#include <optional>

namespace Corvane {

class FieldDescription;

/// Turns the player's drags over the field into where the weapon aims: at the finger, or near the weapon as
/// far as the finger moves to the side.
class WeaponManualInput {
public:
    void Initialize(const FieldDescription& field, eng::Object& weapon, const eng::Object& muzzle);

    /// In every frame. Degrees from straight ahead, while the player aims.
    std::optional<float> HandleInput();
    float Distance() const { return m_Distance; } // units from the weapon to where the player points
    /// In which direction the weapon's shots pass through that point; degrees from straight ahead.
    float YawTo(eng::Vec3 point) const;

private:
    /// Where the pointer lies at the height where shots fly; none outside of the picture of the field.
    std::optional<eng::Vec3> GetPositionOnField() const;
    float AimAt(eng::Vec3 pointer);

    const FieldDescription* m_FieldDescription = nullptr;
    eng::Object* m_Weapon = nullptr;
    const eng::Object* m_Muzzle = nullptr;
    bool m_IsAiming = false; // with a press that belongs to no control
    int64_t m_LastFrame = 0; // that it has seen
    struct Origin {
        float X, Yaw;
    };
    std::optional<Origin> m_Origin; // of a drag near the weapon
    float m_Distance = 0;
};

} // namespace Corvane
