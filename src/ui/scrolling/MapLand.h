#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/ScrollView.h"

namespace Corvane {

/// A land under a map that players move and zoom. Its camera looks where their view of the map does.
class MapLand : public eng::Component {
    DESCRIBED(MapLand, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera); // its parent looks at the middle of the map
    FIELD(float, m_Scale) = 40; // canvas units to one of the land's, while the map isn't zoomed

public:
    eng::Vec2 OnMap(eng::Vec3 place) const; // from the middle of the map's content
    void Follow(const eng::ScrollView& map);
    void SetDrawn(bool isDrawn) { m_Camera->object().setActive(isDrawn); } // not under another world
};

} // namespace Corvane
