#pragma once

#include "cards/gems/GemItemWidget.h"
#include "core/ui/TextHandler.h"

namespace Corvane {

/// Tells what a gem is and does.
class GemInfoWidget final : public ScreenWidget {
    DESCRIBED(GemInfoWidget, ScreenWidget)
    FIELD(eng::Handle<GemItemWidget>, m_Gem);
    FIELD(eng::Handle<TextHandler>, m_GemName);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<TextHandler>, m_Gain); // what it changes; without one the description ends with it

public:
    void SetGem(int uid) const;
};

} // namespace Corvane
