#pragma once

#include "engine/tasks/Task.h"
#include "engine/types/Described.h"
#include "framework/IContext.h"

#include <memory>
#include <vector>

namespace Corvane {

/// A service of the scene that is shown now: tutorials lead from one scene to the next.
template <class T> T& InScene(const IContextProvider& scenes)
{
    return scenes.GetCurrentSceneContext()->Service<T>();
}

/// Something small that a tutorial does before, between or after its steps, or the way to a quest at one of
/// its stops. Nothing undoes it but another one.
class TutorialDataModifier : public virtual Locatable {
    DESCRIBED(TutorialDataModifier)
public:
    virtual eng::Task<> Process(const IContextProvider& scenes) const = 0;
};

using TutorialMods = std::vector<std::unique_ptr<TutorialDataModifier>>;

/// One after the other. One that fails keeps the others from running.
inline eng::Task<> ProcessMods(const TutorialMods& mods, const IContextProvider& scenes)
{
    for (const auto& mod : mods)
        if (mod)
            co_await mod->Process(scenes);
}

} // namespace Corvane
