/*
 * Adds rewards in two phases. Apply takes a snapshot and grants through the controller; then
 * Notify makes that final by saving and announcing, or Rollback runs the snapshot's undo. Two
 * flags keep each phase from running twice, and the controller's pointer to the active grant keeps
 * grants from overlapping.
 */
#include "inventory/RewardGrant.h"

#include "engine/base/Error.h"
#include "inventory/InventoryController.h"
#include "userdata/DataModule.h"

namespace Corvane {

RewardGrant::RewardGrant(InventoryController& controller, ItemList rewards, const InventorySource& source)
    : m_Controller(controller)
    , m_Rewards(std::move(rewards))
    , m_Source(source)
{
}

void RewardGrant::Apply()
{
    if (m_Started || m_Controller.m_ActiveRewardGrant)
        throw eng::Error(eng::ErrorKind::InvalidState, "Reward grants cannot be nested or applied twice.");
    m_Started = true;
    m_Rollback = m_Controller.m_UserInventory.CaptureRewardRollback();
    m_Result.CanUserDoubleGolds = false;
    m_Controller.m_ActiveRewardGrant = this;
    // A shared_ptr runs its deleter even for a null pointer, so the controller is released on
    // return and on a throw alike.
    const std::shared_ptr<void> atEnd(nullptr, [this](void*) { m_Controller.m_ActiveRewardGrant = nullptr; });
    for (const InventoryItemCreateData& reward : m_Rewards)
        m_Controller.Grant(reward, m_Result);
    // What was added so far stays until Rollback, which the destructor calls too.
    if (!m_Result.LostRewards.empty())
        throw eng::Error(eng::ErrorKind::InvalidState, "The reward could not be added in full.");
}

void RewardGrant::Notify()
{
    if (!m_Started || m_Finished)
        return;
    // Set before anybody is told, so a listener that calls Notify or Rollback again changes
    // nothing.
    m_Finished = true;
    m_Rollback = nullptr;
    m_Controller.Service<IUserSave>().Save();
    for (const ItemChange& change : std::exchange(m_Notifications, {}))
        m_Controller.Announce(change.Item, change.Status, change.CountDiff);
    eng::guard(nullptr, [this] { m_Controller.OnRewardClaimed(m_Rewards, m_Source); });
}

void RewardGrant::Rollback()
{
    if (m_Finished)
        return;
    m_Finished = true;
    m_Notifications.clear();
    if (m_Rollback)
        std::exchange(m_Rollback, nullptr)();
}

} // namespace Corvane
