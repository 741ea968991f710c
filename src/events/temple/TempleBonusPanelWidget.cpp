#include "core/ui/ImageExtensions.h"
#include "events/temple/TempleService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/tooltips/ExplainedWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// A blessing in force; a touch tells what it does, and how long.
class TempleBlessingItemWidget final : public ExplainedWidget {
    DESCRIBED(TempleBlessingItemWidget, ExplainedWidget)
    FIELD(eng::Handle<eng::Image>, m_BlessingIcon);
    FIELD(LocalizedTermId, m_Text); // {0}: its power, {1}: what it makes stronger, {2}: the time left
    TooltipScreenSceneryData m_Told;

public:
    void Show(const BlessingSetting& blessing, eng::DateTime end) // UTC
    {
        const auto& time = Service<ITimeService>();
        eng::detach(LoadSprite(m_BlessingIcon, blessing.BlessingIcon));
        m_Told.Title = blessing.BlessingName.GetTranslation();
        m_Told.Text = m_Text.GetTranslationFormatted(blessing.GetPower(),
            blessing.BlessingDescription.GetTranslation(), time.GetLocalizedTime(end - time.UtcNow()));
    }

private:
    TooltipScreenSceneryData Explain() const override { return m_Told; }
};

/// All blessings that the player has now. Without any it stays away.
class TempleBonusPanelWidget final : public ScreenWidget {
    DESCRIBED(TempleBonusPanelWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_ActiveGroup);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<TempleBlessingItemWidget>, m_Widget); // the first child of the content

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const auto& temple = Service<TempleService>();
        std::vector<std::pair<const BlessingSetting*, eng::DateTime>> blessings;
        if (const WeeklyBlessing* weekly = temple.GetWeeklyBlessing())
            blessings.emplace_back(weekly, temple.GetPeriodEnd());
        for (const DailyBlessingSlot& slot : temple.GetSlots())
            if (slot.State == BlessingState::Active && slot.m_BlessingId.IsKnown())
                blessings.emplace_back(&*slot.m_BlessingId, slot.m_EndTime);
        const auto items
            = PopulateChildWidgets(*m_Content, *m_Widget, blessings.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < items.size(); ++i)
            items[i]->Show(*blessings[i].first, blessings[i].second);
        m_ActiveGroup->setActive(!blessings.empty());
        return eng::finished();
    }
};

} // namespace Corvane
