#include "battle/field/CameraGameplayDescription.h"

namespace Corvane {

namespace {

float AspectOf(const eng::Camera& camera)
{
    return 1 / std::max(camera.aspect(), 0.001f);
}

} // namespace

void CameraGameplayDescription::created()
{
    m_Place = object().position();
}

void CameraGameplayDescription::Initialize(ESpecialGameMode mode)
{
    m_Mode = mode;
    Fit();
}

void CameraGameplayDescription::update()
{
    if (m_Aspect != AspectOf(*m_Camera))
        Fit();
}

void CameraGameplayDescription::Fit()
{
    m_Aspect = AspectOf(*m_Camera);
    const float usual
        = m_Mode == ESpecialGameMode::ArenaElite ? GetArenaEliteCameraSize(m_Aspect) : SizeOfMode();
    const float size = std::max(usual, m_HalfWidth * m_Aspect);
    m_Camera->setSize(size);
    object().setPosition(m_Place + object().up() * (size - usual)); // the wall stays at the lower edge
}

float CameraGameplayDescription::SizeOfMode() const
{
    const auto found = std::ranges::find(m_FieldTypeCameras, m_Mode, &FieldTypeCamera::FieldType);
    if (found != m_FieldTypeCameras.end())
        return found->Size;
    return m_FieldTypeCameras.empty() ? m_Camera->size() : m_FieldTypeCameras.front().Size;
}

float CameraGameplayDescription::GetArenaEliteCameraSize(float aspect)
{
    struct Entry {
        float Aspect, Size;
    };
    static constexpr Entry Sizes[] = {{0.75f, 22}, {16 / 9.f, 21}, {20 / 9.f, 25}, {22 / 9.f, 27}};
    if (aspect <= Sizes[0].Aspect)
        return Sizes[0].Size;
    for (size_t i = 1; i < std::size(Sizes); ++i) {
        const Entry &low = Sizes[i - 1], &high = Sizes[i];
        if (aspect <= high.Aspect)
            return eng::mix(low.Size, high.Size, (aspect - low.Aspect) / (high.Aspect - low.Aspect));
    }
    return std::end(Sizes)[-1].Size;
}

} // namespace Corvane
