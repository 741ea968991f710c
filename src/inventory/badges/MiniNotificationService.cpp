/*
 * Keeps two saved lists: the raised categories with their sub ids, and the unique ids of new
 * items. A new item whose kind has a category enters both, with its unique id as the sub id;
 * using, losing or deleting some of it takes it out again. Changes to either list end in Change,
 * which saves before it tells the listeners.
 */
#include "inventory/badges/MiniNotificationService.h"

#include "device/ISoundService.h"
#include "framework/RegisterService.h"
#include "inventory/badges/MiniNotificationSettings.h"
#include "inventory/badges/MiniNotificationsData.h"

namespace Corvane {

namespace {

const RegisterService<MiniNotificationService> Registered;

} // namespace

void MiniNotificationService::OnStart(IContext&)
{
    Service<IInventoryController>().RegisterAnyItemChange({this, &MiniNotificationService::OnItemChanged});
}

void MiniNotificationService::Change()
{
    UserData<MiniNotificationsData>().Save();
    Changed.tell();
}

// --- categories

void MiniNotificationService::AddMiniNotification(int category, int subId)
{
    const MiniNotification* settings = Settings<MiniNotificationSettings>().GetCategory(category);
    if (!settings)
        return eng::logError("Invalid MiniNotification ID " + std::to_string(category));
    auto& raised = UserData<MiniNotificationsData>().m_MiniNotifications;
    auto info = std::ranges::find(raised, category, &MiniNotificationInfo::ID);
    // Inserting may move the list's memory, so the iterator is taken anew from the answer.
    if (info == raised.end())
        info = raised.insert(info, {category, {}});
    if (std::ranges::count(info->SubIds, subId) == 0)
        info->SubIds.push_back(subId);
    // Also for a sub id that was there already: the sound plays again, though the list stays the
    // same.
    Change();
    ISoundService::PlayNow(settings->Sound, SoundOf::Interface);
}

void MiniNotificationService::RemoveMiniNotification(int category, int subId)
{
    // After this check the search below surely finds the category.
    if (!HasMiniNotification(category, subId))
        return;
    auto& raised = UserData<MiniNotificationsData>().m_MiniNotifications;
    const auto info = std::ranges::find(raised, category, &MiniNotificationInfo::ID);
    std::erase(info->SubIds, subId);
    // A category without sub ids is dropped, so that a raised one always has something to show.
    if (info->SubIds.empty())
        raised.erase(info);
    Change();
}

void MiniNotificationService::RemoveMiniNotificationAll(int category)
{
    // Saves and tells only when something was removed. The list of new items isn't touched, so
    // their own marks stay.
    if (std::erase_if(UserData<MiniNotificationsData>().m_MiniNotifications,
            [&](const MiniNotificationInfo& info) { return info.ID == category; })
        > 0)
        Change();
}

int MiniNotificationService::HasMiniNotification(int category) const
{
    const MiniNotificationInfo* info = UserData<MiniNotificationsData>().Find(category);
    // The number of sub ids, not just yes or no: three new items of a category give 3.
    return info ? static_cast<int>(info->SubIds.size()) : 0;
}

bool MiniNotificationService::HasMiniNotification(int category, int subId) const
{
    const MiniNotificationInfo* info = UserData<MiniNotificationsData>().Find(category);
    return info && std::ranges::count(info->SubIds, subId) > 0;
}

// --- items

void MiniNotificationService::OnItemChanged(const ItemPointer& item, ItemChangeStatus status, int)
{
    // One unit less is enough: a stack that is partly spent no longer counts as new.
    if (status == ItemChangeStatus::DecreasedCount || status == ItemChangeStatus::DeleteItem
        || status == ItemChangeStatus::FirstUseOfItem)
        return RemoveNewItem(item->ItemUID());
    // More of an item that is already owned raises nothing, nor does a kind without a category.
    const MiniNotification* settings = status == ItemChangeStatus::NewItem
        ? Settings<MiniNotificationSettings>().GetNotificationOf(item->GetSettingsID())
        : nullptr;
    if (!settings)
        return;
    // Entered before the category is raised, because that saves and tells: listeners then find the
    // item marked as new.
    if (!HasNewInventoryItem(item->ItemUID()))
        UserData<MiniNotificationsData>().m_NewInventoryItems.push_back(item->ItemUID());
    AddMiniNotification(settings->m_ID, item->ItemUID());
}

bool MiniNotificationService::HasNewInventoryItem(int itemUid) const
{
    return std::ranges::count(UserData<MiniNotificationsData>().m_NewInventoryItems, itemUid) > 0;
}

void MiniNotificationService::RemoveNewItem(int itemUid)
{
    // Items that aren't new end here, without a save.
    if (std::erase(UserData<MiniNotificationsData>().m_NewInventoryItems, itemUid) == 0)
        return;
    // Goes through all categories of the settings, as the list of new items doesn't say which one
    // was raised.
    for (const MiniNotification& category : Settings<MiniNotificationSettings>().m_MiniNotifications)
        RemoveMiniNotification(category.m_ID, itemUid);
    // Needed even when no category held the item, as after RemoveMiniNotificationAll: the list of
    // new items has changed all the same.
    Change();
}

} // namespace Corvane
