#pragma once

#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "ui/badges/INewNotificationService.h"

#include <algorithm>
#include <functional>

namespace Corvane {

/// Things of one kind that players collect, and wear one of: characters, castles, walls, frames. Each belongs
/// to who has its item, and may bear a badge until the player has looked at it. Its owner saves which is
/// worn.
template <class Id> class Wardrobe {
public:
    struct Piece {
        Id Thing;
        ItemSettingsID Item{}; // empty: everybody has the thing
        NewNotificationSettingID Badge{}; // may be empty
        std::function<bool()> IsOwned{}; // of a thing that is sold without an item
        std::function<int&()> SavedBadge{}; // above 0: yes. Of a thing whose owner saves that himself
    };

    void Open(IContext& context, std::vector<Piece> pieces)
    {
        m_Pieces = std::move(pieces);
        m_Inventory = context.Services().Require<IInventoryController>();
        m_Badges = context.Services().Require<INewNotificationService>();
        m_Inventory->RegisterAnyItemChange({this, &Wardrobe::OnItemChanged});
    }

    bool Owns(const Id& thing) const
    {
        const Piece* piece = Find(thing);
        return piece && Owns(*piece);
    }
    /// What is worn: that one, or the first that is owned while it isn't. Empty when nothing is.
    Id Choose(const Id& wanted) const
    {
        if (Owns(wanted))
            return wanted;
        const auto other = std::ranges::find_if(m_Pieces, [this](const Piece& piece) { return Owns(piece); });
        return other == m_Pieces.end() ? Id() : other->Thing;
    }
    eng::Notice<const Id&> Gained, Lost;

    bool IsNew(const Id& thing) const
    {
        const Piece* piece = Find(thing);
        if (piece && piece->SavedBadge)
            return piece->SavedBadge() > 0;
        return piece && m_Badges->HasNotification(piece->Badge);
    }
    void SetNew(const Id& thing, bool isNew)
    {
        const Piece* piece = Find(thing);
        if (!piece || IsNew(thing) == isNew)
            return;
        if (piece->SavedBadge)
            piece->SavedBadge() = isNew;
        else if (isNew)
            m_Badges->AddNotification(piece->Badge);
        else
            m_Badges->RemoveNotification(piece->Badge);
    }

    const eng::LifeMark& lifeMark() const { return m_Life; }

private:
    const Piece* Find(const Id& thing) const
    {
        const auto found = std::ranges::find(m_Pieces, thing, &Piece::Thing);
        return found == m_Pieces.end() ? nullptr : &*found;
    }
    bool Owns(const Piece& piece) const
    {
        if (piece.IsOwned)
            return piece.IsOwned();
        return piece.Item.IsEmpty() || m_Inventory->GetItemsCountByID(piece.Item) > 0;
    }
    void OnItemChanged(const ItemPointer& item, ItemChangeStatus, int countDiff)
    {
        const bool has = item->GetCount() > 0, had = item->GetCount() - countDiff > 0;
        if (has == had)
            return;
        for (const Piece& piece : m_Pieces)
            if (piece.Item == item->GetSettingsID())
                (has ? Gained : Lost).tell(piece.Thing);
    }

    std::vector<Piece> m_Pieces;
    IInventoryController* m_Inventory = nullptr;
    INewNotificationService* m_Badges = nullptr;
    eng::LifeMark m_Life;
};

} // namespace Corvane
