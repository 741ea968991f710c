#pragma once

#include "inventory/IInventoryController.h"

#include <functional>

namespace Corvane {

class InventoryController;

/// A grant that can be undone until it is announced: apply it, then notify; or roll back.
/// One that is dropped without either rolls back.
class RewardGrant {
public:
    RewardGrant(InventoryController& controller, ItemList rewards, const InventorySource& source);
    RewardGrant(const RewardGrant&) = delete;
    RewardGrant& operator=(const RewardGrant&) = delete;
    ~RewardGrant() { Rollback(); }

    void Apply(); // throws when not everything could be added, or when another grant is being applied
    void Notify();
    void Rollback();
    const RewardInfo& Result() const { return m_Result; }

private:
    friend class InventoryController;

    InventoryController& m_Controller;
    ItemList m_Rewards;
    InventorySource m_Source;
    RewardInfo m_Result;
    std::vector<ItemChange> m_Notifications;
    std::function<void()> m_Rollback;
    bool m_Started = false;
    bool m_Finished = false;
};

} // namespace Corvane
