/*
 * Compares the engine's colliders with Bullet under the same kind of load: 300 walking capsules,
 * and 64 times a frame a sphere sweep, a sphere overlap and a ray. Battle draws places, directions
 * and rays from a seeded generator; measureOurs and measureBullet put them to their own world in a
 * lambda, which microseconds times. Moving the enemies and bringing the world up to date belong to
 * the frame on both sides.
 */
#include "Measure.h"
#include "engine/app/Engine.h"
#include "engine/collision/Collider.h"
#include "engine/collision/Colliders.h"
#include "engine/data/Random.h"

#include <btBulletCollisionCommon.h>

namespace {

using namespace eng;

// What a large battle asks in a frame.
constexpr int Enemies = 300, Queries = 64, Frames = 100, Rounds = 20;
constexpr float Radius = 0.4f, Height = 1.8f, SweepRadius = 0.38f, SweepWay = 0.5f, OverlapRadius = 2,
                RayWay = 50;

/// The same field, movements and questions for both.
struct Battle {
    // Its state runs on through all rounds, so a draw added on one side alone would shift the
    // questions that follow there.
    Generator random{7};
    std::vector<Vec3> places, speeds;

    Battle()
    {
        for (int i = 0; i < Enemies; ++i) {
            places.push_back(place());
            // z is at most 0: nobody walks away from the wall, so move has to watch only the near
            // edge.
            speeds.push_back(Vec3(random.range(-0.02f, 0.02f), 0, random.range(-0.05f, 0.f)));
        }
    }
    // Height / 2 = 0.9 is the middle of a capsule that stands on the ground at 0.
    Vec3 place() { return {random.range(-10.f, 10.f), Height / 2, random.range(0.f, 40.f)}; }
    Vec3 direction()
    {
        const float angle = random.range(0.f, 2 * Pi);
        return {std::sin(angle), 0, std::cos(angle)};
    }
    /// From the wall into the field, as weapons look for targets.
    Ray aim()
    {
        const Vec3 eye(random.range(-10.f, 10.f), Height / 2, 0);
        return {eye, normalise(place() - eye)};
    }
    void move()
    {
        for (size_t i = 0; i < places.size(); ++i) {
            places[i] += speeds[i];
            // remainder takes off the nearest multiple of 20, which keeps x between -10 and 10:
            // 10.01 becomes -9.99, where fmod would leave it as it is.
            places[i].x = std::remainder(places[i].x, 20.f); // round the field, to and fro
            places[i].z = places[i].z < 0 ? 40 : places[i].z;
        }
    }
};

/// Of the fastest round: others may have used the processor meanwhile.
template <class Frame> double microseconds(Frame&& frame)
{
    // 1e9 microseconds are over 16 minutes, so the first round replaces this.
    double fastest = 1e9;
    for (int round = 0; round < Rounds; ++round)
        fastest = std::min(fastest, bench::timeOf<std::micro>([&] {
            for (int i = 0; i < Frames; ++i)
                frame();
        }));
    return fastest / Frames;
}

double measureOurs()
{
    Engine engine{{}};
    Battle battle;
    std::vector<Object*> enemies;
    for (int i = 0; i < Enemies; ++i) {
        Object& enemy = create("enemy");
        auto& capsule = enemy.add<CapsuleCollider>();
        capsule.radius = Radius;
        capsule.height = Height;
        enemies.push_back(&enemy);
    }
    Colliders& colliders = Colliders::current();
    Hit hits[16];
    Collider* found[64];
    return microseconds([&] {
        battle.move();
        for (size_t i = 0; i < enemies.size(); ++i)
            enemies[i]->setPosition(battle.places[i]);
        // After all moves and before the first query, so that the answers belong to this frame's
        // places.
        colliders.sync();
        for (int i = 0; i < Queries; ++i) {
            colliders.sweepSphere(
                battle.place(), SweepRadius, battle.direction(), SweepWay, LayerMask::all(), hits);
            colliders.overlapSphere(battle.place(), OverlapRadius, LayerMask::all(), found);
            colliders.ray(battle.aim(), RayWay, LayerMask::all(), hits);
        }
    });
}

btVector3 of(Vec3 v)
{
    return {v.x, v.y, v.z};
}

struct AllContacts final : btCollisionWorld::ContactResultCallback {
    int count = 0;
    // Bullet calls this for a contact point, not for an object, so one enemy can add more than
    // one.
    btScalar addSingleResult(btManifoldPoint&, const btCollisionObjectWrapper*, int, int,
        const btCollisionObjectWrapper*, int, int) override
    {
        ++count;
        return 0;
    }
};

double measureBullet()
{
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btCollisionWorld world(&dispatcher, &broadphase, &configuration);
    // Bullet wants the distance between the centres of the two round ends: 1.8 - 2 * 0.4 = 1, and
    // with both ends it is 1.8 again. All enemies share this shape.
    btCapsuleShape capsule(Radius, Height - 2 * Radius);
    btSphereShape sweeping(SweepRadius), overlapping(OverlapRadius);
    Battle battle;
    std::vector<std::unique_ptr<btCollisionObject>> enemies;
    for (int i = 0; i < Enemies; ++i) {
        enemies.push_back(std::make_unique<btCollisionObject>());
        enemies.back()->setCollisionShape(&capsule);
        world.addCollisionObject(enemies.back().get());
    }
    // Stays outside the world: contactTest takes any object and needs its shape and place.
    btCollisionObject area;
    area.setCollisionShape(&overlapping);
    const double time = microseconds([&] {
        battle.move();
        for (size_t i = 0; i < enemies.size(); ++i)
            enemies[i]->getWorldTransform().setOrigin(of(battle.places[i]));
        // setOrigin changes the object alone; without this the broadphase would search the boxes
        // of the frame before.
        world.updateAabbs();
        for (int i = 0; i < Queries; ++i) {
            btTransform from = btTransform::getIdentity(), to = from;
            const Vec3 start = battle.place();
            from.setOrigin(of(start));
            to.setOrigin(of(start + battle.direction() * SweepWay));
            // Keeps the nearest hit, while the callback of the ray below collects all of them.
            btCollisionWorld::ClosestConvexResultCallback swept(from.getOrigin(), to.getOrigin());
            world.convexSweepTest(&sweeping, from, to, swept);
            area.getWorldTransform().setOrigin(of(battle.place()));
            AllContacts contacts;
            world.contactTest(&area, contacts);
            const Ray aim = battle.aim();
            btCollisionWorld::AllHitsRayResultCallback ray(of(aim.origin), of(aim.at(RayWay)));
            world.rayTest(of(aim.origin), of(aim.at(RayWay)), ray);
        }
    });
    // The world has plain pointers to the enemies, and these are destroyed before it because they
    // were declared later. So they have to leave it first.
    for (const auto& enemy : enemies)
        world.removeCollisionObject(enemy.get());
    return time;
}

const bench::Register All{{"queries_us", "us", measureOurs}, {"queries_bullet_us", "us", measureBullet}};

} // namespace
