#pragma once

#include "castle/buildings/ResourceSystemUserData.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "ui/tooltips/ExplainedWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// A place in the store of a building. One of its groups is shown; those that a template doesn't have stay
/// away.
class ResourceItemWidget final : public ExplainedWidget {
    DESCRIBED(ResourceItemWidget, ExplainedWidget)
    FIELD(eng::Handle<eng::Object>, m_ActiveGroup); // a piece waits here
    FIELD(eng::Handle<eng::Object>, m_InProgressGroup); // the next one will
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // a higher level has it
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_CountText); // what the piece holds
    FIELD(eng::Handle<TimerWidget>, m_ProgressTimerWidget);
    FIELD(eng::Handle<eng::Block>, m_ProgressRing); // may be none
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);

public:
    void SetKind(const ResourcesSettingId& kind) { m_Kind = kind; } // of all pieces in that store
    void SetProgress(float share); // of the piece that is made here
    /// Without a piece the place is free, or locked.
    void SetResource(const ResourceData* piece, const InventoryItemCreateData& holds);
    void SetLocked();
    eng::Notice<ResourceItemWidget&> ClaimClicked;

private:
    void created() override { m_ClaimButton->SetListener({this, &ResourceItemWidget::OnClaim}); }
    void OnClaim() { ClaimClicked.tell(*this); }
    void Show(const eng::Handle<eng::Object>& group);
    TooltipScreenSceneryData Explain() const override;

    ResourcesSettingId m_Kind;
};

} // namespace Corvane
