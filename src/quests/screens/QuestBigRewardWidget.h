#pragma once

#include "core/Lifecycle.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "quests/system/QuestVendor.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// One reward on the bar of a vendor.
class QuestBigRewardSlotWidget final : public ScreenWidget {
    DESCRIBED(QuestBigRewardSlotWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<ItemSlotWidget>, m_Reward);
    FIELD(eng::Handle<TextHandler>, m_QuestCurrencyCount);
    FIELD(eng::Handle<eng::Object>, m_CanClaim);
    FIELD(eng::Handle<eng::Object>, m_Claimed);

public:
    void SetReward(const QuestVendor& vendor, size_t index);
    eng::Notice<size_t> Clicked; // by its place

private:
    void created() override { m_ClaimButton->SetListener({this, &QuestBigRewardSlotWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(m_Index); }

    size_t m_Index = 0;
};

/// How much of its currency the quests of a vendor have brought so far, and what that earns.
class QuestBigRewardWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(QuestBigRewardWidget, ScreenWidget)
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBar);
    FIELD(eng::Handle<eng::Image>, m_BigCurrencyImage);
    FIELD(eng::Handle<TextHandler>, m_QuestCurrencyCount);
    FIELD(std::vector<eng::Handle<QuestBigRewardSlotWidget>>, m_QuestRewardSlotWidgets); // along the bar

public:
    void SetVendor(const QuestVendor& vendor); // one without big rewards hides it
    eng::Notice<size_t> Clicked; // a reward, by its place

private:
    void Initialize(IContext& context) override;
    void OnHide(bool stayOnStack, bool isOnTop) override;
    void OnClicked(size_t index) { Clicked.tell(index); }
    void ShowProgress();

    const QuestVendor* m_Vendor = nullptr;
};

} // namespace Corvane
