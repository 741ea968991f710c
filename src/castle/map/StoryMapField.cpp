#include "castle/map/StoryMapField.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NeededMembers<StoryMapLand> Needed{"m_Places"};

} // namespace

eng::Task<> StoryMapField::LoadLands(std::vector<StoryActSettingId> acts)
{
    const eng::CancelToken life = eng::life(*this);
    for (const StoryActSettingId& act : acts)
        if (!m_Lands.contains(act)) {
            auto land = co_await eng::load<StoryMapLand>(act->MapTemplate, life);
            for (const std::string& mistake : MistakesOf(*land)) // else its road would never end
                throw eng::Error(eng::ErrorKind::InvalidData, act->MapTemplate.text() + " " + mistake);
            m_Lands.insert_or_assign(act, std::move(land));
        }
}

eng::Object& StoryMapField::EnemyFlagRoot(const StoryActSettingId& act)
{
    Lands& copies = m_Copies[m_Lands.at(act).get()];
    return copies.empty() ? NextPage(*m_Lands.at(act))->EnemyFlagRoot() : copies.front()->EnemyFlagRoot();
}

eng::Handle<StoryMapLand> StoryMapField::NextPage(const StoryMapLand& land)
{
    Lands& copies = m_Copies[&land];
    for (const eng::Handle<StoryMapLand>& copy : copies)
        if (m_Pages.empty() || m_Pages.back() != copy)
            return copy;
    return copies.emplace_back(&eng::copy(land, m_LandRoot.get()));
}

void StoryMapField::SetEntries(const std::vector<StoryActPair>& entries)
{
    m_Pages.clear();
    m_Spots.clear();
    StoryActSettingId act;
    int firstPage = 0, stage = 0;
    for (const StoryActPair& entry : entries) {
        const StoryMapLand& land = *m_Lands.at(entry.StoryActSettingId);
        const int room = land.StageCount();
        if (!(entry.StoryActSettingId == act)) {
            act = entry.StoryActSettingId;
            firstPage = static_cast<int>(m_Pages.size());
            stage = 0;
            for (int from = 0; from == 0 || from < static_cast<int>(act->Stages.size()); from += room)
                m_Pages.push_back(NextPage(land));
        }
        const int page = entry.IsActShown() ? 0 : stage / room;
        const eng::Vec2 folded = land.FoldedPlace() - eng::Vec2(0, static_cast<float>(page) * m_PageLength);
        m_Spots.push_back(
            {firstPage + page, entry.IsActShown() ? folded : land.PlaceOf(stage % room), folded, act});
        ++stage;
    }
}

void StoryMapField::Spread(const StoryActSettingId& act, float spread)
{
    m_Folding = act;
    m_Spread = spread;
}

eng::Vec2 StoryMapField::PlaceOn(const Spot& spot) const
{
    return spot.Act == m_Folding ? glm::mix(spot.FoldedPlace, spot.Place, m_Spread) : spot.Place;
}

eng::Vec2 StoryMapField::OnRoad(int entry, int page) const
{
    const eng::Vec2 shift(0, static_cast<float>(page) * m_PageLength);
    const StoryMapLand& land = *m_Pages[static_cast<size_t>(page)];
    if (entry < 0
        || (entry < static_cast<int>(m_Spots.size()) && m_Spots[static_cast<size_t>(entry)].Page < page))
        return land.Entrance() + shift;
    if (entry >= static_cast<int>(m_Spots.size()) || m_Spots[static_cast<size_t>(entry)].Page > page)
        return land.Exit() + shift;
    return PlaceOn(m_Spots[static_cast<size_t>(entry)]) + shift;
}

eng::Vec3 StoryMapField::PlaceOf(float entry, float scroll) const
{
    const int last = static_cast<int>(m_Spots.size()) - 1;
    const float before = std::floor(entry), t = entry - before;
    const int first = static_cast<int>(before);
    const auto pageOf = [&](int i) { return m_Spots[static_cast<size_t>(std::clamp(i, 0, last))].Page; };
    const int page = pageOf(first), nextPage = pageOf(first + 1);
    const eng::Vec2 a = OnRoad(first - 1, page), b = OnRoad(first, page), c = OnRoad(first + 1, nextPage),
                    d = OnRoad(first + 2, nextPage);
    const eng::Vec2 place = 0.5f
        * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t
            + (3.f * b - a - 3.f * c + d) * t * t * t);
    return {place.x, 0, place.y - scroll};
}

float StoryMapField::ScrollAt(float entry) const
{
    const auto lastPage = static_cast<float>(m_Pages.size()) - 1;
    return std::clamp(PlaceOf(entry, 0).z - m_Middle, 0.f, lastPage * m_PageLength);
}

void StoryMapField::Scroll(float scroll)
{
    const int first = static_cast<int>(std::floor(scroll / m_PageLength));
    const int end = std::min(first + 2, static_cast<int>(m_Pages.size()));
    for (const auto& [land, copies] : m_Copies)
        for (const eng::Handle<StoryMapLand>& copy : copies)
            copy->object().setActive(
                std::find(m_Pages.begin() + first, m_Pages.begin() + end, copy) != m_Pages.begin() + end);
    for (int page = first; page < end; ++page)
        m_Pages[static_cast<size_t>(page)]->object().setLocalPosition(
            {0, 0, static_cast<float>(page) * m_PageLength - scroll});
}

void StoryMapField::PlaceCommander(int entry, float scroll)
{
    const auto middle = static_cast<float>(entry);
    const eng::Vec3 here = PlaceOf(middle, scroll), left = here + m_CommanderPlace,
                    right = here + m_CommanderPlace * eng::Vec3(-1, 1, 1);
    const auto roomAt = [&](eng::Vec3 place) { // between him and the road, whose stones would cover him
        float nearest = std::numeric_limits<float>::max();
        for (const float along : {-1.f, -0.75f, -0.5f, 0.5f, 0.75f, 1.f, 1.25f, 1.5f, 1.75f, 2.f})
            nearest
                = std::min(nearest, glm::distance(PlaceOf(middle + along, scroll), place + m_CommanderBody));
        return nearest;
    };
    m_Commander->setLocalPosition(roomAt(left) < roomAt(right) ? right : left);
}

} // namespace Corvane
