#pragma once

#include "engine/data/Guid.h"
#include "engine/ui/Block.h"
#include "engine/ui/Group.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// What a row shows of a quest or an award.
struct GoalRow {
    eng::Guid Id; // of its settings
    eng::AssetAddress Icon;
    std::string Hue; // of the slot that holds the icon
    std::string Name{}; // of awards; quests have none
    std::string Description;
    eng::Int2 Count{0}; // now, and what it takes; nothing: that isn't told
    float Progress = 0; // 0 to 1
    ItemList Rewards;
    enum class State { Open, Ready, Finished } Status = State::Open;
    bool HasWay = false; // the player can be led to where it's done
};

/// What the player is to do, how far that is and what it brings.
class GoalRowWidget final : public ScreenWidget {
    DESCRIBED(GoalRowWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_Group);
    FIELD(eng::Handle<eng::Block>, m_IconFrame);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name); // may be none
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<TextHandler>, m_ProgressText);
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    FIELD(eng::Handle<eng::Block>, m_ProgressFill); // blue until it is full
    FIELD(eng::Handle<eng::Object>, m_RewardContent);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlot); // what each of them is a copy of
    FIELD(eng::Handle<GuiButton>, m_ClaimRewardButton);
    FIELD(eng::Handle<GuiButton>, m_GoButton);
    FIELD(eng::Handle<eng::Object>, m_Claim); // shown while the reward waits
    FIELD(eng::Handle<eng::Object>, m_Finished); // and once it was taken
    FIELD(float, m_FinishedAlpha) = 0.62f;

public:
    void Show(const GoalRow& row);
    const eng::Guid& Id() const { return m_Id; }
    eng::Vec3 RewardPosition() const { return m_RewardContent->position(); } // in the world

    eng::Notice<GoalRowWidget&> ClaimClicked, GoClicked;

private:
    void created() override;
    void OnClaim() { ClaimClicked.tell(*this); }
    void OnGo() { GoClicked.tell(*this); }

    eng::Guid m_Id;
};

} // namespace Corvane
