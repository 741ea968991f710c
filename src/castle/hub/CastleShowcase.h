#pragma once

#include "cards/CardIds.h"
#include "engine/assets/AssetRef.h"
#include "engine/tasks/Task.h"
#include "framework/IServiceProvider.h"

#include <unordered_map>

namespace Corvane {

class IContext;

/// Where a scene shows what the player has: the hub's castle, wall, weapon and buildings, or some of them.
class CastleShowcase final : public eng::Component, public ISceneInstaller {
    DESCRIBED(CastleShowcase, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_CastleRoot);
    FIELD(eng::Handle<eng::Object>, m_WallRoot);
    FIELD(eng::Handle<eng::Object>, m_SelectedUnitContent);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_BuildingRoots);

public:
    /// These end when they show it. The old look stays until then; nothing happens for the one that is shown.
    eng::Task<> ShowCastle(eng::AssetAddress model) { return Show(m_CastleRoot, model); }
    eng::Task<> ShowWall(eng::AssetAddress model) { return Show(m_WallRoot, model); }
    eng::Task<> ShowBuilding(size_t place, eng::AssetAddress model)
    {
        return Show(m_BuildingRoots.at(place), model);
    }
    eng::Task<> ShowWeapon(const IContext& game); // the one that the player takes along, and who commands it

private:
    eng::Task<> Show(eng::Handle<eng::Object> root, eng::AssetAddress wanted);

    std::unordered_map<eng::Object*, eng::AssetAddress> m_Shown; // by root; also what is on its way
};

} // namespace Corvane
