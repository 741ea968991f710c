/*
 * Lends attack records from a pool and hands out group numbers. m_AttackActionInfos owns the
 * records, and m_AttackActionInfoCache lists those free to lend; Make adds to both when the cache
 * runs out. Initialize must come before the first return, which needs the buff service.
 */
#include "battle/agents/attacks/AttackActionService.h"

#include "abilities/buffs/BuffSystemService.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<ProjectileAttackActionSetting> Shares(NumberRange::Share, {"KillSubAttackChance"});
const RegisterService<AttackActionService> Registered;

} // namespace

void AttackActionService::Initialize(IContext& context)
{
    m_BuffService = context.Services().Require<BuffSystemService>();
    Reset();
}

void AttackActionService::Reset()
{
    // Records still lent stay out; the cache is filled up with new ones beside them.
    while (m_AttackActionInfoCache.size() < CacheSize)
        Make();
    m_ActionGroupIdCounter = 1;
}

void AttackActionService::Make()
{
    m_AttackActionInfos.push_back(std::make_unique<AttackActionInfo>());
    m_AttackActionInfos.back()->BuffAttackInfo.reserve(8);
    m_AttackActionInfoCache.push_back(m_AttackActionInfos.back().get());
}

AttackActionInfo& AttackActionService::CreateAttackAction()
{
    if (m_AttackActionInfoCache.empty())
        Make();
    AttackActionInfo& info = *m_AttackActionInfoCache.back();
    m_AttackActionInfoCache.pop_back();
    // Action, ActionGroupId and IsManualAttack are reset neither here nor on return, so the
    // borrower must set them.
    info.AttackMetaData = {};
    return info;
}

void AttackActionService::ReturnAttackInfo(AttackActionInfo& info)
{
    m_BuffService->ReturnBuffAction(info.BuffAttackInfo);
    info.AttributeAttackInfo.Clear();
    info.SetOwner(nullptr);
    m_AttackActionInfoCache.push_back(&info);
}

} // namespace Corvane
