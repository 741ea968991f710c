#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"

#include <string>
#include <vector>

namespace Corvane {

/// Others' software that pays players for doing what others want, in a currency of its own. Like all of them
/// it may fail, or never answer.
class IOfferWallProvider : public virtual Locatable {
public:
    virtual eng::Task<bool> Connect(std::string userId) = 0; // whether it can be used
    virtual void SetUserTags(const std::vector<std::string>& tags) = 0; // in place of the earlier ones

    virtual void Prepare(const std::string& placement) = 0;
    virtual bool IsReady(const std::string& placement) const = 0;
    virtual eng::Task<bool> Show(std::string placement) = 0; // until it's closed: whether something was done

    virtual eng::Task<int> GetBalance() = 0;
    virtual eng::Task<bool> Spend(int amount) = 0; // false: nothing was taken
};

} // namespace Corvane
