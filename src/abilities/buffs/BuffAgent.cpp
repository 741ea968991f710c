#include "abilities/buffs/BuffAgent.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/buffs/BuffSetting.h"
#include "abilities/buffs/BuffSystemService.h"

namespace Corvane {

void BuffAgent::Initialize(
    BuffSystemService& buffs, AttributeSystemService& attributes, AttributeAgent& agent)
{
    m_BuffSystemService = &buffs;
    m_AttributeSystemService = &attributes;
    m_AttributeAgent = &agent;
}

Buff* BuffAgent::FindBuff(const BuffSetting& kind) const
{
    for (Buff* buff : m_Buffs)
        if (buff->Kind == &kind)
            return buff;
    return nullptr;
}

void BuffAgent::StartBuff(Buff& newBuff, const AttackMetaData& attack)
{
    const BuffSetting& kind = *newBuff.Kind;
    Buff* active = FindBuff(kind);
    float power = newBuff.ActionPower;
    if (newBuff.HasAction) {
        if (active)
            newBuff.ActionPower = std::max(newBuff.ActionPower, active->ActionPower);
        power = newBuff.ActionPower;
        if (!kind.DefenseAttrId.IsEmpty())
            power -= power
                * static_cast<float>(
                    m_AttributeSystemService->GetAttributePower(*kind.DefenseAttrId, *m_AttributeAgent));
        if (power <= 0.01f) {
            m_BuffSystemService->ReturnBuff(newBuff);
            return;
        }
    }
    const bool hasAction = newBuff.HasAction;
    if (active) {
        Renew(*active, newBuff);
    } else {
        newBuff.HitIntervalTimer = 0;
        Register(newBuff);
        m_Buffs.push_back(&newBuff);
    }
    if (hasAction)
        for (IBuffActionListener* listener : m_ActionsListener)
            listener->StartBuffAction(kind, power, attack);
}

void BuffAgent::Renew(Buff& active, Buff& newBuff)
{
    UnRegister(active);
    std::swap(active.Attributes, newBuff.Attributes);
    Register(active);
    if (newBuff.HasAction) {
        active.HasAction = true;
        active.ActionPower = newBuff.ActionPower;
        active.HitCount = std::max(active.HitCount, newBuff.HitCount);
        active.HitInterval += (newBuff.HitInterval - active.HitInterval) * 0.5f;
        if (newBuff.AttackInfo)
            std::swap(active.AttackInfo, newBuff.AttackInfo);
    }
    m_BuffSystemService->ReturnBuff(newBuff);
}

void BuffAgent::OnUpdate(float time)
{
    for (size_t i = m_Buffs.size(); i-- > 0;) {
        if (Tick(*m_Buffs[i], time))
            continue;
        Buff& ended = *m_Buffs[i];
        m_Buffs.erase(m_Buffs.begin() + static_cast<ptrdiff_t>(i));
        if (ended.HasAction)
            for (IBuffActionListener* listener : m_ActionsListener)
                listener->EndBuffAction(*ended.Kind);
        UnRegister(ended);
        m_BuffSystemService->ReturnBuff(ended);
    }
}

bool BuffAgent::Tick(Buff& buff, float time)
{
    if (buff.HitCount <= 0)
        return false;
    if (buff.HitInterval <= 0)
        return true; // by design: without an interval it has no ticks and stays
    buff.HitIntervalTimer += time;
    const int due = eng::cut<int>(buff.HitIntervalTimer / buff.HitInterval);
    buff.HitIntervalTimer -= buff.HitInterval * static_cast<float>(due);
    for (int tick = 0; tick < due && buff.HitCount > 0; ++tick) {
        --buff.HitCount;
        if (!buff.AttackInfo)
            continue;
        m_AttributeSystemService->ApplyDamage(*buff.AttackInfo, *m_AttributeAgent);
        for (IBuffActionListener* listener : m_ActionsListener)
            listener->HitBuffAction(*buff.Kind);
    }
    return buff.HitCount > 0;
}

void BuffAgent::Register(const Buff& buff)
{
    for (const AttackItem::Entry& entry : buff.Attributes)
        m_AttributeAgent->RegisterAttribute(*entry.Attribute, entry.Value);
}

void BuffAgent::UnRegister(const Buff& buff)
{
    for (const AttackItem::Entry& entry : buff.Attributes)
        m_AttributeAgent->UnRegisterAttribute(*entry.Attribute, entry.Value);
}

void BuffAgent::Reset()
{
    for (Buff* buff : m_Buffs) {
        UnRegister(*buff);
        m_BuffSystemService->ReturnBuff(*buff);
    }
    m_Buffs.clear();
}

} // namespace Corvane
