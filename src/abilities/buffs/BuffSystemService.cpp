#include "abilities/buffs/BuffSystemService.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/buffs/BuffAgent.h"
#include "abilities/buffs/BuffSetting.h"
#include "abilities/buffs/BuffSetup.h"
#include "engine/data/Random.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<BuffSystemService> Registered;

} // namespace

void BuffSystemService::Initialize(IContext& context)
{
    m_AttributeSystemService = context.Services().Require<AttributeSystemService>();
}

void BuffSystemService::CreateAttackInfo(BuffAttackInfo& info, std::span<const BuffItem> items,
    AttributeAgent& owner, const AttributeGroupList& groups)
{
    for (const BuffItem& item : items)
        info.push_back(&CreateBuff(item, owner, groups));
}

Buff& BuffSystemService::CreateBuff(
    const BuffItem& item, AttributeAgent& owner, const AttributeGroupList& groups)
{
    const BuffSetup& setup = *item.Setup;
    const auto power = [&](const ItemAttribute& attribute) {
        if (attribute.Sid.IsEmpty())
            return 0.0;
        const AttributeSettings& kind = *attribute.Sid;
        return m_AttributeSystemService->GetAttributePower(
            kind, kind.GeneratePower(1, attribute.V), owner.Attributes(), groups);
    };
    Buff& buff = TakeBuff();
    buff.Kind = &*setup.BuffId;
    buff.Chance = static_cast<float>(power(setup.ApplyChance));
    buff.HitCount = eng::nearestInt(power(setup.HitCount));
    buff.HitInterval = static_cast<float>(power(setup.HitInterval));
    buff.HasAction = setup.HasAction;
    buff.ActionPower = setup.HasAction ? static_cast<float>(power(setup.ActionAttr)) : 0;
    if (!setup.AttackAttr.empty())
        buff.AttackInfo = &m_AttributeSystemService->CreateAttackInfo(owner, item.Attack, groups);
    for (const ItemAttribute& attribute : buff.Kind->m_ItemAttributes)
        buff.Attributes.push_back({&*attribute.Sid, power(attribute)});
    return buff;
}

void BuffSystemService::ApplyDamage(
    const BuffAttackInfo& info, BuffAgent& target, const AttackMetaData& attack)
{
    for (const Buff* carried : info) {
        const auto roll = static_cast<float>(eng::sharedRandom().range(0, 10000)) / 10000;
        if (carried->Chance <= 0 || carried->Chance < roll)
            continue;
        Buff& buff = TakeBuff();
        buff = *carried;
        if (carried->AttackInfo)
            buff.AttackInfo = &m_AttributeSystemService->DuplicateAttackInfo(*carried->AttackInfo);
        target.StartBuff(buff, attack);
    }
}

Buff& BuffSystemService::TakeBuff()
{
    if (m_FreeBuffs.empty()) {
        m_Buffs.push_back(std::make_unique<Buff>());
        m_FreeBuffs.reserve(m_Buffs.capacity());
        return *m_Buffs.back();
    }
    Buff& buff = *m_FreeBuffs.back();
    m_FreeBuffs.pop_back();
    return buff;
}

void BuffSystemService::ReturnBuffAction(BuffAttackInfo& info)
{
    for (Buff* buff : info)
        ReturnBuff(*buff);
    info.clear();
}

void BuffSystemService::ReturnBuff(Buff& buff)
{
    if (buff.AttackInfo)
        m_AttributeSystemService->ReturnAttackInfo(*buff.AttackInfo);
    buff.AttackInfo = nullptr;
    buff.HitIntervalTimer = 0;
    buff.Attributes.clear();
    m_FreeBuffs.push_back(&buff);
}

} // namespace Corvane
