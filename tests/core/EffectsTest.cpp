/*
 * Checks three components for effects on small objects written as XML: particles in three parts, a
 * steady rotation and a random one. The fixture saves the text as a template, puts a copy into the
 * scene and moves the engine on by tenths of a second.
 */
#include "engine/AssetFixture.h"

namespace {

using namespace eng;

struct Effects : AssetFixture {
    Object& make(const std::string& text)
    {
        write("templates/Effect.xml", text);
        return copy(*get<Object>("templates/Effect"));
    }
    void wait(int tenths)
    {
        for (; tenths > 0; --tenths)
            engine->advance(0.1);
    }
};

TEST_F(Effects, ComeInThreePartsAndBeginAnewWhenTheyAreSwitchedOn)
{
    Object& spell = make(R"(
<object>
  <ParticleHandler castParticle="#cast" castFXDuration="0.5" loopingParticle="#loop" loopDuration="1" endParticle="#end"/>
  <object id="cast" active="false"/><object id="loop" active="false"/><object id="end" active="false"/>
</object>)");
    // One letter for each active part and a dash for the others, in the order of the children.
    const auto seen = [&] {
        std::string parts;
        for (int i = 0; i < 3; ++i)
            parts += spell.child(i)->isActive() ? "cle"[i] : '-';
        return parts;
    };
    wait(2);
    EXPECT_EQ(seen(), "c--");
    wait(6);
    EXPECT_EQ(seen(), "cl-");
    // Switched off and on after 0.8 seconds, which starts the count anew. The checks come 0.2, 1.2
    // and 1.8 seconds later; cast and loop take 1.5, so only the last one sees the end. Without a
    // new start it would have shown at 1.2, two seconds after the beginning.
    spell.setActive(false);
    spell.setActive(true);
    wait(2);
    EXPECT_EQ(seen(), "cl-") << "its work goes on";
    wait(10);
    EXPECT_EQ(seen(), "cl-") << "for a whole round";
    wait(6);
    EXPECT_EQ(seen(), "--e");
}

TEST_F(Effects, TurnWithTheGamesClock)
{
    // Tilted by 90 degrees, so that its own x axis points along the world's y. A turn about the
    // world's y would leave that direction as it is.
    const Object& wheel = make("<object angles='0 0 90'><Rotator y='90'/></object>");
    const auto showsWhere = [&] { return wheel.localRotation() * Vec3(1, 0, 0); };
    const Vec3 start = showsWhere();
    Time::current().setScale(0);
    wait(10);
    EXPECT_NEAR(glm::distance(showsWhere(), start), 0, 1e-4);
    Time::current().setScale(1);
    wait(10);
    EXPECT_NEAR(glm::dot(showsWhere(), start), 0, 1e-3) << "a quarter turn";
    wait(10);
    EXPECT_NEAR(glm::dot(showsWhere(), start), -1, 1e-3) << "about its own axis";
}

TEST_F(Effects, TurnByChanceOnceAndNoFartherThanTheyMay)
{
    // Repeated, since a single random angle could be within the limit by luck.
    for (int i = 0; i < 20; ++i) {
        const Object& bush = make("<object><RandomRotation maxRotationX='0' maxRotationZ='0'/></object>");
        wait(1);
        const Vec3 ahead = bush.localRotation() * Vec3(0, 0, 1);
        EXPECT_NEAR(ahead.y, 0, 1e-5);
        // The cosine of 30 degrees is about 0.866, and a smaller z would mean a wider turn.
        EXPECT_GT(ahead.z, 0.866f - 1e-3f) << "30 degrees to either side";
        wait(1);
        EXPECT_EQ(bush.localRotation() * Vec3(0, 0, 1), ahead);
    }
}

} // namespace
