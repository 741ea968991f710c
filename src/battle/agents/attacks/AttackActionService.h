#pragma once

#include "battle/agents/attacks/AttackActionInfo.h"
#include "core/Lifecycle.h"

#include <memory>

namespace Corvane {

class BuffSystemService;

/// Keeps the records of attacks in flight, so that a battle makes none, and numbers the attacks.
class AttackActionService final : public IInitializeWithContext {
public:
    void Initialize(IContext& context) override;
    void Reset(); // for a new run: numbers count from 1 again

    int GetGroupId() { return m_ActionGroupIdCounter++; }
    AttackActionInfo& CreateAttackAction();
    void ReturnAttackInfo(AttackActionInfo& info);

private:
    static constexpr size_t CacheSize = 64;
    void Make();

    BuffSystemService* m_BuffService = nullptr;
    std::vector<std::unique_ptr<AttackActionInfo>> m_AttackActionInfos;
    std::vector<AttackActionInfo*> m_AttackActionInfoCache;
    int m_ActionGroupIdCounter = 1;
};

} // namespace Corvane
