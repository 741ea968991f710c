#pragma once

#include "castle/hub/StoryActScrollViewWidget.h"
#include "castle/map/StoryMapField.h"

namespace Corvane {

/// Lets the land of the map follow its list, and keeps the mark and the battle button on the chosen stage.
class StoryMapWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(StoryMapWidget, ScreenWidget)
    FIELD(eng::Handle<StoryActScrollViewWidget>, m_ActScrollView);
    FIELD(eng::Handle<StoryActScrollView>, m_View);
    FIELD(eng::Handle<eng::Rectangle>, m_Mark); // a ring below the chosen entry
    FIELD(eng::Handle<eng::Rectangle>, m_Buttons); // ... and what can be done with it, above all others
    FIELD(float, m_ButtonsBelow)
        = 144; // so far they lie below their entry; above it where others are in the way

public:
    /// In the list's own units, from its middle.
    eng::Vec2 PlaceOf(float entry) const;

private:
    void Initialize(IContext& context) override;
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    void OnListFilled(const std::vector<StoryActPair>& entries)
    {
        Service<StoryMapField>().SetEntries(entries);
    }
    void OnEntryChanged() { m_Newest = m_ActScrollView->NewestIndex(); }
    void OnUpdatePosition(float position);
    void OnUpdate(float time, bool isTopScreen) override;
    bool IsInTheWay(int chosen) const; // another entry or the bar, of the buttons below this one

    int m_Newest = 0; // the entry that the commander stands beside
};

} // namespace Corvane
