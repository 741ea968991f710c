/*
 * Checks what the collision world finds, and when it notices changes to colliders. The fixture's
 * helper makes named balls, the queries fill the fixture's two arrays, and the names found are
 * joined into one string, so a single comparison covers both the members and their order. Several
 * tests change colliders without a sync first, because the moment at which a change takes effect
 * is part of what they check.
 */
#include "engine/collision/Colliders.h"

#include "Allocations.h"
#include "engine/collision/Collider.h"
#include "engine/objects/Scene.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

constexpr LayerMask All = LayerMask::all();

struct CollidersTest : testing::Test {
    Colliders colliders;
    Scenes scenes;
    // Queries write into these arrays and return how many places they filled, so eight is the most
    // a test can get from one call.
    std::array<Collider*, 8> found{};
    std::array<Hit, 8> hits{};

    static SphereCollider& ball(
        const char* name, Vec3 position, float radius = 0.5f, Object* parent = nullptr)
    {
        Object& object = create(name, parent);
        object.setPosition(position);
        auto& collider = object.add<SphereCollider>();
        collider.radius = radius;
        return collider;
    }

    // Takes the count that a query has just returned; places beyond it may still hold pointers of
    // an earlier query.
    std::string names(int count) const
    {
        std::string text;
        for (int i = 0; i < count; ++i)
            text += found[static_cast<size_t>(i)]->object().name();
        return text;
    }
    // The small query sphere reaches 0.1, so a ball of radius 0.5 is found when its centre is less
    // than 0.6 away.
    std::string at(Vec3 place) { return names(colliders.overlapSphere(place, 0.1f, All, found)); }
    std::string hitNames(int count) const
    {
        std::string text;
        for (int i = 0; i < count; ++i)
            text += hits[static_cast<size_t>(i)].collider->object().name();
        return text;
    }
};

TEST_F(CollidersTest, SeesMovesAtSyncButSwitchesAndLayersAtOnce)
{
    const Vec3 here(1, 0, 1), there(30, 0, 5);
    SphereCollider& a = ball("a", here);
    colliders.sync();

    // Neither the new place nor the new radius is synced here, so the query below still finds the
    // ball where it was.
    a.object().setPosition(there);
    a.radius = 3;
    EXPECT_EQ(at(here) + "|" + at(there), "a|");
    EXPECT_EQ(a.boundsCentre(), here);
    // Switching off takes the ball out of queries at once, and from then on its bounds follow the
    // object's present place.
    a.setEnabled(false);
    EXPECT_EQ(at(here) + "|" + at(there), "|");
    EXPECT_EQ(a.boundsCentre(), there);
    // The radius is 3 by now, so the nearest point to one 5 above the centre lies 3 above it.
    EXPECT_EQ(a.closestPoint(there + Vec3(0, 5, 0)), there + Vec3(0, 3, 0));
    // Switching on enters the ball with its present place, without a sync.
    a.setEnabled(true);
    EXPECT_EQ(at(here) + "|" + at(there), "|a");
    a.object().setPosition(here);
    colliders.sync();
    EXPECT_EQ(at(here) + "|" + at(there), "a|");

    a.object().setActive(false);
    EXPECT_EQ(at(here), "");
    a.object().setActive(true);
    a.object().setLayer(7);
    // The mask holds every layer but 7, so the ball just moved to layer 7 must be missed without a
    // sync.
    EXPECT_EQ(colliders.overlapSphere(here, 1, {~LayerMask::of(7).bits}, found), 0);
    EXPECT_EQ(colliders.overlapSphere(here, 1, LayerMask::of(7), found), 1);
    destroy(&a.object());
    EXPECT_EQ(at(here), "");
}

TEST_F(CollidersTest, FindsInOrderOfIdsWhateverWokeFirst)
{
    // Created first but woken after 201 others, this one must still come first in the results.
    auto early = createAsleep("a");
    early->add<SphereCollider>();
    std::vector<Object*> later;
    for (int i = 0; i < 200; ++i)
        later.push_back(&ball("x", Vec3(0)).object());
    ball("b", Vec3(0));
    wake(std::move(early));
    // Removing the 200 balls between "a" and "b" leaves gaps before "c" and "d" arrive; the order
    // must not depend on where those are put.
    for (Object* object : later)
        destroy(object);
    scenes.removeDestroyed();
    ball("c", Vec3(0));
    ball("d", Vec3(0));
    EXPECT_EQ(at(Vec3(0)), "abcd");
    EXPECT_EQ(names(colliders.overlapSphere(Vec3(0), 1, All, {found.data(), 3})), "abc");
}

