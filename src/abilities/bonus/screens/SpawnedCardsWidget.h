#pragma once

#include "abilities/bonus/screens/CardPreviewItemWidget.h"
#include "core/Lifecycle.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class BonusAbilityService;

/// One unit that cards have brought or made better, or one other card, with how often that happened.
struct TakenCard {
    const BonusAbilitySetting* Card = nullptr; // gives the picture: for a unit the card that brought it
    int Upgrades = 0;
};

/// Cards with the same owner share a place: those of a unit, and copies of one card.
eng::Guid OwnerOf(const BonusAbilitySetting& card);

/// A place in the row of taken cards: its picture, the unit's level, and how far it is to the next.
class SpawnCardWidget final : public eng::Component {
    DESCRIBED(SpawnCardWidget, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup);
    FIELD(eng::Handle<eng::Object>, m_FullGroup);
    FIELD(std::vector<eng::Handle<eng::Block>>, m_RarityBlocks);
    FIELD(eng::Handle<eng::Image>, m_UnitIcon);
    FIELD(eng::Handle<ElementWidget>, m_Element);
    FIELD(eng::Handle<eng::Object>, m_LevelGroup); // from the second level on
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(eng::Handle<eng::Object>, m_TierGroup); // heroes and weapons only, until they can't rise any more
    FIELD(std::vector<eng::Handle<eng::Object>>, m_TierSlots); // shown for each upgrade of this level
    FIELD(eng::Handle<eng::Object>, m_MaxGroup); // it can't rise any more
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Sparks); // fly out of it when a card lands; may be none
    FIELD(eng::Handle<GuiButton>, m_Button); // may be none, as the next
    FIELD(eng::Handle<eng::Object>, m_SelectedGroup);

public:
    eng::Notice<SpawnCardWidget&> Clicked;
    const BonusAbilitySetting* GetCard() const { return m_Card; } // none: it's empty
    void SetSelected(bool selected);
    void SetEmpty();
    void SetCard(const TakenCard& taken);
    void PlayLanding() const; // of a card

private:
    void created() override;
    void OnClicked() { Clicked.tell(*this); }

    const BonusAbilitySetting* m_Card = nullptr;
    size_t m_FilledSlots = 0;
};

/// What the run has gathered: the weapon and the heroes first, then traps and other cards, as far as there is
/// room. It follows the run while it's shown, until cards land.
class SpawnedCardsWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(SpawnedCardsWidget, ScreenWidget)
    FIELD(std::vector<eng::Handle<SpawnCardWidget>>, m_Cards); // the places, in their order
    FIELD(eng::Handle<TextHandler>, m_MoreText); // "+3" for those without a place; may be none
    FIELD(eng::Handle<GuiButton>, m_Button); // opens the list of all; may be none

public:
    void Initialize(IContext& context) override;
    /// Where cards land that are about to be taken, in their order.
    std::vector<eng::Vec3> GetPlacesFor(const BonusAbilities& cards) const;
    void Land(const BonusAbilities& cards); // shows them before they are taken

private:
    struct Row {
        std::vector<TakenCard> Shown;
        int Hidden = 0; // have no place
        size_t PlaceOf(const BonusAbilitySetting& card) const;
    };
    void OnShow(bool isOnTop) override;
    void OnClicked();
    void Refresh() { Show(MakeRow({})); }
    void Show(const Row& row);
    Row MakeRow(const BonusAbilities& more) const; // those of the run and these

    BonusAbilityService* m_BonusAbilityService = nullptr; // none outside of battles
};

} // namespace Corvane
