#include "castle/map/StoryMapField.h"

namespace Corvane {

int StoryMapField::PageOf(int entry) const
{
    return static_cast<int>(std::floor(static_cast<double>(entry) / static_cast<double>(m_Places.size())));
}

eng::Vec2 StoryMapField::OnRoad(int entry, int page) const
{
    const int place = entry - page * static_cast<int>(m_Places.size());
    const eng::Vec2 shift(0, static_cast<float>(page) * m_PageLength);
    if (place < 0)
        return m_Entrance + shift;
    return (PageOf(entry) > page ? m_Exit : m_Places[static_cast<size_t>(place)]) + shift;
}

eng::Vec3 StoryMapField::PlaceOf(float entry, float scroll) const
{
    const float before = std::floor(entry), t = entry - before;
    const int first = static_cast<int>(before), page = PageOf(first), nextPage = PageOf(first + 1);
    const eng::Vec2 a = OnRoad(first - 1, page), b = OnRoad(first, page), c = OnRoad(first + 1, nextPage),
                    d = OnRoad(first + 2, nextPage);
    const eng::Vec2 place = 0.5f
        * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t
            + (3.f * b - a - 3.f * c + d) * t * t * t);
    return {place.x, 0, place.y - scroll};
}

float StoryMapField::ScrollAt(float entry, int entryCount) const
{
    const auto lastPage = static_cast<float>(PageOf(std::max(entryCount, 1) - 1));
    return std::clamp(PlaceOf(entry, 0).z - m_Middle, 0.f, lastPage * m_PageLength);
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
