#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/tasks/Task.h"
#include "ui/scrolling/MapLand.h"

namespace Corvane {

/// One place of the land: whoever has come there, and the clouds over what nobody has seen yet.
class EmpireLandPlace final : public eng::Component {
    DESCRIBED(EmpireLandPlace, eng::Component)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Clouds); // most places have none
    FIELD(eng::Vec3, m_SignPlace) = eng::Vec3(0, 0, -3); // from its middle

public:
    void SetCamp(const eng::AssetAddress& camp); // empty: nobody is there
    void BreakCamp(); // before the player's eyes
    void CoverWithClouds(bool areThere);
    void PartClouds();
    eng::Vec3 SignPlace() const { return object().toWorld(m_SignPlace); }

private:
    eng::Task<> Load(eng::AssetAddress camp);

    eng::AssetAddress m_Camp; // that is there, or about to be
    eng::Handle<eng::Object> m_Loaded;
};

/// The empire from above.
class EmpireLand final : public MapLand {
    DESCRIBED(EmpireLand, MapLand)
    FIELD(std::vector<eng::Handle<EmpireLandPlace>>, m_Places);

public:
    EmpireLandPlace* GetPlace(int pointId) const; // none for a point that the map doesn't have
};

} // namespace Corvane
