#include "castle/map/StoryMapField.h"

namespace Corvane {

eng::Vec2 StoryMapField::PlaceOf(int entry) const
{
    const int page = static_cast<int>(std::floor(static_cast<float>(entry) / static_cast<float>(PageSize())));
    const eng::Vec2 place = m_Places[static_cast<size_t>(entry - page * PageSize())];
    return place + eng::Vec2(0, static_cast<float>(page) * m_PageLength);
}

eng::Vec3 StoryMapField::PlaceOf(float entry, float scroll) const
{
    const float before = std::floor(entry), t = entry - before;
    const int first = static_cast<int>(before);
    const eng::Vec2 a = PlaceOf(first - 1), b = PlaceOf(first), c = PlaceOf(first + 1),
                    d = PlaceOf(first + 2);
    const eng::Vec2 place = 0.5f
        * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t
            + (3.f * b - a - 3.f * c + d) * t * t * t);
    return {place.x, 0, place.y - scroll};
}

float StoryMapField::ScrollAt(float entry, int entryCount) const
{
    const float pages
        = std::ceil(static_cast<float>(std::max(entryCount, 1)) / static_cast<float>(PageSize()));
    return std::clamp(PlaceOf(entry, 0).z - m_Middle, 0.f, (pages - 1) * m_PageLength);
}

void StoryMapField::Scroll(float scroll)
{
    const int first = static_cast<int>(std::floor(scroll / m_PageLength));
    for (int page = first; page < first + static_cast<int>(m_Pages.size()); ++page)
        m_Pages[static_cast<size_t>(page) % m_Pages.size()]->setLocalPosition(
            {0, 0, static_cast<float>(page) * m_PageLength - scroll});
}

void StoryMapField::PlaceCommander(int entry, float scroll)
{
    m_Commander->setLocalPosition(PlaceOf(static_cast<float>(entry), scroll) + m_CommanderPlace);
}

} // namespace Corvane
