/*
 * Measures what a step of the engine's motion costs, with 256 animated enemies or with 200 tweens.
 * Each measurement sets up an engine with its objects and then calls measureStep, which works on
 * whatever the current engine holds and gives the average of 2000 steps.
 */
#include "Measure.h"
#include "engine/app/Engine.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tweens.h"
#include "engine/render/ModelRenderer.h"

namespace {

using namespace eng;

constexpr int Frames = 2000;

/// Of one step of everything that moves, in microseconds.
double measureStep()
{
    // Ten steps before the clock starts, so that what happens just once at the beginning isn't
    // counted.
    for (int i = 0; i < 10; ++i)
        Motion::current().advance();
    const double time = bench::timeOf<std::micro>([] {
        for (int i = 0; i < Frames; ++i) {
            // Time goes first, so that the motion after it sees a new moment. 2000 steps make
            // about 33 seconds.
            Time::current().advance(1.0 / 60);
            Motion::current().advance();
        }
    });
    return time / Frames;
}

double measureAnimators()
{
    Engine engine{{}};
    const AssetRef<Model> grunt = readModel(assetFiles().readText("models/enemy-grunt.json"), "enemy-grunt");
    const AssetRef<AnimatorPlan> plan = readAnimatorPlan(
        "<Animator><bool name='Idle'/><trigger name='Die'/><state name='Walk' clip='walk'/><state name='Die' "
        "clip='die'/><change to='Die' when='Die'/><change to='Walk' when='Idle'/></Animator>",
        "plan");
    // All enemies share one model and one plan. Nothing here sets Idle or Die, so the plan's
    // conditions are there but not triggered.
    for (int i = 0; i < 256; ++i) {
        Object& enemy = create("enemy");
        enemy.add<ModelRenderer>().setModel(grunt);
        enemy.add<Animator>().setPlan(plan);
    }
    return measureStep();
}

double measureTweens()
{
    Engine engine{{}};
    for (int i = 0; i < 200; ++i)
        tween::moveLocal(create("coin"), Vec3(1, 2, 3), 1e6);
    return measureStep();
}

const bench::Register All{{"animators_us", "us", measureAnimators}, {"tweens_us", "us", measureTweens}};

} // namespace
