#include "minigames/dice/DiceTable.h"

#include "engine/data/Random.h"
#include "engine/motion/Tweens.h"

namespace Corvane {

namespace {

/// How a die lies with that face up.
eng::Vec3 AnglesOf(int face)
{
    constexpr eng::Vec3 angles[] = {{0, 0, 0}, {-90, 0, 0}, {0, 0, 90}, {0, 0, -90}, {90, 0, 0}, {180, 0, 0}};
    return angles[std::clamp(face, 1, 6) - 1];
}

} // namespace

void DiceTable::created()
{
    for (const auto& die : m_Dice)
        m_DicePlaces.push_back(die->localPosition());
}

eng::Vec3 DiceTable::PlaceOf(int tile) const
{
    return tile < 0 ? m_Start : m_Tiles.at(static_cast<size_t>(tile))->object().localPosition() + m_OnTile;
}

void DiceTable::PlaceToken(int tile)
{
    eng::tween::kill(*m_Token);
    m_Token->setLocalPosition(PlaceOf(tile));
    m_TokenMoves->play("Idle");
}

/// They fly in from behind the buttons, tumble and come to rest.
eng::Tween DiceTable::Throw(eng::Int2 results)
{
    eng::Generator& random = eng::visualRandom();
    const eng::Sequence all = eng::tween::sequence();
    for (size_t i = 0; i < m_Dice.size(); ++i) {
        eng::Object &die = *m_Dice[i], &spin = *m_Spins[i];
        const eng::Vec3 place
            = m_DicePlaces[i] + eng::Vec3(random.range(-0.5f, 0.5f), 0, random.range(-0.5f, 0.5f));
        const eng::Vec3 hand = place + eng::Vec3(i == 0 ? -2.f : 2.f, 5, -27);
        const eng::Vec3 end = AnglesOf(results[static_cast<int>(i)]) + eng::Vec3(720, 0, i == 0 ? 360 : -360);
        const double delay = 0.12 * static_cast<double>(i);
        die.setLocalPosition(hand);
        all.insert(
            delay, eng::tween::moveLocal(die, place, 0.75).ease(eng::Ease::OutBounce).only(eng::Along::Y));
        all.insert(
            delay, eng::tween::moveLocal(die, place, 0.75).ease(eng::Ease::OutQuad).only(eng::Along::X));
        all.insert(
            delay, eng::tween::moveLocal(die, place, 0.75).ease(eng::Ease::OutQuad).only(eng::Along::Z));
        all.insert(delay,
            eng::tween::rotateLocal(spin, end, 0.8, eng::tween::Turn::WholeAngle).ease(eng::Ease::OutCubic));
    }
    return all;
}

eng::Tween DiceTable::Step(int tile, double seconds, Gait gait)
{
    m_TokenMoves->play(gait == Gait::Walk ? "Walk" : "Cheer"); // it hops by itself
    return eng::tween::moveLocal(*m_Token, PlaceOf(tile), seconds).ease(eng::Ease::Linear);
}

void DiceTable::Land(int tile)
{
    m_LandParticles->object().setLocalPosition(PlaceOf(tile));
    m_LandParticles->play();
    Press(tile, 0.12f);
}

void DiceTable::Press(int tile, float depth, double delay)
{
    eng::Object& pressed = m_Tiles[static_cast<size_t>((tile + TileCount()) % TileCount())]->object();
    eng::tween::complete(pressed);
    eng::tween::punchPosition(pressed, {0, -depth, 0}, 0.35).delay(delay);
}

void DiceTable::Flash(size_t tile)
{
    eng::ModelRenderer& flashing = *m_Tiles.at(tile);
    eng::tween::value(eng::Colour(), flashing.colour(), 0.3, [&flashing](eng::Colour colour) {
        flashing.setColour(colour);
    }).bindTo(flashing);
}

eng::Vec2 DiceTable::TileOnScreen(size_t tile) const
{
    return eng::Vec2(m_Camera->worldToScreen(m_Tiles.at(tile)->object().position() + eng::Vec3(0, 0.9f, 0)));
}

eng::Vec2 DiceTable::HeadOnScreen() const
{
    return eng::Vec2(m_Camera->worldToScreen(m_Token->position() + eng::Vec3(0, 6.3f, 0)));
}

float DiceTable::RoomForLabel(size_t tile) const
{
    constexpr float Way = 0.5f; // units on which it shrinks
    const eng::Vec3 token = m_Token->position();
    const float unit
        = m_Camera->worldToScreen(token + eng::Vec3(1, 0, 0)).x - m_Camera->worldToScreen(token).x;
    const eng::Vec2 fromHead = (TileOnScreen(tile) - HeadOnScreen()) / unit;
    const float away = std::max({std::abs(fromHead.x) - 1.2f, fromHead.y + 0.2f, -5.15f - fromHead.y});
    return std::clamp(away / Way, 0.f, 1.f);
}

} // namespace Corvane
