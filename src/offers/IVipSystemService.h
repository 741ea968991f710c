#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"

#include <vector>

namespace Corvane {

/// What the VIP passes that the player holds give. Each kind of pass has some effects, and each effect is an
/// interface of its settings.
class IVipSystemService : public virtual Locatable {
public:
    /// That of the first pass which has it; none without one.
    template <class Effect> const Effect* GetEffect() const
    {
        for (const Locatable* pass : GetPasses())
            if (const auto* effect = dynamic_cast<const Effect*>(pass))
                return effect;
        return nullptr;
    }
    virtual bool HasLifeTime(const Locatable& effect) const = 0; // its pass never ends
    bool HasAnyPass() const { return !GetPasses().empty(); }
    virtual bool IsSilverActive() const = 0;
    virtual bool IsGoldActive() const = 0;
    eng::Notice<> PassesChanged;

protected:
    virtual std::vector<const Locatable*> GetPasses() const = 0; // their settings
};

} // namespace Corvane
