#pragma once

#include "core/Lifecycle.h"
#include "engine/types/Described.h"
#include "framework/UsesContext.h"

namespace Corvane {

ENUMERATION(OptionLevel, Music, Sound, CameraShake, Haptics)

/// How much the player wants of each, 0..1.
class OptionsService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

    float GetLevel(OptionLevel option) const;
    void SetLevel(OptionLevel option, float level); // counts at once, kept with `SaveChanges`
    void SaveChanges();
};

} // namespace Corvane
