#pragma once

#include "cards/gems/GemItemWidget.h"
#include "engine/ui/DropDown.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// A grid of gems. Players may choose to see only those for one piece of gear.
class GemListWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(GemListWidget, ScreenWidget)
    FIELD(eng::Handle<eng::DropDown>, m_GemGroups); // may be none
    FIELD(LocalizedTermId, m_AllGemsText);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<GemItemWidget>, m_GemTemplate);

public:
    /// Answers a tile for each that the player wants to see.
    std::vector<GemItemWidget*> SetGems(std::vector<int> uids);
    eng::Notice<GemItemWidget&> Clicked;
    eng::Notice<> FilterChanged; // set the gems again

private:
    void Initialize(IContext& context) override;
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override;
    void OnShow(bool isOnTop) override;
    void OnGemClicked(GemItemWidget& gem) { Clicked.tell(gem); }
    void OnFilterChanged(int);
};

} // namespace Corvane
