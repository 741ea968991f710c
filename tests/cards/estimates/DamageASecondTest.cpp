#include "cards/estimates/DamageASecond.h"

#include "battle/agents/attacks/AttackActionSetting.h"
#include "cards/ICardService.h"
#include "play/Player.h"

namespace Corvane {

TEST(DamageASecond, TakesNobodyMoreThanHeHas)
{
    Foes crowd;
    crowd.Add(100, 30);
    crowd.Add(1000, 3);
    const auto lossOf = [&](double hit) { return crowd.KillsOf(hit) * crowd.AverageHealth(); };
    EXPECT_NEAR(lossOf(1), 1, 0.01) << "what is small is never in vain";
    EXPECT_LT(lossOf(100), 80);
    EXPECT_GT(lossOf(100), 60);
    EXPECT_NEAR(crowd.KillsOf(1e6), 1, 1e-9);
    EXPECT_NEAR(lossOf(1e6), crowd.AverageHealth(), 1e-9);
    EXPECT_NEAR(crowd.LossOf(500), 4500. / 33, 1e-9) << "30 lose 100, 3 lose 500";
}

TEST(DamageASecond, EndsWhereAnAttackSetsItselfOff)
{
    Player player;
    const auto& archer = *player.Service<ICardService>().GetCard(Named<UnitSettingId>("Items/Units/Archer"));
    const double alone = GetDamageASecond(player.Context(), archer);
    const auto arrow = Named<AttackActionSettingId>("Gameplay/Attack Actions/Archer Arrow");
    Change(arrow).EndSubAttack = {arrow, nullptr, {}};
    const double followed = GetDamageASecond(player.Context(), archer);
    EXPECT_GT(followed, alone);
    EXPECT_LT(followed, 4 * alone);
}

} // namespace Corvane
