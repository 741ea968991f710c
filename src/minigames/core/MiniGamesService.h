#pragma once

#include "core/Lifecycle.h"
#include "engine/tasks/Task.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "minigames/core/BaseMiniGameBehaviour.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// What a game that is over has left with the player, and what became of it.
struct MiniGameConversion final : Locatable {
    EventeryEventSettingId Event;
    InventoryItemCreateData Leftover, Replacement;
};

/// Finds the minigames that run, for all who don't belong to one, and clears up after those that are over.
class MiniGamesService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

    std::vector<BaseMiniGameBehaviour*> GetRunning() const;
    /// The usual one, or the one that a holiday brings beside it. None: there is none now.
    BaseMiniGameBehaviour* GetRunning(bool isHoliday) const;
    /// That of a screen, which was shown with the event or without a word. None: it's over.
    template <class T> T* Find(const EventeryEventSettingId& event) const
    {
        for (BaseMiniGameBehaviour* game : GetRunning())
            if (auto* found = dynamic_cast<T*>(game); found && (event.IsEmpty() || game->EventId() == event))
                return found;
        return nullptr;
    }

    eng::Task<> Open(EventeryEventSettingId event) const; // its screen; nothing once it's over

    /// Takes what games that are over have left, and gives something for it: all in one save. What belongs to
    /// another run stays.
    std::vector<MiniGameConversion> ConvertLeftovers() const;
    bool HasLeftovers() const { return !FindLeftovers().empty(); }

private:
    void OnDelivered(const ShopProductSettingsId& product);
    void OnItemChanged(const ItemPointer& item, ItemChangeStatus status, int change);
    std::vector<BaseMiniGameBehaviour*> GetRunningWith(const ItemSettingsID& ticket) const;
    bool IsPlayed(const MiniGameBaseSettings& settings) const;
    std::vector<MiniGameConversion> FindLeftovers() const;
};

} // namespace Corvane
