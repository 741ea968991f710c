#pragma once

#include "cards/screens/HeroPathWidget.h"

namespace Corvane {

/// All that a unit gains on its way up, the lowest level first.
class HeroPathScreenWidget final : public ScreenWidget {
    DESCRIBED(HeroPathScreenWidget, ScreenWidget)
    FIELD(eng::Handle<HeroPathWidget>, m_HeroPathWidgetTemplate);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<TextHandler>, m_UnlockedCount);

public:
    void SetUnit(const BaseUnitSetting& unit, int level);
    eng::Notice<HeroPathWidget&> Clicked;

private:
    void OnClicked(HeroPathWidget& step) { Clicked.tell(step); }
};

} // namespace Corvane
