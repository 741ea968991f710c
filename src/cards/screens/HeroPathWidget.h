#pragma once

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// What a unit gains at a level: a talent, or a card for its battles.
struct HeroPathStep {
    int Level = 1;
    const Talent* Ability = nullptr; // either this
    const BonusAbilityAttributes* Card = nullptr; // or that
};

/// One step on the way of a unit. It tells its level while that lies ahead.
class HeroPathWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(HeroPathWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Block>, m_Frame); // in the colour of the card's rarity
    FIELD(std::string, m_TalentHue);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(eng::Handle<eng::Object>, m_TierGroup); // of cards that can be made better
    FIELD(std::vector<eng::Handle<eng::Object>>, m_TierPips); // as many as were bought

public:
    void SetStep(const HeroPathStep& step, int unitLevel);
    const HeroPathStep& GetStep() const { return m_Step; }
    eng::Notice<HeroPathWidget&> Clicked;

private:
    void Initialize(IContext& context) override;
    void OnClicked() { Clicked.tell(*this); }

    HeroPathStep m_Step;
};

} // namespace Corvane
