#pragma once

#include "engine/objects/Component.h"

namespace eng {

/// The sun of the field, shining along its object's forward direction, and the dusk in which the field's far
/// end disappears. The latest one that runs counts; without any there is only the scene's ambient light. A
/// world that opens over another may bring ambient light of its own, too: with the sun it goes again.
class MainLight final : public Component {
    DESCRIBED(MainLight, Component)
    FIELD(Colour, m_colour, storedAs("colour")) = Colour { 0.68f, 0.55f, 0.24f, 1 };
    static constexpr Colour OfScene{0, 0, 0, 0}; // transparent: the scene's own
    FIELD(Colour, m_ambient, storedAs("ambient")) = OfScene;
    FIELD(Colour, m_shadowColour, storedAs("shadowColour")) = OfScene;
    FIELD(bool, m_hasShadows, storedAs("shadows")) = true;
    FIELD(Colour, m_fogColour, storedAs("fogColour")) = Colour { 0.4f, 0.31f, 0.6f, 0.93f };
    FIELD(Colour, m_hazeColour, storedAs("hazeColour")) = Colour { 1, 0.745f, 0.275f, 0 };
    FIELD(float, m_fogStart, storedAs("fogStart")) = 33;
    FIELD(float, m_fogEnd, storedAs("fogEnd")) = 50;
    FIELD(float, m_highest, storedAs("highest")) = 9; // above the ground that shadows fall on

public:
    Colour colour() const { return m_colour; }
    void setColour(Colour colour) { m_colour = colour; }
    Colour ambientOr(Colour ofScene) const { return m_ambient.a > 0 ? m_ambient : ofScene; }
    Colour shadowColourOr(Colour ofScene) const { return m_shadowColour.a > 0 ? m_shadowColour : ofScene; }
    bool hasShadows() const { return m_hasShadows; }
    void setHasShadows(bool has) { m_hasShadows = has; }
    Colour fogColour() const { return m_fogColour; } // alpha: how much of it lies over the far end
    void setFogColour(Colour colour) { m_fogColour = colour; }
    /// Light in the air on the side of the picture where the sun stands; alpha: how strong.
    Colour hazeColour() const { return m_hazeColour; }
    void setHazeColour(Colour colour) { m_hazeColour = colour; }
    float fogStart() const { return m_fogStart; } // z in the world
    float fogEnd() const { return m_fogEnd; }
    void setFog(float start, float end);
    float highest() const { return m_highest; }

    static const MainLight* running(); // the latest: a world that opens over another has its own sun

protected:
    void enabled() override;
    void disabled() override;
};

} // namespace eng
