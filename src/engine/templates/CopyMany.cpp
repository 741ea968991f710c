/*
 * Copies an object `count` times in order, going on in the next frame whenever the current turn
 * has no time left.
 */
#include "engine/templates/CopyMany.h"

#include "engine/assets/Assets.h"
#include "engine/tasks/Wait.h"

namespace eng {

Task<std::vector<Handle<Object>>> copyMany(
    Handle<Object> source, int count, Handle<Object> parent, CopyStart start)
{
    if (!source)
        throw Error(ErrorKind::Argument, "there is nothing to copy");
    std::vector<Handle<Object>> copies;
    Turn turn;
    // A count of 0 or less gives an empty list.
    for (int i = 0; i < count; ++i) {
        if (!turn.hasTime()) {
            co_await nextFrame();
            turn = {};
        }
        copies.emplace_back(&copy(*source, parent.get(), KeepPlace::Local, start));
    }
    co_return copies;
}

} // namespace eng
