#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "inventory/InventoryIds.h"
#include "ui/tooltips/ExplainedWidget.h"

namespace Corvane {

/// How much the player has of one currency, kept up to date while it is shown. It rolls up to more, and falls
/// to less at once.
class CurrencyCounterWidget : public ExplainedWidget {
    DESCRIBED(CurrencyCounterWidget, ExplainedWidget)
    FIELD(ItemSettingsID, m_Id);
    FIELD(eng::Handle<eng::Image>, m_Icon); // none: the template's own
    FIELD(eng::Handle<TextHandler>, m_Count); // and of how much, where there is a limit
    FIELD(eng::Colour, m_OverflowColor) = eng::rgb(0xCDF28C); // more than that
    FIELD(float, m_PauseSeconds) = 0.2f; // until a screen begins to come that shows the gain first
    FIELD(float, m_RollSeconds) = 0.5f;

public:
    void SetItem(const ItemSettingsID& item); // in place of the template's

protected:
    void OnShow(bool isOnTop) override;
    void OnUpdate(float time, bool isTopScreen) override;
    void Refresh();
    virtual int GetLimit() const; // INT_MAX: none

private:
    void created() override { m_DefaultColor = m_Count->GetColor(); }
    void OnHide(bool stayOnStack, bool isOnTop) override;
    TooltipScreenSceneryData Explain() const override;
    void Show(double count);

    eng::Colour m_DefaultColor;
    double m_Shown = -1; // none yet
    int m_Arrived = 0;
    double m_Speed = 0; // a second
    float m_Pause = 0;
};

} // namespace Corvane
