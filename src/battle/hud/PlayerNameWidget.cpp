/*
 * Shows a name label that follows the main weapon for a few real seconds in runs with trophies at
 * stake. The setup decides with m_TimeLeft whether there is anything to show, and OnUpdate counts
 * it down once a weapon stands there. The first such update fills in the label, each one moves it,
 * and the last one hides it.
 */
#include "battle/agents/AnimatorController.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/hud/OverField.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "cards/AvatarItemSettings.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Label.h"
#include "framework/IContext.h"
#include "quests/profile/IUserProfileService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Where players fight for trophies, the player's name stands over his leader on the wall for a moment, in
/// the colour that he wears.
class PlayerNameWidget final : public ScreenWidget {
    DESCRIBED(PlayerNameWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Rectangle>, m_Place);
    FIELD(eng::Handle<eng::Label>, m_Name); // lies on it
    FIELD(float, m_ShowTime) = 4; // real seconds
    float m_TimeLeft = 0;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* match = dataDelivery.Get<MatchData>();
        // Zero switches the widget off for this run, since OnUpdate returns at once. Missing match
        // data counts as no trophies.
        m_TimeLeft = match && match->Host->GetTrophies(*match) > 0 ? m_ShowTime : 0;
        m_Place->object().setActive(false);
        return eng::finished();
    }

    void OnUpdate(float, bool isTopScreen) override
    {
        // The countdown also rests while another screen is on top, so the name gets its full time
        // on this one.
        if (m_TimeLeft <= 0 || !isTopScreen)
            return;
        const UnitBase* weapon = Service<UnitSpawnService>().GetMainWeapon();
        if (!weapon)
            return; // cards bring it
        // The exact comparison of floats works because the value was copied from m_ShowTime and
        // stays untouched until the first countdown below.
        if (m_TimeLeft == m_ShowTime)
            ShowName();
        PutOverField(*m_Place, PlaceOf(*weapon));
        m_TimeLeft -= eng::realFrameTime();
        if (m_TimeLeft <= 0)
            m_Place->object().setActive(false);
    }

    static eng::Vec3 PlaceOf(const UnitBase& weapon)
    {
        eng::Vec3 place = weapon.GetPosition();
        // Height and depth stay the weapon's. Asking anew in each update lets the name shift to
        // the crew as soon as it is there.
        if (const AnimatorController* crew = weapon.Crew()) // he may come some frames later
            place.x = crew->object().position().x;
        return place;
    }

    void ShowName()
    {
        const auto& profile = Service<IUserProfileService>();
        const ItemSettingsID worn = profile.GetLook()[ProfilePart::NameTextColor];
        // Without such a setting the label keeps the colour it has.
        if (const auto* colour = eng::as<const NameTextColorSetting>(worn.GetSettings()))
            m_Name->setColour(colour->m_Color);
        m_Name->setRawText(profile.GetPlayerName());
        m_Place->object().setActive(true);
    }
};

} // namespace Corvane
