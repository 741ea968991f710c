/*
 * Arranges the lanterns, their strings and the trail of light between them. The places and scales
 * noted in created are the base for all that follows: Hang deals the places out again, and
 * TakeDown, Grow and SizeOf reckon from the noted scale. Lantern 0 keeps its place, and string i
 * belongs to lantern i + 1.
 */
#include "minigames/orbs/LanternSky.h"

#include "engine/data/Random.h"
#include "engine/motion/Tweens.h"

namespace Corvane {

void LanternSky::created()
{
    for (const auto& lantern : m_Lanterns) {
        m_Places.push_back(lantern->object().localPosition());
        m_Scales.push_back(lantern->object().localScale().x);
    }
    ClearTrail();
}

void LanternSky::Hang(int seed)
{
    // The first place is left out of the shuffle and put back in front after it. The order depends
    // on the seed alone, so the same seed hangs the same sky.
    std::vector<eng::Vec3> places(m_Places.begin() + 1, m_Places.end());
    eng::Generator random(static_cast<uint32_t>(seed));
    random.shuffle(places);
    places.insert(places.begin(), m_Places.front());
    for (size_t i = 0; i < m_Lanterns.size(); ++i) {
        Lantern(i).setLocalPosition(places[i]);
        Lantern(i).setLocalScale(eng::Vec3(m_Scales[i]));
        Lantern(i).setActive(true);
        if (i == 0)
            continue;
        // Both ends have been placed and scaled by now, lantern 0 in the first pass. Tied earlier,
        // the string would end where a lantern used to be.
        m_Strings[i - 1]->object().setActive(true);
        Tie(*m_Strings[i - 1], 0, i);
    }
    ClearTrail();
}

void LanternSky::TakeDown(size_t lantern, float share)
{
    // DragonFlight calls this for lanterns still ahead of the fire too. Without the return, a
    // share of -2 would blow one up to three times its size.
    if (share <= 0)
        return;
    Lantern(lantern).setLocalScale(eng::Vec3(m_Scales[lantern] * std::max(1 - share, 0.f)));
    Lantern(lantern).setActive(share < 1);
    // Lantern 0 holds one end of all strings, so they all go with it; another lantern takes just
    // its own.
    for (size_t i = 0; i < m_Strings.size(); ++i)
        if (lantern == 0 || lantern == i + 1)
            m_Strings[i]->object().setActive(false);
}

/// Behind all lanterns.
void LanternSky::Tie(eng::LineRenderer& line, size_t from, size_t to) const
{
    const eng::Vec3 behind(0, 0, 3);
    line.setEnds(MiddleOf(from) + behind, MiddleOf(to) + behind);
}

void LanternSky::SetLight(size_t lantern, Light light)
{
    m_Lanterns.at(lantern)->setColour(light == Light::Opened ? m_OpenedColour
            : light == Light::Closed                         ? m_ClosedColour
                                                             : eng::Colour());
}

void LanternSky::Grow(size_t lantern, double seconds)
{
    eng::Object& object = m_Lanterns.at(lantern)->object();
    // The way back ends at the size where the tween began. A second call in the middle of the
    // first must therefore start from the noted scale, or the lantern would stay too big.
    eng::tween::kill(object);
    object.setLocalScale(eng::Vec3(m_Scales[lantern]));
    eng::tween::scale(object, m_Scales[lantern] * 1.35f, seconds)
        .ease(eng::Ease::OutBack)
        .loop(2, eng::Loop::BackAndForth);
}

void LanternSky::Spark(size_t lantern)
{
    m_Sparks->object().setPosition(MiddleOf(lantern) - eng::Vec3(0, 0, 3));
    m_Sparks->play();
}

void LanternSky::DrawTrail(size_t step, size_t from, size_t to)
{
    // A path longer than the supply of lines goes on without a trail.
    if (step >= m_Trail.size())
        return;
    Tie(*m_Trail[step], from, to);
    m_Trail[step]->object().setActive(true);
}

void LanternSky::ClearTrail()
{
    for (const auto& part : m_Trail)
        part->object().setActive(false);
}

eng::Vec2 LanternSky::OnScreen(size_t lantern) const
{
    return eng::Vec2(m_Camera->worldToScreen(MiddleOf(lantern)));
}

} // namespace Corvane
