#include "abilities/attributes/ElementSetting.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/hub/CastleShowcase.h"
#include "castle/wall/CastleSkinOffers.h"
#include "castle/wall/CastleSkinSelectionData.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/SkinWidget.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "events/eventery/EventeryEventSetting.h"
#include "quests/IUserLevelService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

ENUMERATION(SkinCategory, All, NatureAndMetal, FireAndIce, DarkAndLight, Events)

/// Narrows the list of castles to those of two elements, or of live events.
class SkinCategoryWidget final : public ScreenWidget {
    DESCRIBED(SkinCategoryWidget, ScreenWidget)
    FIELD(SkinCategory, m_Category) = SkinCategory::All;
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_Open);

public:
    void SetOpen(SkinCategory open) { m_Open->setActive(open == m_Category); }
    eng::Notice<SkinCategory> Clicked;

private:
    void created() override { m_Button->SetListener({this, &SkinCategoryWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(m_Category); }
};

/// The looks of the castle, in front of it: the one that is worn, or only tried on, is seen at once.
class SkinCastleScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(SkinCastleScreen, SimpleScreen)
    FIELD(std::vector<eng::Handle<SkinCategoryWidget>>, m_Categories);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<SkinWidget>, m_SkinTemplate);
    FIELD(eng::Handle<eng::Object>, m_NothingGroup); // no castle of that category can be had now
    FIELD(eng::Handle<eng::Object>, m_DescriptionGroup); // of the one that was tapped last
    FIELD(eng::Handle<TextHandler>, m_Description);

    std::vector<CastleSkinSettingsId> m_Skins;
    std::vector<SkinWidget*> m_Widgets; // one for each
    CastleSkinSettingsId m_Wanted; // it shall be seen first; may be none
    CastleSkinSettingsId m_TriedOn; // seen behind the page in place of the worn one; may be none
    bool m_IsFromEvent = false; // of that one, which waits below this screen

    CastleSkinService& Castle() const { return Service<CastleSkinService>(); }
    CastleSkinOffers& Offers() const { return Service<CastleSkinOffers>(); }

    void Initialize(IContext&) override
    {
        for (const auto& category : m_Categories)
            category->Clicked.add({this, &SkinCastleScreen::Open});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* wanted = dataDelivery.Get<CastleSkinSelectionData>();
        m_Wanted = wanted ? wanted->Skin : CastleSkinSettingsId();
        m_IsFromEvent = wanted && wanted->IsFromEvent;
        m_TriedOn = {};
        const bool isEvent = !m_Wanted.IsEmpty() && IsIn(m_Wanted, SkinCategory::Events);
        Open(isEvent ? SkinCategory::Events : SkinCategory::All);
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(Castle().Changed, {this, &SkinCastleScreen::Refresh});
        if (HasJustCome())
            ScrollTo(m_Wanted);
        else if (!m_TriedOn.IsEmpty())
            ShowInHub(m_TriedOn);
    }
    void OnBeforeHide(bool, bool) override
    {
        ShowInHub(Castle().GetEquipped());
        Offers().MarkSeen();
    }

    // --- which ones

    static const CastleSkinLiveOpsSetting* AsEventSkin(const CastleSkinSettingsId& skin)
    {
        return dynamic_cast<const CastleSkinLiveOpsSetting*>(&*skin);
    }

    bool IsIn(const CastleSkinSettingsId& skin, SkinCategory category) const
    {
        const auto& elements = Settings<ElementSettingCollection>();
        const ElementSettingId& element = skin->m_ElementSettingId;
        switch (category) {
        case SkinCategory::NatureAndMetal:
            return element == elements.m_NatureSettingId || element == elements.m_MetalSettingId;
        case SkinCategory::FireAndIce:
            return element == elements.m_FireSettingId || element == elements.m_IceSettingId;
        case SkinCategory::DarkAndLight:
            return element == elements.m_DarkSettingId || element == elements.m_LightSettingId;
        case SkinCategory::Events:
            return AsEventSkin(skin) != nullptr;
        default:
            return true;
        }
    }

    void Open(SkinCategory category)
    {
        for (const auto& button : m_Categories)
            button->SetOpen(category);
        m_Skins = Offers().GetSkins([&](const CastleSkinSettingsId& skin) { return IsIn(skin, category); });
        m_NothingGroup->setActive(m_Skins.empty());
        m_DescriptionGroup->setActive(false);
        m_Widgets
            = PopulateChildWidgets(*m_Content, *m_SkinTemplate, m_Skins.size(), Widgets(), Surplus::Hide);
        for (SkinWidget* widget : m_Widgets) {
            widget->EquipClicked.clear();
            widget->EquipClicked.add({this, &SkinCastleScreen::Equip});
            widget->PictureClicked.clear();
            widget->PictureClicked.add({this, &SkinCastleScreen::OnPicture});
            widget->EventClicked.clear();
            widget->EventClicked.add({this, &SkinCastleScreen::OpenEvent});
        }
        Refresh();
        ScrollTo({});
    }

    void ScrollTo(const CastleSkinSettingsId& skin) // or to the first one
    {
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        const auto found = std::ranges::find(m_Skins, skin);
        const auto place = found == m_Skins.end() ? 0 : static_cast<float>(found - m_Skins.begin());
        m_ScrollRect->setNormalisedPosition(
            eng::Axis::Horizontal, place / std::max(static_cast<float>(m_Skins.size()) - 1, 1.f));
        if (found != m_Skins.end())
            TryOn(skin);
    }

    // --- what they look like, and what players do with them

    void Refresh()
    {
        for (size_t i = 0; i < m_Skins.size(); ++i)
            Refresh(*m_Widgets[i], m_Skins[i]);
    }

    void Refresh(SkinWidget& widget, const CastleSkinSettingsId& skin) const
    {
        widget.SetLook({skin->m_CastleIcon, skin->m_ElementSettingId, skin->m_CastleName.GetTranslation(),
            Castle().GetPowerDescription(skin)});
        widget.SetNew(Offers().IsNew(skin));
        if (Castle().IsOwned(skin))
            return widget.ShowOwned(Castle().IsEquipped(skin));
        widget.ShowPrice(skin->m_SkinShopProduct,
            Describe(skin, DescribeChange(skin))); // the service tells when it is owned
        if (const auto* eventSkin = AsEventSkin(skin))
            ShowEvent(widget, *eventSkin);
    }

    void ShowEvent(SkinWidget& widget, const CastleSkinLiveOpsSetting& skin) const
    {
        const CastleSkinEventData event = Offers().GetEventData(skin);
        const std::string name = skin.m_EventeryEventSettingId->m_EventName.GetTranslation();
        if (event.IsEventRunning)
            widget.ShowEvent(name, SkinEventTime::End, event.EndTime);
        else if (event.IsEventPlanned)
            widget.ShowEvent(name, SkinEventTime::Start, event.StartTime);
        else if (event.IsEventLastChance)
            widget.ShowEvent(name, SkinEventTime::LastChance, event.LastChanceTime);
    }

    /// Against the castle that is worn.
    std::string DescribeChange(const CastleSkinSettingsId& skin) const
    {
        return Service<IUpgradeAdvisor>().DescribeExchange(skin->GetBonuses(),
            Castle().GetEquipped()->GetBonuses(), Service<IUserLevelService>().GetLevel());
    }

    const CastleSkinSettingsId& SkinOf(const SkinWidget& widget) const
    {
        return m_Skins[static_cast<size_t>(std::ranges::find(m_Widgets, &widget) - m_Widgets.begin())];
    }

    void OnPicture(SkinWidget& widget)
    {
        TryOn(SkinOf(widget));
        Tell(SkinOf(widget), DescribeChange(SkinOf(widget)));
    }
    void TryOn(const CastleSkinSettingsId& skin)
    {
        m_TriedOn = skin;
        ShowInHub(skin);
    }
    static std::string Describe(const CastleSkinSettingsId& skin, const std::string& change)
    {
        return skin->m_CastleDescription.GetTranslation() + (change.empty() ? "" : "\n" + change);
    }
    void Tell(const CastleSkinSettingsId& skin, const std::string& change) const
    {
        m_Description->SetText(Describe(skin, change));
        m_DescriptionGroup->setActive(true);
    }
    void ShowInHub(const CastleSkinSettingsId& skin) const // players may come here from elsewhere
    {
        if (auto* hub = Services().Get<CastleShowcase>())
            eng::detach(hub->ShowCastle(skin->m_Template));
    }
    void Equip(SkinWidget& widget)
    {
        const CastleSkinSettingsId skin = SkinOf(widget);
        const auto tellChange = Service<IUpgradeAdvisor>().Remember();
        Castle().SetEquipped(skin);
        m_TriedOn = {};
        ShowInHub(skin);
        Tell(skin, tellChange());
    }

    void OpenEvent(SkinWidget& widget)
    {
        const CastleSkinSettingsId& skin = SkinOf(widget);
        if (m_IsFromEvent && skin == m_Wanted)
            eng::detach(Service<ISceneryService>().CloseTopScenery());
        else if (Offers().GetEventData(*AsEventSkin(skin)).IsEventRunning)
            eng::detach(Castle().OpenSkinEvent(AsEventSkin(skin)->m_EventeryEventSettingId));
        else
            Tell(skin, DescribeChange(skin));
    }
};

} // namespace Corvane
