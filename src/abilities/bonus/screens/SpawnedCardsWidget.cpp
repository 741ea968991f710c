#include "abilities/bonus/screens/SpawnedCardsWidget.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "core/ui/ImageExtensions.h"
#include "engine/motion/Tweens.h"

namespace Corvane {

void SpawnCardWidget::SetCard(const BonusAbilitySetting* card)
{
    m_FullGroup->setActive(card != nullptr);
    if (m_EmptyGroup)
        m_EmptyGroup->setActive(!card);
    if (!card)
        return;
    ShowRarity(m_RarityBlocks, card->ItemRarity);
    eng::detach(LoadSprite(m_Icon, card->MainIcon));
}

void SpawnCardWidget::PlayPunch() const
{
    eng::tween::complete(object());
    eng::tween::punchScale(object(), eng::Vec3(0.25f), 0.3).on(eng::Clock::Real);
}

void SpawnedCardsWidget::Initialize(IContext& context)
{
    m_BonusAbilityService = context.Services().Get<BonusAbilityService>();
}

void SpawnedCardsWidget::OnShow(bool)
{
    if (!m_BonusAbilityService)
        return;
    m_BonusAbilityService->CardsChanged.remove({this, &SpawnedCardsWidget::Refresh});
    m_BonusAbilityService->CardsChanged.add({this, &SpawnedCardsWidget::Refresh});
    Refresh();
}

void SpawnedCardsWidget::OnHide(bool, bool)
{
    if (m_BonusAbilityService)
        m_BonusAbilityService->CardsChanged.remove({this, &SpawnedCardsWidget::Refresh});
}

void SpawnedCardsWidget::Refresh()
{
    Show(m_BonusAbilityService->GetRolledBonusAbilities());
}

void SpawnedCardsWidget::Show(const BonusAbilities& cards)
{
    const size_t first = FirstShown(cards.size());
    for (size_t i = 0; i < m_Cards.size(); ++i)
        m_Cards[i]->SetCard(first + i < cards.size() ? cards[first + i].operator->() : nullptr);
    if (m_MoreText)
        m_MoreText->SetText(first > 0 ? "+" + std::to_string(first) : "");
}

std::vector<eng::Vec3> SpawnedCardsWidget::GetNextPlaces(size_t count) const
{
    const size_t taken = m_BonusAbilityService ? m_BonusAbilityService->GetRolledBonusAbilities().size() : 0;
    std::vector<eng::Vec3> places;
    for (size_t i = 0; i < count; ++i)
        places.push_back(m_Cards[std::min(taken + i, m_Cards.size() - 1)]->object().position());
    return places;
}

void SpawnedCardsWidget::Land(const BonusAbilities& cards)
{
    BonusAbilities all = m_BonusAbilityService ? m_BonusAbilityService->GetRolledBonusAbilities() : cards;
    if (m_BonusAbilityService)
        all.insert(all.end(), cards.begin(), cards.end());
    Show(all);
    const size_t shown = all.size() - FirstShown(all.size());
    for (size_t i = shown - std::min(shown, cards.size()); i < shown; ++i)
        m_Cards[i]->PlayPunch();
}

} // namespace Corvane
