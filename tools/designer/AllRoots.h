#pragma once

#include "engine/objects/Scene.h"

namespace Corvane {

/// The top objects of all scenes, then of what outlives them.
inline std::vector<const eng::Object*> AllRoots()
{
    std::vector<const eng::Object*> all;
    for (const auto& scene : eng::Scenes::current().all())
        all.insert(all.end(), scene->roots().begin(), scene->roots().end());
    const auto& kept = eng::Scenes::current().kept().roots();
    all.insert(all.end(), kept.begin(), kept.end());
    return all;
}

/// All components of that kind below them, but for those that sleep.
template <class T> std::vector<T*> AllOf()
{
    std::vector<T*> all;
    for (const eng::Object* root : AllRoots())
        root->below(all);
    return all;
}

} // namespace Corvane
