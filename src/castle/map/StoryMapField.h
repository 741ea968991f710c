#pragma once

#include "engine/render/Camera.h"
#include "framework/IServiceProvider.h"

namespace Corvane {

/// The land on which the map's entries lie. One page holds so many of them, and is repeated as far as the
/// campaign goes; it moves under a camera that stands still.
class StoryMapField final : public eng::Component, public ISceneInstaller {
    DESCRIBED(StoryMapField, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Pages); // two that look alike: no more are ever seen
    FIELD(float, m_PageLength) = 72;
    FIELD(std::vector<eng::Vec2>, m_Places); // of the entries on a page: x and z
    FIELD(eng::Vec2, m_Entrance) = eng::Vec2(-14, -6); // of the road, on each page
    FIELD(eng::Vec2, m_Exit) = eng::Vec2(-1, 40);
    FIELD(float, m_Middle) = 20; // z where the chosen entry rests, if the land goes on to both sides
    FIELD(eng::Handle<eng::Object>, m_Commander); // beside the newest stage
    FIELD(eng::Handle<eng::Object>, m_EnemyFlagRoot);
    FIELD(eng::Vec3, m_CommanderPlace) = eng::Vec3(-3.6f, 0, 0.4f); // from its middle

public:
    /// How far the land has moved when this entry (or a place between two) rests.
    float ScrollAt(float entry, int entryCount) const;
    void Scroll(float scroll);
    void PlaceCommander(int entry, float scroll);
    eng::Object& EnemyFlagRoot() const { return *m_EnemyFlagRoot; }

    /// On the way through all entries; between two of them on the road.
    eng::Vec3 PlaceOf(float entry, float scroll) const;
    eng::Vec2 OnScreen(eng::Vec3 place) const { return eng::Vec2(m_Camera->worldToScreen(place)); }

private:
    int PageOf(int entry) const;
    eng::Vec2 OnRoad(int entry, int page) const; // or that end of the page's road which leads there
};

} // namespace Corvane
