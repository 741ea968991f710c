#pragma once

#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "ui/badges/IMiniNotificationService.h"

namespace Corvane {

/// Remembers which single things players haven't looked at yet: a jewel from a chest, a letter. Things have a
/// category from the settings, and a number in it; that of an item is its unique id. New items raise theirs
/// by themselves. Badges of whole kinds are the INewNotificationService's.
class MiniNotificationService final : public IMiniNotificationService,
                                      public UsesContext,
                                      public IStarteableWithContext {
public:
    void AddMiniNotification(int category, int subId);
    void RemoveMiniNotification(int category, int subId);
    void RemoveMiniNotificationAll(int category);
    int HasMiniNotification(int category) const override;
    bool HasMiniNotification(int category, int subId) const;

    bool HasNewInventoryItem(int itemUid) const;
    void RemoveNewItem(int itemUid); // the player has looked

    eng::Notice<> Changed;

private:
    void OnStart(IContext& context) override;
    void OnItemChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff);
    void Change();
};

} // namespace Corvane
