#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "offers/OfferIds.h"
#include "settings/SettingObject.h"

#include <algorithm>
#include <vector>

namespace Corvane {

/// What the VIP passes that the player holds give. Each kind of pass has some effects, and each effect is an
/// interface of its settings.
class IVipSystemService : public virtual Locatable {
public:
    /// That of the first pass which has it; none without one.
    template <class Effect> const Effect* GetEffect() const
    {
        const std::vector<const Effect*> effects = GetEffects<Effect>();
        return effects.empty() ? nullptr : effects.front();
    }
    template <class Effect> std::vector<const Effect*> GetEffects() const // of all passes, for what adds up
    {
        std::vector<const Effect*> effects;
        for (const Locatable* pass : GetPasses())
            if (const auto* effect = dynamic_cast<const Effect*>(pass))
                effects.push_back(effect);
        return effects;
    }
    virtual bool HasLifeTime(const Locatable& effect) const = 0; // its pass never ends
    bool HasAnyPass() const { return !GetPasses().empty(); }
    enum class Lasting { Any, ForLife };
    /// How many of these are held; of all, if none are named.
    int CountPasses(const std::vector<VipPassSettingId>& which, Lasting lasting) const
    {
        const std::vector<const Locatable*> held = GetPasses();
        return static_cast<int>(std::ranges::count_if(held, [&](const Locatable* pass) {
            const eng::Guid& id = dynamic_cast<const SettingObject&>(*pass).GetGuid();
            return (which.empty() || std::ranges::find(which, id, &VipPassSettingId::GetGuid) != which.end())
                && (lasting == Lasting::Any || HasLifeTime(*pass));
        }));
    }
    virtual bool IsSilverActive() const = 0;
    virtual bool IsGoldActive() const = 0;
    eng::Notice<> PassesChanged;

protected:
    virtual std::vector<const Locatable*> GetPasses() const = 0; // their settings
};

} // namespace Corvane
