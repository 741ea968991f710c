#pragma once

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/ModelRenderer.h"
#include "engine/render/ParticleEffect.h"

namespace Corvane {

/// The feast with its ring of tiles, as players see it behind the screen: two dice, and a token that walks.
class DiceTable final : public eng::Component {
    DESCRIBED(DiceTable, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(std::vector<eng::Handle<eng::ModelRenderer>>, m_Tiles); // in the order of the way
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Dice);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Spins); // what turns in each of them
    FIELD(eng::Handle<eng::Object>, m_Token);
    FIELD(eng::Handle<eng::Animator>, m_TokenMoves);
    FIELD(eng::Handle<eng::ParticleEffect>, m_LandParticles);
    FIELD(eng::Vec3, m_OnTile) = eng::Vec3(0, 0.86f, 0); // where the token stands
    FIELD(eng::Vec3, m_Start); // and before its first step

public:
    int TileCount() const { return static_cast<int>(m_Tiles.size()); }
    void SetTile(size_t tile, eng::Colour colour) { m_Tiles.at(tile)->setColour(colour); }
    void PlaceToken(int tile); // -1: at the start

    eng::Tween Throw(eng::Int2 results);
    enum class Gait { Walk, Cheer }; // the second where it stops
    eng::Tween Step(int tile, double seconds, Gait gait);
    void Land(int tile); // the token, on each tile of its way
    void Press(int tile, float depth, double delay = 0);
    void Flash(size_t tile);

    eng::Vec2 TileOnScreen(size_t tile) const;
    eng::Vec2 HeadOnScreen() const; // of the token, at the top of its hops
    /// Of a label on that tile: 0 where it would lie over the token, 1 some way off.
    float RoomForLabel(size_t tile) const;

private:
    void created() override;
    eng::Vec3 PlaceOf(int tile) const;

    std::vector<eng::Vec3> m_DicePlaces;
};

} // namespace Corvane
