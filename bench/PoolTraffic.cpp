/*
 * Counts the allocations of ten seconds of steady traffic through an object pool. Traffic builds
 * an engine and a pool with five kinds and runs once in its constructor, so that whatever grows on
 * first use has grown; countAllocations then runs it again and counts. The result is a sum, not a
 * number per frame.
 */
#include "Allocations.h"
#include "Measure.h"
#include "core/pools/ObjectCache.h"
#include "engine/app/Engine.h"

namespace {

using namespace Corvane;

class Effects final : public ObjectCache<int, eng::Object> {
public:
    Effects() { Initialize("Effects"); }

private:
    void OnNewInstance(const int&, eng::Object&) override { }
};

/// Takes and returns 500 copies a second, at most 50 at the same time; each has a child.
struct Traffic {
    static constexpr int Kinds = 5, Seconds = 10;
    // Declared before the pool, so it is there first and goes last.
    eng::Engine Engine{{}};
    Effects Pool;
    std::vector<std::pair<int, eng::Object*>> Out;
    int Taken = 0;

    Traffic()
    {
        eng::Object& arrow = eng::create("arrow");
        eng::create("tip", &arrow);
        for (int kind = 0; kind < Kinds; ++kind)
            Pool.Allocate(kind, arrow, 20);
        // More than the 50 that are out at most, so this vector adds no allocations of its own.
        Out.reserve(64);
        Run();
    }
    void Run()
    {
        for (int frame = 0; frame < 50 * Seconds; ++frame) {
            for (int i = 0; i < 10; ++i) {
                // The kinds take turns, so 50 copies out are 10 of each.
                const int kind = Taken++ % Kinds;
                eng::Object* copy = Pool.Get(kind);
                copy->setParent(nullptr);
                copy->setActive(true);
                Out.emplace_back(kind, copy);
            }
            Engine.advance(0.02);
            // Nothing returns in the first four frames, which fill Out to 40. From the fifth on it
            // goes to 50 and back to 40, the oldest first.
            for (int i = 0; Out.size() > 40 && i < 10; ++i) {
                Pool.Return(Out.front().first, Out.front().second);
                Out.erase(Out.begin());
            }
        }
    }
};

double countAllocations()
{
    Traffic traffic;
    const Allocations taken;
    traffic.Run();
    return static_cast<double>(taken.since());
}

const bench::Register All{{"pool_allocations", "allocations", countAllocations}};

} // namespace
