#pragma once

#include "abilities/bonus/screens/BonusAbilityCardView.h"
#include "core/Lifecycle.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

class BonusAbilityService;

/// One of the cards that the run has taken.
class SpawnCardWidget final : public eng::Component {
    DESCRIBED(SpawnCardWidget, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup); // may be none
    FIELD(eng::Handle<eng::Object>, m_FullGroup);
    FIELD(std::vector<eng::Handle<eng::Block>>, m_RarityBlocks);
    FIELD(eng::Handle<eng::Image>, m_Icon);

public:
    void SetCard(const BonusAbilitySetting* card); // none: the place is free
    void PlayPunch() const;
};

/// The cards that the run has taken, the last ones when there are many. It follows the run while it's shown.
class SpawnedCardsWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(SpawnedCardsWidget, ScreenWidget)
    FIELD(std::vector<eng::Handle<SpawnCardWidget>>, m_Cards); // the places, in their order
    FIELD(eng::Handle<TextHandler>, m_MoreText); // "+3" for those without a place; may be none

public:
    void Initialize(IContext& context) override;
    /// Where cards land that are about to be taken, in their order.
    std::vector<eng::Vec3> GetNextPlaces(size_t count) const;
    void Land(const BonusAbilities& cards); // shows them before they are taken

private:
    void OnShow(bool isOnTop) override;
    void OnHide(bool stayOnStack, bool isOnTop) override;
    void Refresh();
    void Show(const BonusAbilities& cards);
    size_t FirstShown(size_t count) const { return count > m_Cards.size() ? count - m_Cards.size() : 0; }

    BonusAbilityService* m_BonusAbilityService = nullptr; // none outside of battles
};

} // namespace Corvane
