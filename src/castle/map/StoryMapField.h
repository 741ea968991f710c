#pragma once

#include "castle/campaign/CampaignList.h"
#include "castle/map/StoryMapLand.h"
#include "engine/assets/Asset.h"
#include "engine/render/Camera.h"
#include "framework/IServiceProvider.h"

namespace Corvane {

/// The lands on which the map's entries lie, one behind the other. They move under a camera that stands
/// still.
class StoryMapField final : public eng::Component, public ISceneInstaller {
    DESCRIBED(StoryMapField, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(eng::Handle<eng::Object>, m_LandRoot);
    FIELD(float, m_PageLength) = 72; // of each land
    FIELD(float, m_Middle) = 20; // z where the chosen entry rests, if the land goes on to both sides
    FIELD(eng::Handle<eng::Object>, m_Commander); // beside the newest stage
    FIELD(eng::Vec3, m_CommanderPlace) = eng::Vec3(-3.6f, 0, 1); // from its middle, or on its other side
    FIELD(eng::Vec3, m_CommanderBody) = eng::Vec3(0, 0, 1.4f); // from his feet, as the map shows it

public:
    eng::Task<> LoadLands(std::vector<StoryActSettingId> acts); // before their entries are shown
    void SetEntries(const std::vector<StoryActPair>& entries);

    /// Brings the places of that act's stages together, to where it lies folded; 1: they are apart.
    void Spread(const StoryActSettingId& act, float spread);

    /// How far the land has moved when this entry (or a place between two) rests.
    float ScrollAt(float entry) const;
    void Scroll(float scroll);
    void PlaceCommander(int entry, float scroll);
    eng::Object& EnemyFlagRoot(const StoryActSettingId& act);

    /// On the way through all entries; between two of them on the road.
    eng::Vec3 PlaceOf(float entry, float scroll) const;
    eng::Vec2 OnScreen(eng::Vec3 place) const { return eng::Vec2(m_Camera->worldToScreen(place)); }

private:
    using Lands = std::vector<eng::Handle<StoryMapLand>>;
    struct Spot { // of an entry
        int Page = 0;
        eng::Vec2 Place, FoldedPlace; // both on that page
        StoryActSettingId Act;
    };
    eng::Vec2 PlaceOn(const Spot& spot) const;
    eng::Vec2 OnRoad(int entry, int page) const; // or that end of the page's road which leads there

    eng::Handle<StoryMapLand> NextPage(const StoryMapLand& land);

    std::unordered_map<StoryActSettingId, eng::Asset<StoryMapLand>> m_Lands;
    std::unordered_map<const StoryMapLand*, Lands> m_Copies; // two take turns: no more are ever seen
    Lands m_Pages; // from the first to the last
    std::vector<Spot> m_Spots;
    StoryActSettingId m_Folding;
    float m_Spread = 1;
};

} // namespace Corvane
