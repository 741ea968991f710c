/*
 * Turns a locator pointer that is still null into an InvalidState error naming what was asked for.
 */
#include "framework/Context.h"

#include "engine/base/Error.h"

namespace Corvane {

DependencyLocator& Context::Ask(DependencyLocator* locator, const char* name)
{
    if (!locator)
        throw eng::Error(eng::ErrorKind::InvalidState, std::string("the game has no ") + name + " yet");
    return *locator;
}

} // namespace Corvane
