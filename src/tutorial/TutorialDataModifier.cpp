#include "tutorial/TutorialDataModifier.h"

namespace Corvane {

eng::Task<> ProcessMods(const TutorialMods& mods, const IContextProvider& scenes)
{
    for (const auto& mod : mods)
        if (mod)
            co_await mod->Process(scenes);
}

} // namespace Corvane
