#pragma once

#include "cards/gems/GemItemWidget.h"
#include "core/ui/TextHandler.h"

namespace Corvane {

class GemInventoryItem;

/// Tells what a gem is and does, and what its socket gains by it.
class GemInfoWidget final : public ScreenWidget {
    DESCRIBED(GemInfoWidget, ScreenWidget)
    FIELD(eng::Handle<GemItemWidget>, m_Gem); // may be none
    FIELD(eng::Handle<TextHandler>, m_GemName);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<TextHandler>, m_Gain); // what it changes; without one the description ends with it

public:
    void SetGem(int uid) const;

private:
    std::string DescribeGain(const GemInventoryItem& gem) const;
};

} // namespace Corvane
