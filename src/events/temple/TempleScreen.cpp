#include "abilities/attributes/AttributeProvider.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "core/ui/ImageExtensions.h"
#include "events/temple/TempleGrove.h"
#include "events/temple/TempleService.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "quests/IUserLevelService.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// One altar: its blessing burns, or can be lit.
class BlessingWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BlessingWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Block>, m_Face);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Power);
    FIELD(eng::Handle<TextHandler>, m_What);
    FIELD(eng::Handle<TextHandler>, m_State);
    FIELD(LocalizedTermId, m_ForText); // {0}: how long it would burn
    FIELD(LocalizedTermId, m_BurningText);
    FIELD(LocalizedTermId, m_SpentText);
    FIELD(eng::Handle<PayButtonWidget>, m_PayButton);
    FIELD(eng::Handle<eng::Object>, m_TimeGroup); // while it burns
    FIELD(eng::Handle<TimerWidget>, m_Timer);
    std::string m_Gain; // in damage or health, of lighting it

public:
    void Initialize(IContext&) override { m_PayButton->Bought.add({this, &BlessingWidget::TellGain}); }

    void Show(const DailyBlessingSlot& slot, const ShopProductSettingsId& product)
    {
        const DailyBlessing& blessing = *slot.m_BlessingId;
        const bool isActive = slot.State == BlessingState::Active;
        const bool isSpent = slot.State == BlessingState::Expired;
        m_Face->setHue(isSpent ? "stone" : blessing.Hue);
        m_Face->setRing(isActive ? 9 : 0);
        eng::detach(LoadSprite(m_Icon, blessing.BlessingIcon));
        m_Power->SetText(blessing.GetPower());
        m_What->SetText(blessing.BlessingDescription.GetTranslation());
        const std::string time = Service<ITimeService>().GetLocalizedTime(blessing.Duration);
        m_State->SetText(isActive ? m_BurningText.GetTranslation()
                : isSpent         ? m_SpentText.GetTranslation()
                                  : m_ForText.GetTranslationFormatted(time));
        std::string text = m_State->GetText();
        if (slot.State == BlessingState::Ready) {
            AttributeProvider bonus;
            bonus.Initialize(blessing.m_AttributeProviderSetting, Service<IUserLevelService>().GetLevel());
            const auto& advisor = Service<IUpgradeAdvisor>();
            m_Gain = advisor.DescribeBonus(bonus);
            for (const std::string& line :
                {m_Gain, advisor.DescribeOnTop(blessing.m_AttributeProviderSetting)})
                text += line.empty() ? "" : "\n" + line;
        }
        m_PayButton->SetUse({.Icon = blessing.BlessingIcon,
            .Name = blessing.GetPower() + " " + blessing.BlessingDescription.GetTranslation(),
            .Description = text});
        m_PayButton->SetProduct(slot.State == BlessingState::Ready ? product : ShopProductSettingsId());
        m_TimeGroup->setActive(isActive);
        m_Timer->SetEndTime(slot.m_EndTime);
    }

private:
    void TellGain() { Service<IFlyOverManager>().HintIfAny(m_Gain); }
};

/// The temple in its grove: the blessing of this period, and the altars. What burns there is seen above them.
class TempleScreen final : public SimpleScreen {
    DESCRIBED(TempleScreen, SimpleScreen)
    FIELD(eng::AssetRef<TempleGrove>, m_Grove);
    FIELD(eng::Handle<TextHandler>, m_Burning);
    FIELD(LocalizedTermId, m_BurningText); // {0} of {1}
    FIELD(eng::Handle<TextHandler>, m_Name); // of the period's blessing
    FIELD(eng::Handle<TextHandler>, m_Power);
    FIELD(eng::Handle<TextHandler>, m_What);
    FIELD(eng::Handle<TimerWidget>, m_PeriodTimer);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<BlessingWidget>, m_Blessing); // the first child of the content
    FIELD(eng::Handle<TimerWidget>, m_OffersTimer);
    FIELD(eng::Handle<PayButtonWidget>, m_RefreshButton);
    eng::Handle<TempleGrove> m_OpenGrove;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        if (!m_OpenGrove)
            m_OpenGrove = &AddToWorld(*m_Grove);
        return eng::finished();
    }
    void OnShow(bool) override { Follow(Service<TempleService>().Changed, {this, &TempleScreen::Refresh}); }

    void Refresh()
    {
        const auto& temple = Service<TempleService>();
        const auto& settings = Settings<TempleCommonSetting>();
        m_Burning->SetText(
            m_BurningText.GetTranslationFormatted(temple.GetActiveCount(), temple.GetBlessingCount()));
        if (const WeeklyBlessing* weekly = temple.GetWeeklyBlessing()) {
            m_Name->SetText(weekly->BlessingName.GetTranslation());
            m_Power->SetText(weekly->GetPower());
            m_What->SetText(weekly->BlessingDescription.GetTranslation());
            m_OpenGrove->ShowFigure(weekly->TempleVisual);
        }
        m_PeriodTimer->SetEndTime(temple.GetPeriodEnd());
        m_OffersTimer->SetEndTime(temple.GetNextOffers());

        const std::span<const DailyBlessingSlot> slots = temple.GetSlots();
        const auto widgets
            = PopulateChildWidgets(*m_Content, *m_Blessing, slots.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i) {
            widgets[i]->object().setActive(slots[i].m_BlessingId.IsValid());
            if (slots[i].m_BlessingId.IsValid())
                widgets[i]->Show(slots[i], settings.SlotProducts[i]);
            m_OpenGrove->ShowFlame(i, slots[i].State == BlessingState::Active);
        }
        m_RefreshButton->SetProduct(
            temple.HasOtherOffers() ? settings.m_RefreshShopProductSettingsId : ShopProductSettingsId());
        Service<TempleService>().MarkSeen(); // also what comes while the player looks at it
    }
};

} // namespace Corvane
