#include "framework/Condition.h"
#include "quests/system/QuestUserData.h"

namespace Corvane {

/// Whether the player has claimed all that a vendor has to give in its period.
class ConditionAllVendorQuestsFinished final : public Condition {
    DESCRIBED(ConditionAllVendorQuestsFinished, Condition)
    FIELD(QuestSystemVendorSettingId, m_VendorId);
    FIELD(bool, m_IsFinished) = true;
    const QuestUserData* m_QuestUserData = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_QuestUserData = context.UserData().Require<QuestUserData>();
    }
    bool OnIsTrue() const override
    {
        return m_QuestUserData->GetVendor(m_VendorId).IsAllFinished == m_IsFinished;
    }
};

} // namespace Corvane
