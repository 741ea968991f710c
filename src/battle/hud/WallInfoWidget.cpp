#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/agents/wall/WallWeapon.h"
#include "battle/hud/OverField.h"
#include "castle/IWallService.h"
#include "castle/wall/WallSkillSetting.h"
#include "castle/wall/WallSkinSetting.h"
#include "core/Lifecycle.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// Stands over the wall's own weapon: whose skill it is, how long it still loads, and how many cards have
/// made it better.
class WallInfoWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(WallInfoWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Rectangle>, m_Group); // all of it; hidden while the wall has no weapon
    FIELD(eng::Handle<eng::Image>, m_SkillImage);
    FIELD(eng::Handle<ProgressBarWidget>, m_CooldownBar);
    FIELD(eng::Handle<eng::Object>, m_BonusItemGO); // while there are such cards
    FIELD(eng::Handle<TextHandler>, m_BonusItemCountText);

    WallDefendedBase* m_Wall = nullptr;
    BonusAbilityService* m_Cards = nullptr;
    const IWallService* m_Skins = nullptr;
    WallSkillSettingId m_Shown;

    void Initialize(IContext& context) override
    {
        m_Wall = context.Services().Require<WallDefendedBase>();
        m_Cards = context.Services().Require<BonusAbilityService>();
        m_Skins = context.Services().Require<IWallService>();
        m_Cards->CardsChanged.add({this, &WallInfoWidget::CountCards});
        m_Group->object().setActive(false);
    }

    void OnUpdate(float, bool) override
    {
        const WallWeapon* weapon = m_Wall->GetWeapon();
        const WallSkillSettingId skill = weapon ? weapon->Skill() : WallSkillSettingId();
        if (std::exchange(m_Shown, skill) != skill) {
            m_Group->object().setActive(weapon != nullptr);
            if (!weapon)
                return;
            eng::detach(LoadSprite(m_SkillImage, skill->m_Icon));
            CountCards();
        }
        if (!weapon)
            return;
        PutOverField(*m_Group, weapon->object().position());
        m_CooldownBar->SetFillAmount(weapon->CooldownShare());
    }

    void CountCards()
    {
        if (m_Shown.IsEmpty())
            return;
        const eng::Guid group = m_Skins->GetEquipped()->m_SubAttributeGroupId.Id;
        const auto isOurs = [&group](const BonusAbilitySettingId& id) {
            const auto* card = dynamic_cast<const BonusAbilityAttributes*>(&*id);
            return card && card->GetOwnerGuid() == group;
        };
        const auto count = std::ranges::count_if(m_Cards->GetRolledBonusAbilities(), isOurs);
        m_BonusItemGO->setActive(count > 0);
        m_BonusItemCountText->SetText(std::to_string(count));
    }
};

} // namespace Corvane
