#pragma once

#include "engine/ui/Block.h"
#include "engine/ui/Group.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "quests/system/QuestUserData.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// One quest in a list: what it asks for, how far it is and what it brings. It shows a single goal.
class SimpleQuestWidget final : public ScreenWidget {
    DESCRIBED(SimpleQuestWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_Group);
    FIELD(eng::Handle<eng::Block>, m_IconFrame);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<TextHandler>, m_ProgressText);
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    FIELD(eng::Handle<eng::Block>, m_ProgressFill); // blue until it is full
    FIELD(eng::Handle<eng::Object>, m_RewardContent);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlot); // what each of them is a copy of
    FIELD(eng::Handle<GuiButton>, m_ClaimRewardButton);
    FIELD(eng::Handle<GuiButton>, m_GoButton); // to where it can be done
    FIELD(eng::Handle<eng::Object>, m_Claim); // shown while the reward waits
    FIELD(eng::Handle<eng::Object>, m_Finished); // and once it was taken
    FIELD(float, m_FinishedAlpha) = 0.62f;

public:
    enum class Way { None, Known };
    void SetQuest(const Quest& quest, Way way);
    int QuestId() const { return m_QuestId; }
    const QuestSettingsId& SettingsId() const { return m_SettingsId; }
    eng::Vec3 RewardPosition() const; // in the world

    eng::Notice<SimpleQuestWidget&> ClaimClicked, GoClicked;

private:
    void created() override;
    void OnClaim() { ClaimClicked.tell(*this); }
    void OnGo() { GoClicked.tell(*this); }

    int m_QuestId = 0;
    QuestSettingsId m_SettingsId;
};

} // namespace Corvane
