/*
 * Offers the paid revive: OnShow puts the shop product and the number of enemies left on screen,
 * and a purchase leads through the button's Give callback to Revive, which counts it and closes
 * the scenery.
 */
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "events/empire/EmpireSettings.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The wall has fallen. The player pays to raise it again, or closes this and has lost.
class EmpireReviveScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(EmpireReviveScreen, SimpleScreen)
    FIELD(eng::Handle<PayButtonWidget>, m_ReviveProduct);
    FIELD(eng::Handle<TextHandler>, m_Enemies);
    FIELD(LocalizedTermId, m_EnemiesText); // {0} are left
    FIELD(LocalizedTermId, m_OneEnemyText);

    void Initialize(IContext&) override
    {
        m_ReviveProduct->SetUse({.Give = {this, &EmpireReviveScreen::Revive}});
    }
    void OnShow(bool) override
    {
        m_ReviveProduct->SetProduct(Settings<EmpireEventsCommonSetting>().m_ReviveShopProduct);
        const int enemies = Service<GameplayService>().GetEnemiesLeft();
        // Only exactly 1 takes the singular term; 0 reads like 2 or more. Both terms are given the
        // number.
        m_Enemies->SetText((enemies == 1 ? m_OneEnemyText : m_EnemiesText).GetTranslationFormatted(enemies));
    }
    void Revive()
    {
        MatchData& match = *Service<GameplayService>().GetMatchData();
        // Counted before the close begins, so whatever the closing sets off already finds this
        // revive in the match data. The close itself is not waited for.
        ++match.RevivesUsed;
        eng::detach(Service<ISceneryService>().Close(match.GameplayBehaviourId->ReviveSceneryId));
    }
};

} // namespace Corvane
