#include "cards/screens/BasicCardWidget.h"
#include "core/ui/ImageExtensions.h"
#include "engine/ui/ScrollView.h"
#include "offers/OfferEntryWidget.h"
#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "shop/ShopCommonSetting.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/OwnTiles.h"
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
    m_TimerWidget->SetEndTime(entry.EndsWithGame ? eng::DateTime::min() : entry.End);
    if (m_TimeText && entry.EndsWithGame) {
        m_TimeGroup->setActive(true);
        m_TimeText->SetText(Settings<ShopCommonSetting>().SessionTimeText.GetTranslation());
    }
    m_Notification->setActive(entry.IsNew);
    if (m_FreeGroup)
        m_FreeGroup->setActive(entry.IsNew && entry.Product.IsEmpty());
    if (m_Rewards)
        m_Rewards->LoadRewards(entry.Goods);
    if (m_BuyButton)
        m_BuyButton->SetProduct(entry.Product);
    if (m_Labels) {
        m_Labels->object().setActive(!entry.Product.IsEmpty());
        if (!entry.Product.IsEmpty())
            m_Labels->SetProduct(entry.Product);
    }
}

void OfferEntryWidget::ShowFirst(const std::vector<SpecialOfferSettingID>& offers, eng::TimeSpan sinceStart)
{
    const std::optional<OfferEntry> entry = FindFirstEntry(Context(), offers, sinceStart);
    object().setActive(entry.has_value());
    if (entry)
        Show(*entry);
}

/// What is on offer, the next to end first; in the shop what matters most.
class CombinedOffersWidget final : public ScreenWidget {
    DESCRIBED(CombinedOffersWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_OffersContent);
    FIELD(eng::Handle<OfferEntryWidget>, m_Widget); // what each row is a copy of
    FIELD(bool, m_OnlyShop) = false; // those that belong there; without any it hides
    FIELD(bool, m_OnlySpending) = false; // no special offers
    FIELD(std::vector<SpecialOfferSettingID>, m_AllowedOfferIds); // only these; none: all
    FIELD(std::vector<SpecialOfferSettingID>, m_ProhibitedOfferIds);
    FIELD(std::vector<UniqueOffersTypeSettingId>, m_AllowedSpendingIds); // the same for spending offers
    FIELD(std::vector<UniqueOffersTypeSettingId>, m_ProhibitedSpendingIds);
    FIELD(int, m_MaxCount) = 0; // of rows, then news come first; 0: there is room for all
    FIELD(eng::Handle<eng::Object>, m_MoreGroup); // while there are more; may be none
    FIELD(eng::Handle<eng::Object>, m_NoOffersGroup); // may be none
    FIELD(
        eng::Handle<eng::ScrollView>, m_ScrollRect); // who has come past an offer there knows it; may be none
    std::set<std::string> m_News; // by name: they keep their places until the screen is opened again
    OwnTiles<OfferEntryWidget> m_Tiles;
    int m_Load = 0; // the newest
    std::vector<std::pair<eng::Handle<eng::Rectangle>, SpecialOfferSettingID>> m_New; // and where they stand
    std::vector<SpecialOfferSettingID> m_Noticed; // they keep their badges until the player goes

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_News.clear();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(OfferMessages::SPECIAL_OFFER_CHANGED, {this, &CombinedOffersWidget::Refresh});
        Follow(SpendingRewardMessages::SPENDING_REWARD_CHANGED, {this, &CombinedOffersWidget::Refresh});
        Follow(Service<IPurchaseService>().ProductsChanged, {this, &CombinedOffersWidget::Refresh}); // prices
    }
    void OnUpdate(float, bool) override
    {
        std::erase_if(m_New, [this](const auto& offer) {
            const bool isSeen = m_ScrollRect && offer.first && m_ScrollRect->isVisible(*offer.first);
            if (isSeen)
                m_Noticed.push_back(offer.second);
            return isSeen;
        });
    }
    void OnHide(bool, bool) override
    {
        for (const SpecialOfferSettingID& offer : std::exchange(m_Noticed, {}))
            Service<SpecialOfferService>().SetNoticed(offer);
    }
    void Refresh() { eng::detach(LoadAndShow()); }

    bool IsShown(const OfferEntry& entry) const
    {
        const auto allows = [](const auto& allowed, const auto& prohibited, const auto& id) {
            return id.IsEmpty()
                || ((allowed.empty() || std::ranges::count(allowed, id) > 0)
                    && std::ranges::count(prohibited, id) == 0);
        };
        return (!m_OnlyShop || entry.IsInShop) && (!m_OnlySpending || entry.Id.IsEmpty())
            && allows(m_AllowedOfferIds, m_ProhibitedOfferIds, entry.Id)
            && allows(m_AllowedSpendingIds, m_ProhibitedSpendingIds, entry.Spending);
    }
    auto GetRank(const OfferEntry& entry, bool newsFirst) const // the lowest stands first
    {
        return std::tuple(newsFirst && !m_News.contains(entry.Name), m_OnlyShop ? -entry.Priority : 0,
            entry.End, std::string_view(entry.Name));
    }

    /// At once, unless an offer brings a tile that isn't loaded yet.
    eng::Task<> LoadAndShow()
    {
        const int load = ++m_Load;
        std::vector<OfferEntry> entries = GetOfferEntries(Context());
        std::erase_if(entries, [this](const OfferEntry& entry) { return !IsShown(entry); });
        std::vector<eng::AssetAddress> tiles;
        std::ranges::transform(entries, std::back_inserter(tiles), &OfferEntry::Tile);
        co_await m_Tiles.Load(tiles, eng::life(*this));
        if (load == m_Load) // else a newer one knows better what runs
            Show(std::move(entries));
    }
    void Show(std::vector<OfferEntry> entries)
    {
        if (m_NoOffersGroup)
            m_NoOffersGroup->setActive(entries.empty());
        else
            object().setActive(!entries.empty());
        const bool hasMore = m_MaxCount > 0 && std::ssize(entries) > m_MaxCount;
        if (m_MoreGroup)
            m_MoreGroup->setActive(hasMore);
        for (const OfferEntry& entry : entries)
            if (entry.IsNew)
                m_News.insert(entry.Name);
        std::ranges::sort(entries, {}, [&](const OfferEntry& entry) { return GetRank(entry, hasMore); });
        if (hasMore)
            entries.erase(entries.begin() + m_MaxCount, entries.end());
        std::vector<eng::AssetAddress> tiles;
        std::ranges::transform(entries, std::back_inserter(tiles), &OfferEntry::Tile);
        const std::vector<OfferEntryWidget*> rows
            = m_Tiles.Populate(*m_OffersContent, *m_Widget, tiles, Widgets());
        m_New.clear();
        for (size_t i = 0; i < rows.size(); ++i) {
            rows[i]->object().setName(entries[i].Name);
            rows[i]->Show(entries[i]);
            if (entries[i].IsNew && !entries[i].Id.IsEmpty())
                m_New.emplace_back(&eng::Rectangle::require(rows[i]->object()), entries[i].Id);
        }
    }
};

