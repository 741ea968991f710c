#pragma once

#include "cards/gems/GemItemWidget.h"
#include "core/ui/TextHandler.h"

namespace Corvane {

class GemInventoryItem;

/// One socket of a piece of gear: empty, or with its gem, whom or what that helps, and how much.
class GemSlotBigWidget final : public ScreenWidget {
    DESCRIBED(GemSlotBigWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup);
    FIELD(eng::Handle<GuiButton>, m_SelectButton);
    FIELD(eng::Handle<GemItemWidget>, m_Gem);
    FIELD(eng::Handle<eng::Image>, m_Helped);
    FIELD(eng::Handle<TextHandler>, m_Help);
    FIELD(eng::Handle<eng::Object>, m_FullGroup);
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup);
    FIELD(eng::Handle<eng::Object>, m_SelectedGroup);

public:
    void SetGem(const GemInventoryItem* gem); // none: it's empty
    int GetGem() const { return m_GemUid; } // -1 in an empty one
    void SetSelected(bool selected) const { m_SelectedGroup->setActive(selected); }
    void SetUsable(bool usable) const;
    eng::Notice<GemSlotBigWidget&> Clicked;

private:
    void created() override { m_SelectButton->SetListener({this, &GemSlotBigWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(*this); }

    int m_GemUid = -1;
};

} // namespace Corvane
