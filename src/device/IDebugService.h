#pragma once

#include "core/Locatable.h"
#include "engine/base/Error.h"

#include <functional>
#include <string>

namespace Corvane {

/// What developers type into the console.
struct DebugCommand {
    std::string Name;
    std::string Help; // one line
    std::function<void(const std::string& rest)> Run; // with what follows the name
};

/// What follows a command's name, as in "give 500 Items/Currencies/Coins": a number, and the path or id of
/// settings. Throws when there are none.
template <class Id> std::pair<int, Id> ReadOrder(const std::string& order)
{
    size_t end = 0;
    const int number = std::stoi(order, &end);
    Id id;
    id.setText(std::string_view(order).substr(std::min(end + 1, order.size())));
    if (!id.IsValid())
        throw eng::Error(eng::ErrorKind::Argument, "there is no such thing: " + order);
    return {number, id};
}

/// What developers look at while the game runs.
class IDebugService : public virtual Locatable {
public:
    /// `./run --developer` says so. Players never see anything of this.
    static inline bool IsForDevelopers = false;

    virtual void ToggleFPSView() = 0; // the frames a second, over everything else
    virtual void ShowScreen() = 0; // the console
    virtual void CloseScreen() = 0;
    virtual void AddCommand(DebugCommand command) = 0; // in place of one of the same name
};

} // namespace Corvane