/// The merchant in front of the castle: shows the first offer, and leads to it, or to all when there are
/// more.
class MainMenuSpecialOfferWidget final : public ScreenWidget {
    DESCRIBED(MainMenuSpecialOfferWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<OfferEntryWidget>, m_MiniWidget); // in it, for offers that bring none of their own
    FIELD(ScenerySettingId, m_AllOffers);
    FIELD(eng::Handle<eng::Object>, m_CountGroup); // while there are more than one
    FIELD(eng::Handle<TextHandler>, m_CountText);
    OwnTiles<OfferEntryWidget> m_Tiles;
    int m_Load = 0; // the newest

    void OnShow(bool) override
    {
        Follow(OfferMessages::SPECIAL_OFFER_CHANGED, {this, &MainMenuSpecialOfferWidget::Refresh});
    }
    void Refresh() { eng::detach(LoadAndShow()); }
    eng::Task<> LoadAndShow()
    {
        const int load = ++m_Load;
        std::vector<OfferEntry> entries = GetOfferEntries(Context());
        std::erase_if(entries, [](const OfferEntry& entry) { return !entry.IsOnMainScreen; });
        m_Content->setActive(!entries.empty());
        m_CountGroup->setActive(entries.size() > 1);
        if (entries.empty())
            co_return;
        OfferEntry first = *std::ranges::max_element(entries, {}, &OfferEntry::Priority);
        first.IsNew = std::ranges::any_of(entries, &OfferEntry::IsNew);
        m_CountText->SetText(std::to_string(entries.size()));
        if (entries.size() > 1)
            first.Open = [&sceneries = Service<ISceneryService>(), all = m_AllOffers]() -> eng::Task<> {
                return WaitForLeave(sceneries, all);
            };
        co_await m_Tiles.Load({first.SmallTile}, eng::life(*this));
        if (load == m_Load)
            m_Tiles.Populate(*m_Content, *m_MiniWidget, {first.SmallTile}, Widgets()).front()->Show(first);
    }
    static eng::Task<> WaitForLeave(ISceneryService& sceneries, ScenerySettingId scenery)
    {
        co_await sceneries.Show(scenery).WaitForHide();
    }
};

/// A place on any screen for one of some offers, in its first hours. Beside a card it's only for those that
/// bring more of it.
class LimitedOfferWidget final : public ScreenWidget {
    DESCRIBED(LimitedOfferWidget, ScreenWidget)
    FIELD(std::vector<SpecialOfferSettingID>, m_AllowedByTimeOfferIds); // the first that runs
    FIELD(eng::TimeSpan, m_TimeSinceStartup) { eng::TimeSpan::TicksPerDay };
    FIELD(eng::Handle<BasicCardWidget>, m_Card); // may be none
    FIELD(eng::Handle<OfferEntryWidget>, m_Widget);
    UnitSettingId m_Unit; // that the card shows

    void OnShow(bool) override
    {
        Follow(OfferMessages::SPECIAL_OFFER_CHANGED, {this, &LimitedOfferWidget::Refresh});
    }
    void OnUpdate(float, bool) override
    {
        if (m_Card && m_Card->GetCard() != m_Unit)
            Refresh();
    }
    void Refresh()
    {
        m_Unit = m_Card ? m_Card->GetCard() : UnitSettingId();
        std::vector<SpecialOfferSettingID> offers = m_AllowedByTimeOfferIds;
        std::erase_if(
            offers, [this](const SpecialOfferSettingID& offer) { return m_Card && !Brings(*offer); });
        m_Widget->ShowFirst(offers, m_TimeSinceStartup);
    }
    bool Brings(const SpecialOfferSetting& offer) const
    {
        return std::ranges::any_of(offer.GetProducts(offer.GetSegmentIndex(Context())),
            [this](const ShopProductSettingsId& product) {
                return std::ranges::any_of(
                    product->GetRewards(), [this](const InventoryItemCreateData& reward) {
                        return reward.Sid.GetGuid() == m_Unit.GetGuid();
                    });
            });
    }
};

} // namespace Corvane
