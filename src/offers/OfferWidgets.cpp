#include "core/ui/ImageExtensions.h"
#include "offers/OfferEntryWidget.h"
#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "userdata/time/ITimeService.h"

#include <set>

// Ways to what is on offer.
namespace Corvane {

void OfferEntryWidget::Show(const OfferEntry& entry)
{
    m_Open = entry.Open;
    eng::detach(LoadSprite(m_ProductIcon, m_IsLarge ? entry.Picture : entry.Icon));
    if (m_ProductName)
        m_ProductName->SetText(entry.Name);
    const eng::TimeSpan left = entry.End - Service<ITimeService>().Now();
    const bool isOver = left.ticks() <= 0; // its reward waits
    m_TimeGroup->setActive(!isOver && entry.End != eng::DateTime::max()
        && left.totalHours() <= static_cast<double>(m_HoursInSight));
    m_TimerWidget->SetEndTime(entry.End);
    m_Notification->setActive(entry.IsNew);
    if (m_FreeGroup)
        m_FreeGroup->setActive(entry.IsFree);
}

void OfferEntryWidget::ShowFirst(const std::vector<SpecialOfferSettingID>& offers)
{
    const std::optional<OfferEntry> entry = FindFirstEntry(Context(), offers);
    object().setActive(entry.has_value());
    if (entry)
        Show(*entry);
}

/// What is on offer, the next to end first.
class CombinedOffersWidget final : public ScreenWidget {
    DESCRIBED(CombinedOffersWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_OffersContent);
    FIELD(eng::Handle<OfferEntryWidget>, m_Widget); // what each row is a copy of
    FIELD(bool, m_OnlyShop) = false; // those that belong there; without any it hides
    FIELD(int, m_MaxCount) = 0; // of rows, then news come first; 0: there is room for all
    FIELD(eng::Handle<eng::Object>, m_MoreGroup); // while there are more; may be none
    FIELD(eng::Handle<eng::Object>, m_NoOffersGroup); // may be none
    std::set<std::string> m_News; // by name: they keep their places until the screen is opened again

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_News.clear();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(OfferMessages::SPECIAL_OFFER_CHANGED, {this, &CombinedOffersWidget::Refresh});
        Follow(SpendingRewardMessages::SPENDING_REWARD_CHANGED, {this, &CombinedOffersWidget::Refresh});
    }
    void Refresh()
    {
        std::vector<OfferEntry> entries = GetOfferEntries(Context());
        if (m_OnlyShop)
            std::erase_if(entries, [](const OfferEntry& entry) { return !entry.IsInShop; });
        if (m_NoOffersGroup)
            m_NoOffersGroup->setActive(entries.empty());
        else
            object().setActive(!entries.empty());
        const bool hasMore = m_MaxCount > 0 && std::ssize(entries) > m_MaxCount;
        if (m_MoreGroup)
            m_MoreGroup->setActive(hasMore);
        if (hasMore) {
            for (const OfferEntry& entry : entries)
                if (entry.IsNew)
                    m_News.insert(entry.Name);
            std::ranges::sort(entries, {}, [this](const OfferEntry& entry) {
                return std::tuple(!m_News.contains(entry.Name), entry.End, std::string_view(entry.Name));
            });
            entries.erase(entries.begin() + m_MaxCount, entries.end());
        }
        const std::vector<OfferEntryWidget*> rows
            = PopulateChildWidgets(*m_OffersContent, *m_Widget, entries.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < rows.size(); ++i)
            rows[i]->Show(entries[i]);
    }
};

/// The merchant in front of the castle: shows the first offer, and leads to it, or to all when there are
/// more.
class MainMenuSpecialOfferWidget final : public ScreenWidget {
    DESCRIBED(MainMenuSpecialOfferWidget, ScreenWidget)
    FIELD(eng::Handle<OfferEntryWidget>, m_MiniWidget);
    FIELD(ScenerySettingId, m_AllOffers);

    void OnShow(bool) override
    {
        Follow(OfferMessages::SPECIAL_OFFER_CHANGED, {this, &MainMenuSpecialOfferWidget::Refresh});
    }
    void Refresh()
    {
        std::vector<OfferEntry> entries = GetOfferEntries(Context());
        std::erase_if(entries, [](const OfferEntry& entry) { return !entry.IsOnMainScreen; });
        m_MiniWidget->object().setActive(!entries.empty());
        if (entries.empty())
            return;
        OfferEntry first = *std::ranges::max_element(entries, {}, &OfferEntry::Priority);
        first.IsNew = std::ranges::any_of(entries, &OfferEntry::IsNew);
        if (entries.size() > 1)
            first.Open = [&sceneries = Service<ISceneryService>(), all = m_AllOffers]() -> eng::Task<> {
                return WaitForLeave(sceneries, all);
            };
        m_MiniWidget->Show(first);
    }
    static eng::Task<> WaitForLeave(ISceneryService& sceneries, ScenerySettingId scenery)
    {
        co_await sceneries.Show(scenery).WaitForHide();
    }
};

} // namespace Corvane
