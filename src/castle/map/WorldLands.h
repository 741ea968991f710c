#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/tasks/Task.h"
#include "ui/scrolling/MapLand.h"

namespace Corvane {

/// One land of the campaign, seen from above: in the sun, or at dusk as long as it is locked.
class WorldLand final : public eng::Component {
    DESCRIBED(WorldLand, eng::Component)
    FIELD(eng::Vec3, m_PlatePlace); // in the world's units, like all places
    FIELD(eng::Vec3, m_PlayerPlace);
    FIELD(eng::Handle<eng::Object>, m_Open); // its ground in both lights
    FIELD(eng::Handle<eng::Object>, m_Dusk);

public:
    void SetOpen(bool isOpen);
    eng::Vec3 PlatePlace() const { return object().toWorld(m_PlatePlace); }
    eng::Vec3 PlayerPlace() const { return object().toWorld(m_PlayerPlace); }
};

/// All lands of the campaign in one sea, with the player's castle on the first.
class WorldLands final : public MapLand {
    DESCRIBED(WorldLands, MapLand)
    FIELD(std::vector<eng::Handle<WorldLand>>, m_Lands);
    FIELD(eng::Handle<eng::Object>, m_Castle);

public:
    const std::vector<eng::Handle<WorldLand>>& Lands() const { return m_Lands; }
    eng::Vec3 CastlePlace() const { return m_Castle->position(); }
    eng::Task<> ShowCastle(eng::AssetAddress model);
};

} // namespace Corvane
