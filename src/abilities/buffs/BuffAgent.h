#pragma once

#include "abilities/attributes/AttributeAgent.h"
#include "abilities/buffs/Buff.h"

namespace Corvane {

class BuffSystemService;

class IBuffActionListener {
public:
    /// Also when an active buff is applied again. `actionPower` is what the target's defence left of it.
    virtual void StartBuffAction(const BuffSetting& buff, float actionPower, const AttackMetaData& attack)
        = 0;
    virtual void EndBuffAction(const BuffSetting& buff) = 0;
    virtual void HitBuffAction(const BuffSetting& buff) = 0; // a tick has hurt

protected:
    ~IBuffActionListener() = default;
};

/// The buffs that are active on one combatant, each kind once.
class BuffAgent {
public:
    BuffAgent() { m_Buffs.reserve(8); }
    BuffAgent(const BuffAgent&) = delete;
    BuffAgent& operator=(const BuffAgent&) = delete;
    ~BuffAgent() { Reset(); }

    /// All must outlive it, or its `Reset`.
    void Initialize(BuffSystemService& buffs, AttributeSystemService& attributes, AttributeAgent& agent);

    /// Takes the buff over. One of its kind that is active already is renewed by it.
    void StartBuff(Buff& newBuff, const AttackMetaData& attack);
    void OnUpdate(float time);
    void Reset(); // ends all without a word, and takes their attributes back

    void RegisterBuffListener(IBuffActionListener& listener) { m_ActionsListener.push_back(&listener); }

private:
    Buff* FindBuff(const BuffSetting& kind) const;
    void Renew(Buff& active, Buff& newBuff);
    bool Tick(Buff& buff, float time); // false: it has ended
    void Register(const Buff& buff);
    void UnRegister(const Buff& buff);

    std::vector<Buff*> m_Buffs;
    std::vector<IBuffActionListener*> m_ActionsListener;
    BuffSystemService* m_BuffSystemService = nullptr;
    AttributeSystemService* m_AttributeSystemService = nullptr;
    AttributeAgent* m_AttributeAgent = nullptr;
};

} // namespace Corvane