TEST_F(CollidersTest, KeepsTheNearestHitsInOrder)
{
    for (const float z : {9.f, 3.f, 27.f, 6.f, 3.f})
        ball(std::to_string(static_cast<int>(z)).c_str(), {0, 0, z});
    // The direction has length 5 on purpose: distances must come out in world units, not in
    // multiples of it.
    const Ray ray{Vec3(0), {0, 0, 5}};
    EXPECT_EQ(hitNames(colliders.ray(ray, 50, All, hits)), "336927");
    // Two balls stand at z = 3, and equal distances are ordered by id.
    EXPECT_LT(hits[0].collider->id(), hits[1].collider->id());
    // The ball at 9 was made first, yet it must give way when nearer ones need the three places.
    EXPECT_EQ(hitNames(colliders.ray(ray, 50, All, {hits.data(), 3})), "336");
    EXPECT_EQ(
        hitNames(colliders.sweepSphere(ray.origin, 0.5f, ray.direction, 50, All, {hits.data(), 4})), "3369");
    EXPECT_EQ(colliders.ray(ray, 50, All, {}), 0);
    // These hits are still those of the sweep, as the ray with no room wrote nothing: 3 less both
    // radii of 0.5 is 2.
    EXPECT_NEAR(hits[0].distance, 2, 0.0001f);
    EXPECT_EQ(hits[0].normal, Vec3(0, 0, -1));
    // The ball at 6 covers 5.5 to 6.5 and so blocks the way from 4 to 8, while 4 to 5 lies free
    // between it and the balls at 3.
    EXPECT_TRUE(colliders.blocked({0, 0, 4}, {0, 0, 8}, All));
    EXPECT_FALSE(colliders.blocked({0, 0, 4}, {0, 0, 5}, All));
}

TEST_F(CollidersTest, SeesOnALongWayExactlyWhoIsSwitchedOn)
{
    std::vector<SphereCollider*> row;
    for (char name = 'a'; name <= 'h'; ++name)
        row.push_back(&ball(std::string(1, name).c_str(), {0, 0, 2 * (name - 'a' + 1)}));
    for (uint32_t step = 1; step < 300; ++step) {
        // The product wraps at 32 bits and its top three bits pick one of the eight balls: step 1
        // gives 4, which is "e", and step 2 gives 1, which is "b".
        SphereCollider& changed = *row[step * 2654435761u >> 29];
        changed.setEnabled(!changed.isEnabled());
        // Two steps out of three cast their ray with changes not yet synced.
        if (step % 3 == 0)
            colliders.sync();
        // The row stands in order of z, so the names of those switched on are what a ray along z
        // must meet, in that order.
        std::string on;
        for (const SphereCollider* one : row)
            on += one->isEnabled() ? one->object().name() : "";
        ASSERT_EQ(hitNames(colliders.ray({Vec3(0), {0, 0, 1}}, 50, All, hits)), on) << "step " << step;
    }
}

TEST_F(CollidersTest, TestsOnlyTheStartWithoutAWay)
{
    ball("a", {0, 0, 2});
    struct Case {
        const char* why;
        Vec3 start, direction;
        float length;
        int swept, seen; // by the sphere, by the ray
    };
    const Case cases[] = {
        {"a ray doesn't hit what it starts in, a sphere does", {0, 0, 2}, {0, 0, 1}, 9, 1, 0},
        {"no direction, overlapping", {0, 0, 2}, {0, 0, 0}, 9, 1, 0},
        {"no direction, apart", {0, 0, 0}, {0, 0, 0}, 9, 0, 0},
        {"no length, overlapping", {0, 0, 2}, {0, 0, 1}, 0, 1, 0},
        {"no length, apart", {0, 0, 0}, {0, 0, 1}, 0, 0, 0},
        {"a negative length is none", {0, 0, 0}, {0, 0, 1}, -9, 0, 0},
        {"an endless way", {0, 0, 0}, {0, 0, 1}, INFINITY, 1, 1},
        {"straight down", {0, 90, 2}, {0, -1, 0}, INFINITY, 1, 1},
        {"not a number", {0, NAN, 0}, {0, 0, 1}, 9, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        // With no usable way the sweep is an overlap test at its start: at z = 2 it is inside the
        // ball, at 0 it is too far off.
        EXPECT_EQ(colliders.sweepSphere(c.start, 0.1f, c.direction, c.length, All, hits), c.swept);
        EXPECT_EQ(colliders.ray({c.start, c.direction}, c.length, All, hits), c.seen);
    }
}

TEST_F(CollidersTest, AllocatesNothingInBattle)
{
    std::vector<SphereCollider*> balls;
    for (int i = 0; i < 600; ++i)
        balls.push_back(&ball("x", {i % 20, 0, i / 20}));
    // Counting starts after the balls are made, since making them may allocate.
    const Allocations allocations;
    for (SphereCollider* moved : balls) {
        moved->object().setPosition(moved->object().position() + Vec3(5, 0, 5));
        // Ids that divide by 3 are switched off, so moves and switches are both pending when the
        // sync comes.
        moved->setEnabled(moved->id() % 3 > 0);
    }
    colliders.sync();
    // More balls than eight are in reach, so the result is the size of the array.
    EXPECT_EQ(colliders.overlapSphere({9, 0, 9}, 9, All, found), 8);
    EXPECT_EQ(colliders.sweepSphere({9, 0, 0}, 1, {0, 0, 1}, 50, All, hits), 8);
    EXPECT_EQ(colliders.ray({{9, 0, 0}, {0, 0, 1}}, 50, All, hits), 8);
    EXPECT_EQ(allocations.since(), 0);
}

TEST_F(CollidersTest, OwnersStayThroughPooledLives)
{
    SphereCollider& a = ball("a", Vec3(0));
    SphereCollider& other = ball("other", Vec3(0));
    a.setOwner(&other);
    // Ending a life keeps the object, so the owner must stay set; it is cleared once the owner is
    // destroyed and removed.
    endLife(other.object());
    endLife(a.object());
    EXPECT_EQ(a.owner(), &other);
    destroy(&other.object());
    scenes.removeDestroyed();
    EXPECT_EQ(a.owner(), nullptr);
}

} // namespace
