#include "battle/agents/units/WeaponManualInput.h"

#include "battle/field/FieldDescription.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/tasks/Time.h"

namespace Corvane {

using eng::Vec3;

namespace {

/// The one that shows the field: the lowest.
const eng::Camera* FieldCamera()
{
    const auto cameras = eng::Camera::running();
    return cameras.empty() ? nullptr : cameras.front();
}

} // namespace

void WeaponManualInput::Initialize(
    const FieldDescription& field, eng::Object& weapon, const eng::Object& muzzle)
{
    m_FieldDescription = &field;
    m_Weapon = &weapon;
    m_Muzzle = &muzzle;
}

std::optional<Vec3> WeaponManualInput::GetPositionOnField() const
{
    const eng::Camera* camera = FieldCamera();
    const eng::Vec2 pointer = eng::Input::current().position();
    if (!camera || !camera->pixelRect().contains(pointer))
        return {};
    return camera->screenRay(pointer).atHeight(m_FieldDescription->GetNormalShootingPlanePosition().y);
}

std::optional<float> WeaponManualInput::HandleInput()
{
    const eng::Input& input = eng::Input::current();
    const int64_t frame = eng::Time::current().frame();
    const bool hasSeenAll = frame - std::exchange(m_LastFrame, frame) <= 1; // else the battle stood still
    if (input.wasPressed() || !hasSeenAll)
        m_IsAiming = false;
    const std::optional<Vec3> pointer = GetPositionOnField();
    if (!input.isPressed() || !pointer) {
        m_IsAiming = false;
    } else if (!m_IsAiming && !input.isOverUI(input.pointer())) {
        m_IsAiming = true;
        m_Origin.reset();
    }
    return m_IsAiming ? std::optional(AimAt(*pointer)) : std::nullopt;
}

float WeaponManualInput::YawTo(Vec3 point) const
{
    // The muzzle may lie beside the pivot: its line shall pass through the point.
    const Vec3 way = point - m_Weapon->position();
    const float side = m_Weapon->toLocal(m_Muzzle->position()).x * m_Weapon->scale().x;
    const float distance = std::max(std::hypot(way.x, way.z), std::abs(side));
    const float correction = distance > 0 ? std::asin(side / distance) : 0;
    return eng::toDegrees(std::atan2(way.x, way.z) - correction);
}

float WeaponManualInput::AimAt(Vec3 pointer)
{
    constexpr float NearWeapon = 1; // units before it: closer than that its direction would jump
    constexpr float DegreesPerSquareUnit = 5; // small drags aim finely, long ones turn fast
    const Vec3 way = pointer - m_Weapon->position();
    constexpr float FarDrag = 15; // units: in the middle of the field
    m_Distance = way.z > NearWeapon ? std::hypot(way.x, way.z) : FarDrag;
    if (way.z > NearWeapon) {
        m_Origin.reset();
        return YawTo(pointer);
    }
    if (!m_Origin)
        m_Origin = Origin{pointer.x, std::remainder(m_Weapon->angles().y, 360.f)};
    const float drag = pointer.x - m_Origin->X;
    return m_Origin->Yaw + DegreesPerSquareUnit * drag * std::abs(drag);
}

} // namespace Corvane
