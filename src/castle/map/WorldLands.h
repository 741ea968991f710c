#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/tasks/Task.h"
#include "ui/scrolling/MapLand.h"

namespace Corvane {

/// One land of the campaign, seen from above: in the sun, or at dusk as long as it is locked. Its places are
/// told from its middle.
class WorldLand final : public eng::Component {
    DESCRIBED(WorldLand, eng::Component)
    FIELD(eng::Vec3, m_PlatePlace);
    FIELD(eng::Vec3, m_PlayerPlace);
    FIELD(std::vector<eng::Vec3>, m_Way); // stones over the water, from the land before
    FIELD(eng::Handle<eng::Object>, m_Open); // its ground in both lights
    FIELD(eng::Handle<eng::Object>, m_Dusk);

public:
    void SetOpen(bool isOpen);
    eng::Vec3 PlatePlace() const { return object().toWorld(m_PlatePlace); }
    eng::Vec3 PlayerPlace() const { return object().toWorld(m_PlayerPlace); }
    std::vector<eng::Vec3> Way() const;
};

/// All lands of the campaign in one sea, each behind the one before, with the player's castle on the first.
class WorldLands final : public MapLand {
    DESCRIBED(WorldLands, MapLand)
    FIELD(eng::Handle<eng::Object>, m_Middle); // of all lands
    FIELD(eng::Handle<eng::Object>, m_Castle);

public:
    eng::Task<> ShowLands(std::vector<eng::AssetAddress> lands);
    const std::vector<eng::Handle<WorldLand>>& Lands() const { return m_Lands; }
    eng::Vec3 CastlePlace() const { return m_Castle->position(); }
    float HeightOnMap() const;

private:
    std::vector<eng::AssetAddress> m_Shown;
    std::vector<eng::Handle<WorldLand>> m_Lands;
};

} // namespace Corvane
