#pragma once

#include "engine/objects/Component.h"

namespace Corvane {

/// A page of the campaign's map: the land of an act, with the road through its stages. All places are x and
/// z.
class StoryMapLand final : public eng::Component {
    DESCRIBED(StoryMapLand, eng::Component)
    FIELD(std::vector<eng::Vec2>, m_Places); // of its stages. An act with more of them gets the land again
    FIELD(eng::Vec2, m_FoldedPlace); // of the whole act
    FIELD(eng::Vec2, m_Entrance); // of the road
    FIELD(eng::Vec2, m_Exit);
    FIELD(eng::Handle<eng::Object>, m_EnemyFlagRoot);

public:
    int StageCount() const { return static_cast<int>(m_Places.size()); }
    eng::Vec2 PlaceOf(int stage) const { return m_Places[static_cast<size_t>(stage)]; }
    eng::Vec2 FoldedPlace() const { return m_FoldedPlace; }
    eng::Vec2 Entrance() const { return m_Entrance; }
    eng::Vec2 Exit() const { return m_Exit; }
    eng::Object& EnemyFlagRoot() const { return *m_EnemyFlagRoot; }
};

} // namespace Corvane
