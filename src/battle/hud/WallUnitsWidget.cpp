#include "abilities/bonus/BonusAbilityService.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyGameplayBar.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/field/FieldDescription.h"
#include "battle/hud/OverField.h"
#include "battle/hud/UnitRange.h"
#include "core/ui/TextHandler.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Button.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// What the player learns of his heroes on the wall: their level, once cards have raised it, how long
/// the slow ones still draw, and, of the one that he touches, who it is and how far it reaches. New heroes
/// show that by themselves a few times.
class WallUnitsWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(WallUnitsWidget, ScreenWidget)
    FIELD(std::vector<eng::Handle<eng::Button>>, m_Buttons); // invisible, over the places on the wall
    FIELD(std::vector<eng::Handle<TextHandler>>, m_Levels); // one on each button
    FIELD(eng::Handle<eng::Rectangle>, m_NamePlace);
    FIELD(eng::Handle<TextHandler>, m_Name); // lies on it
    FIELD(eng::AssetRef<eng::Object>, m_RangeTemplate);
    FIELD(eng::AssetRef<eng::Object>, m_CooldownTemplate);
    FIELD(float, m_ShowTime) = 3; // real seconds of a range, unless the finger stays
    FIELD(float, m_SlowCooldown) = 2; // seconds, from which on it is shown

    struct Place {
        eng::Handle<UnitBase> Unit; // none: the place is free
        eng::Handle<EnemyGameplayBar> Cooldown;
        bool WasPressed = false;
        int Cards = 0; // that make it better
    };
    const BonusAbilityService* m_Cards = nullptr;
    AgentService* m_AgentService = nullptr;
    FieldDescription* m_Field = nullptr;
    const GameplayCommonSetting* m_Common = nullptr;
    std::vector<Place> m_Places;
    eng::Handle<UnitRange> m_Range;
    eng::Handle<UnitBase> m_Shown;
    float m_TimeLeft = 0;

    void Initialize(IContext& context) override
    {
        m_AgentService = context.Services().Require<AgentService>();
        m_Field = context.Services().Require<FieldDescription>();
        m_Cards = context.Services().Require<BonusAbilityService>();
        m_Common = context.Settings().Require<GameplayCommonSetting>();
        m_Places.resize(m_Buttons.size());
        for (const eng::Handle<eng::Button>& button : m_Buttons)
            button->object().setActive(false);
    }

    void OnShow(bool) override
    {
        if (!m_Range)
            m_Range = eng::copy(*m_RangeTemplate).get<UnitRange>();
        for (Place& place : m_Places)
            if (!place.Cooldown)
                place.Cooldown = eng::copy(*m_CooldownTemplate).get<EnemyGameplayBar>();
    }

    void OnHide(bool stayOnStack, bool) override
    {
        HideRange();
        for (size_t i = 0; i < m_Places.size(); ++i)
            if (stayOnStack)
                Rest(m_Places[i]); // nobody is new when the player comes back from another screen
            else
                Leave(i);
    }

    void OnUpdate(float, bool) override
    {
        for (size_t i = 0; i < m_Places.size(); ++i) {
            UnitBase* unit = UnitOn(static_cast<int>(i));
            if (m_Places[i].Unit != unit) {
                Leave(i);
                if (unit)
                    Come(i, *unit);
            }
            if (unit)
                Follow(m_Places[i], *m_Buttons[i], *m_Levels[i]);
        }
        UpdateRange();
    }

    // --- who is there

    UnitBase* UnitOn(int place) const
    {
        for (const eng::Handle<UnitBase>& unit : m_AgentService->SpawnedUnits())
            if (unit && unit->IsActive() && unit->GetWallSpawnIndex() == place)
                return unit.get();
        return nullptr;
    }

    void Come(size_t index, UnitBase& unit)
    {
        m_Places[index].Unit = &unit;
        m_Buttons[index]->object().setActive(true);
        m_Places[index].Cards = 0;
        m_Levels[index]->object().setActive(false);
        if (!m_Shown && WantsToBeSeen(unit.UnitSetting())) // another one who comes now has his turn later
            ShowRange(unit);
    }

    void Leave(size_t index)
    {
        m_Places[index].Unit = nullptr;
        m_Buttons[index]->object().setActive(false);
        Rest(m_Places[index]);
    }

    static void Rest(Place& place)
    {
        place.WasPressed = false;
        if (place.Cooldown)
            place.Cooldown->MakeInvisible();
    }

    void Follow(Place& place, eng::Button& button, TextHandler& level)
    {
        PutOverField(button.rectangle(), place.Unit->GetPosition()); // the window may change its shape
        const int cards = m_Cards->Progression().GetUnitUpgradeCount(place.Unit->UnitSetting().GetGuid());
        if (std::exchange(place.Cards, cards) != cards) {
            const int reached = HeroUpgradeProgression::GetLevel(cards);
            level.SetText(std::to_string(reached));
            level.object().setActive(reached > 1);
        }
        const AttackCadence& cadence = place.Unit->Cadence();
        const bool isSlow = cadence.Cooldown() >= m_SlowCooldown;
        if (isSlow) {
            place.Cooldown->object().setPosition(place.Unit->GetPosition());
            place.Cooldown->SetProgress(cadence.Share());
            place.Cooldown->MakeVisible();
        } else {
            place.Cooldown->MakeInvisible();
        }
        if (!std::exchange(place.WasPressed, button.isPressed()) && button.isPressed()) {
            if (m_Shown == place.Unit)
                HideRange(); // a second touch
            else
                ShowRange(*place.Unit);
        }
    }

    // --- how far it reaches

    /// The first times that this device sees that kind.
    bool WantsToBeSeen(const BaseUnitSetting& unit) const
    {
        if (m_Common->UnitRangeAutoShow != UnitRangeAutoShowMode::Count)
            return m_Common->UnitRangeAutoShow == UnitRangeAutoShowMode::Always;
        eng::Preferences& preferences = eng::Preferences::current();
        const std::string name = "UnitRangeAutoShowCounter_" + unit.GetGuid().toText();
        const int64_t count = preferences.integer(name);
        if (count >= unit.RangeAutoShowCount)
            return false;
        preferences.set(name, count + 1);
        return true;
    }

    void ShowRange(const UnitBase& unit)
    {
        m_Shown = const_cast<UnitBase*>(&unit);
        m_TimeLeft = m_ShowTime;
        m_Name->SetText(unit.UnitSetting().GetItemName());
        m_NamePlace->object().setActive(true);
        PutOverField(*m_NamePlace, unit.GetPosition());
        const AttackFigures& figures = unit.Figures();
        const auto* attack
            = dynamic_cast<const ProjectileAttackActionSetting*>(&*unit.UnitSetting().AttackActionId);
        if (attack && attack->TargetCastingType == TargetCastingType::Box)
            m_Range->ShowBand(m_Field->GetCastleTargetingCenter(), m_Field->GetFieldWidth() / 2,
                {figures.AttackRadiusMin, figures.AttackRadiusMax});
        else
            m_Range->ShowSector(unit.GetPosition() * eng::Vec3(1, 0, 1), figures.AttackRadiusMax,
                unit.Place().TargetingAngle);
    }

    void HideRange()
    {
        m_Shown = nullptr;
        m_NamePlace->object().setActive(false);
        if (m_Range)
            m_Range->Hide();
    }

    void UpdateRange()
    {
        if (!m_Range->IsShown())
            return;
        m_TimeLeft -= eng::realFrameTime();
        const auto isHeld = [this](const Place& place) { return place.WasPressed && place.Unit == m_Shown; };
        if (!m_Shown || !m_Shown->IsActive() || (m_TimeLeft <= 0 && std::ranges::none_of(m_Places, isHeld)))
            HideRange();
    }
};

} // namespace Corvane
