#include "abilities/loot/ClaimedReward.h"
#include "core/ui/ImageExtensions.h"
#include "engine/render/Palette.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "offers/vip/VipSystemService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// One thing that a pass does.
class VipFeatureWidget final : public ScreenWidget {
    DESCRIBED(VipFeatureWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Text);
    FIELD(eng::Handle<eng::Image>, m_Icon);

public:
    void Show(const std::string& text, const eng::AssetAddress& icon)
    {
        m_Text->SetText(text);
        eng::detach(LoadSprite(m_Icon, icon));
    }
};

/// One VIP pass: what it does and brings, its price, or how long it lasts and what is to be claimed.
class VipPassWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(VipPassWidget, ScreenWidget)
    FIELD(VipPassSettingId, m_VipPassSettingId);
    FIELD(ShopProductSettingsId, m_Product);
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<eng::Image>, m_Picture);
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton);
    FIELD(eng::Handle<eng::Block>, m_BuyFace); // gold on the first pass of the list that isn't held
    FIELD(eng::Handle<TextHandler>, m_DurationText); // how many days it buys
    FIELD(LocalizedTermId, m_DurationFormat);
    FIELD(ShopProductSettingsId, m_LifeTimeProduct); // keeps the pass for good; may be none
    FIELD(eng::Handle<PayButtonWidget>, m_LifeTimeButton); // that sells it
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<eng::Object>, m_PassTimerGroup);
    FIELD(eng::Handle<TimerWidget>, m_PassEndTimer); // UTC
    FIELD(eng::Handle<eng::Object>, m_PassForeverGroup);
    FIELD(eng::Handle<eng::Object>, m_InstantRewardGroup); // until it is bought
    FIELD(eng::Handle<InventoryRewardsWidget>, m_InstantRewards);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_DailyRewards);
    FIELD(eng::Handle<eng::Object>, m_DailyRewardHead);
    FIELD(eng::Handle<eng::Object>, m_DailyRewardTimerGroup); // in its place until the next one comes
    FIELD(eng::Handle<TimerWidget>, m_DailyRewardTimer); // UTC
    FIELD(eng::Handle<eng::Object>, m_FeatureDescriptionContet);
    FIELD(eng::Handle<VipFeatureWidget>, m_FeatureDescriptionTemplate); // what each line is a copy of

    eng::Block::Tones m_OtherTones; // of the other passes' prices

    void Initialize(IContext&) override
    {
        m_ClaimButton->SetListener({this, &VipPassWidget::OnClaim});
        m_OtherTones = m_BuyFace->tones();
    }

    void OnShow(bool) override
    {
        m_Title->SetText(m_VipPassSettingId->GetItemName());
        eng::detach(LoadSprite(m_Picture, m_VipPassSettingId->m_Picture));
        m_DailyRewards->LoadRewards(m_VipPassSettingId->m_DailyRewards);
        m_InstantRewards->LoadRewards(m_VipPassSettingId->m_InstatRewards);
        const size_t features = m_VipPassSettingId->m_FeatureDescriptions.size();
        const std::vector<VipFeatureWidget*> lines = PopulateChildWidgets(
            *m_FeatureDescriptionContet, *m_FeatureDescriptionTemplate, features, Widgets(), Surplus::Hide);
        for (size_t i = 0; i < lines.size(); ++i)
            lines[i]->Show(m_VipPassSettingId->DescribeFeature(i), m_VipPassSettingId->m_FeatureIcons[i]);
        Follow(Service<VipSystemService>().PassesChanged, {this, &VipPassWidget::Refresh});
    }

    void Refresh()
    {
        const auto& passes = Service<VipSystemService>();
        const VipPassPassInventoryItem* held = passes.GetInventoryItem(m_VipPassSettingId);
        const bool isForever = passes.IsPassActiveLifeTime(m_VipPassSettingId);
        const bool hasRewards = passes.HasRewardsReady(m_VipPassSettingId);
        m_PassTimerGroup->setActive(held && !isForever);
        m_PassForeverGroup->setActive(isForever);
        m_InstantRewardGroup->setActive(!held && !m_VipPassSettingId->m_InstatRewards.empty());
        const bool isDaily = !m_VipPassSettingId->m_DailyRewards.empty();
        const bool isRewardComing = isDaily && held && !hasRewards
            && (isForever || held->GetDailyRewardResetTime() < held->GetPassEndTime());
        m_DailyRewardTimerGroup->setActive(isRewardComing);
        m_DailyRewardHead->setActive(isDaily && !isRewardComing);
        if (held) {
            m_PassEndTimer->SetEndTime(held->GetPassEndTime());
            m_DailyRewardTimer->SetEndTime(held->GetDailyRewardResetTime());
        }
        m_ClaimButton->object().setActive(hasRewards);
        const bool hasLeftRewards = !held && hasRewards; // when it ended
        m_BuyButton->SetProduct(held || hasLeftRewards ? ShopProductSettingsId() : m_Product);
        if (m_LifeTimeButton)
            m_LifeTimeButton->SetProduct(
                isForever || hasLeftRewards ? ShopProductSettingsId() : m_LifeTimeProduct);
        using eng::paletteColour;
        const eng::Block::Tones gold{
            paletteColour("gold-light"), paletteColour("gold"), paletteColour("gold-dark")};
        m_BuyFace->setTones(IsFirstOffer() ? gold : m_OtherTones);
        m_DurationText->object().setActive(m_BuyButton->object().isActive());
        const eng::DateTime now = Service<ITimeService>().UtcNow();
        const eng::TimeSpan duration = m_VipPassSettingId->GetEndTime(now, Context()) - now;
        m_DurationText->SetText(
            m_DurationFormat.GetTranslationFormatted(std::lround(std::floor(duration.totalDays()))));
    }

    bool IsFirstOffer() const
    {
        const auto& passes = Service<VipSystemService>();
        std::vector<VipPassWidget*> all;
        object().parent()->below(all);
        const auto isOffered
            = [&](const VipPassWidget* pass) { return !passes.GetInventoryItem(pass->m_VipPassSettingId); };
        const auto first = std::ranges::find_if(all, isOffered);
        return first != all.end() && *first == this;
    }

    void OnClaim()
    {
        ShowClaimed(Context(), Service<VipSystemService>().ClaimReward(m_VipPassSettingId),
            m_ClaimButton->object().position());
    }
};

/// How many of the day's free things that passes bring are left, and when the next ones come. Who has no pass
/// doesn't see it.
class VipDailyDropWidget final : public ScreenWidget {
    DESCRIBED(VipDailyDropWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Group);
    FIELD(eng::Handle<TextHandler>, m_CountText);
    FIELD(LocalizedTermId, m_CountFormat); // {0}: left, {1}: of how many
    FIELD(eng::Handle<TimerWidget>, m_Timer);

    void OnShow(bool) override
    {
        Follow(Service<VipSystemService>().PassesChanged, {this, &VipDailyDropWidget::Refresh});
        Follow(
            InventoryMessages::ITEM_CHANGE, {this, &VipDailyDropWidget::Refresh}); // others come at midnight
    }
    void Refresh()
    {
        const VipSystemService::DailyDrops drops = Service<VipSystemService>().GetDailyDrops();
        m_Group->setActive(drops.Count > 0);
        m_CountText->SetText(m_CountFormat.GetTranslationFormatted(drops.Left, drops.Count));
        m_Timer->SetEndTime(drops.Next);
    }
};

} // namespace Corvane
