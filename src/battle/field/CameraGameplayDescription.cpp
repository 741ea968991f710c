#include "battle/field/CameraGameplayDescription.h"

namespace Corvane {

namespace {

float AspectOf(const eng::Camera& camera)
{
    return 1 / std::max(camera.aspect(), 0.001f);
}

} // namespace

void CameraGameplayDescription::Initialize(ESpecialGameMode mode)
{
    m_Aspect = 0;
    if (mode == ESpecialGameMode::ArenaElite) {
        m_Aspect = AspectOf(*m_Camera);
        m_Camera->setSize(GetArenaEliteCameraSize(m_Aspect));
        return;
    }
    const auto found = std::ranges::find(m_FieldTypeCameras, mode, &FieldTypeCamera::FieldType);
    if (found != m_FieldTypeCameras.end())
        m_Camera->setSize(found->Size);
    else if (!m_FieldTypeCameras.empty())
        m_Camera->setSize(m_FieldTypeCameras.front().Size);
}

void CameraGameplayDescription::update()
{
    if (m_Aspect > 0 && m_Aspect != AspectOf(*m_Camera))
        Initialize(ESpecialGameMode::ArenaElite);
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
