/*
 * Lets particle effects run through chosen spans of time and counts the squares they paint, since
 * the number of living particles shows in nothing else here. Most of it advances effects directly
 * or through advanceAll; the last test runs a whole Engine and counts what the canvases hold. Long
 * lives of 9 seconds keep particles from dying where a test is about their beginning.
 */
#include "engine/render/ParticleEffect.h"

#include "engine/app/Engine.h"
#include "engine/data/DescribedJson.h"
#include "engine/ui/Canvases.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

struct ParticleTest : testing::Test {
    Scenes scenes;

    static ParticleEffect& add(const char* name, Object* parent, ParticleEmitter emitter)
    {
        auto& effect = create(name, parent).add<ParticleEffect>();
        effect.setEmitters({std::move(emitter)});
        return effect;
    }

    /// Living particles, each of which is painted as one square.
    static size_t count(const ParticleEffect& effect)
    {
        PaintList list;
        effect.paint(list, {});
        return list.vertices.size() / 4;
    }
};

TEST_F(ParticleTest, StartsWhatItsEmittersSayAndEndsWithTheLastParticle)
{
    auto& effect = add("Puff", nullptr,
        {.shape = ParticleShape::Glow, .burst = 3, .rate = 10, .delay = 0.2f, .life = {0.5f, 0.5f}});
    EXPECT_FALSE(effect.isPlaying());
    effect.play();
    struct Case {
        const char* why;
        // Added to the steps of the cases before. The third ends at 0.15 + 0.06 + 0.24 = 0.45: the
        // burst of 3 came at 0.2, single ones at 0.3 and 0.4.
        float step;
        size_t alive;
        bool isPlaying;
    };
    const Case cases[] = {
        {"before the delay is over", 0.15f, 0, true},
        {"the burst", 0.06f, 3, true},
        {"and one every tenth of a second", 0.24f, 5, true}, // at 0.45
        {"those of the burst have gone", 0.3f, 5, true}, // at 0.75: begun at 0.3 to 0.7
        {"nothing starts after its duration", 0.55f, 3, true}, // at 1.3
        {"the end", 0.5f, 0, false},
    };
    for (const Case& c : cases) {
        // Fifty short steps let the particles begin and end one after another, as they would over
        // many frames.
        for (int i = 0; i < 50; ++i)
            effect.advance(c.step / 50);
        EXPECT_EQ(count(effect), c.alive) << c.why;
        EXPECT_EQ(effect.isPlaying(), c.isPlaying) << c.why;
    }
}

TEST_F(ParticleTest, FillsALineHoweverLongItIs)
{
    auto& effect = add("Motes", nullptr, {.shape = ParticleShape::Glow, .rate = 10, .life = {9, 9}});
    eng::fromJson(Json::parse(R"({"longest": 20})"), effect);
    // Stopping leaves the living ones, so each round counts what has been added to them: the
    // totals are 5, 10 and 30.
    size_t before = 0;
    // A rate of 10 begins 5 particles in 0.51 seconds. The length of 3 doesn't lower this, while
    // 20, four times 5, begins four times as many.
    for (const auto& [length, begun] : {std::pair(3.f, 5u), std::pair(5.f, 5u), std::pair(20.f, 20u)}) {
        effect.setLength(length);
        effect.play();
        effect.advance(0.51f);
        EXPECT_EQ(count(effect) - before, begun) << length;
        before = count(effect);
        effect.stop();
    }
}

TEST_F(ParticleTest, TakesItsChildrenAlongAndStartsAnewWhenSwitchedOn)
{
    const ParticleEmitter three{.shape = ParticleShape::Glow, .burst = 3, .life = {9, 9}};
    auto& parent = add("Parent", nullptr, three);
    auto& child = add("Child", &parent.object(), three);
    // Starts the child too: three of each are alive although no time goes by.
    parent.play();
    ParticleEffect::advanceAll(0); // the game stands
    EXPECT_EQ(count(parent) + count(child), 6u);
    parent.stop();
    ParticleEffect::advanceAll(2);
    EXPECT_EQ(count(parent) + count(child), 6u) << "the living fade by themselves";
    parent.clear();
    EXPECT_FALSE(parent.isPlaying());

    child.play();
    // An effect counts as playing while one of its children is, even if it was stopped itself.
    EXPECT_TRUE(parent.isPlaying());
    parent.object().setActive(false);
    EXPECT_EQ(count(child), 0u);
    // Switching the parent on starts both effects without a call of play, and their bursts are
    // there at once.
    parent.object().setActive(true);
    EXPECT_EQ(count(parent) + count(child), 6u);
    parent.stopAndClear();
    EXPECT_FALSE(child.isPlaying());
}

TEST(ParticleEffect, IsDrawnByItsCanvasInsteadOfCameras)
{
    Engine engine({});
    Object& element = createElement("sparks", create("canvas").add<Canvas>().object()).object();
    auto& effect = element.add<ParticleEffect>();
    effect.setEmitters({{.shape = ParticleShape::Glow, .burst = 2, .life = {0.5f, 0.5f}}});
    effect.play();
    EXPECT_TRUE(effect.isInCanvas());
    engine.advance(0.1);
    // Sums the corners of everything the canvases lay over the picture: two particles of four
    // corners make 8.
    const auto shown = [] {
        size_t count = 0;
        for (const PaintPart& part : Canvases::current().overlays())
            count += part.list->vertices.size();
        return count;
    };
    EXPECT_EQ(shown(), 8u);
    // With the 0.1 before, a whole second has gone by, twice the particles' life.
    for (int i = 0; i < 3; ++i)
        engine.advance(0.3);
    EXPECT_EQ(shown(), 0u);
}

} // namespace
