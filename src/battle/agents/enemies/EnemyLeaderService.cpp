/*
 * Passes the announcement of a boss on to whoever listens to Reacts, as a reaction from the
 * settings. Initialize must run first: it fetches the reactions that OnBossAnnounced reads. Emit
 * drops a reaction that isn't set.
 */
#include "battle/agents/enemies/EnemyLeaderService.h"

#include "battle/run/spawning/EnemySpawnService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<EnemyLeaderService> Registered;

} // namespace

void EnemyLeaderService::Initialize(IContext& context)
{
    m_Reactions = context.Settings().Require<EnemyLeaderReactionSettingCollection>();
    context.Service<EnemySpawnService>().BossAnnounced.add({this, &EnemyLeaderService::OnBossAnnounced});
}

void EnemyLeaderService::Emit(const SettingsID<EnemyLeaderReactionSetting>& reaction)
{
    if (reaction.IsValid())
        Reacts.tell(*reaction);
}

void EnemyLeaderService::OnBossAnnounced()
{
    Emit(m_Reactions->BossEnemyLeaderReaction);
}

} // namespace Corvane
