#include "abilities/bonus/screens/CardPreviewItemWidget.h"

#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/ICardService.h"
#include "core/RomanString.h"
#include "core/ui/ImageExtensions.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

namespace {

std::string Replaced(std::string text, std::string_view what, std::string_view with)
{
    for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
    return text;
}

} // namespace

void ShowRarity(const std::vector<eng::Handle<eng::Block>>& blocks, const RaritySettingId& rarity)
{
    if (rarity.IsValid())
        for (const eng::Handle<eng::Block>& block : blocks)
            block->setHue(rarity->Hue);
}

const UnitInventoryItem* FindBroughtUnit(const IContext& context, const BonusAbilitySetting& card)
{
    return card.GetSettingType() == BonusAbilitySettingType::SpawnUnit
        ? context.Service<ICardService>().GetCard(card.GetUnit())
        : nullptr;
}

void CardPreviewItemWidget::SetCard(const BonusAbilitySetting& card, int upgradeTier)
{
    ShowRarity(m_RarityBlocks, card.ItemRarity);
    const int pips = card.ItemRarity.IsValid() ? card.ItemRarity->SortOrder : 0;
    for (size_t i = 0; i < m_RarityPips.size(); ++i)
        m_RarityPips[i]->setActive(static_cast<int>(i) < pips);
    m_Icon->setMaterial(pips >= m_RareFrom ? m_RareLook : eng::AssetRef<eng::Material>());
    eng::detach(LoadSprite(m_Icon, card.MainIcon));
    eng::detach(LoadSprite(m_OwnerIcon, card.GetOwnerIcon()));
    if (m_CardName)
        m_CardName->SetText(card.GetCardDisplayName(upgradeTier));
    if (m_Description) {
        const std::string colour = "<color=" + m_ValueColour.toText() + ">";
        m_Description->SetText(
            Replaced(Replaced(card.GetEffectText(upgradeTier), "<b>", colour), "</b>", "</color>"));
    }

    if (m_Element)
        m_Element->SetElement(card.GetElement());

    const UnitInventoryItem* unit = FindBroughtUnit(Context(), card);
    const int tier = card.GetCardTier();
    m_LevelGroup->setActive(unit || tier > 1);
    m_Level->SetText(unit ? std::to_string(unit->GetLevel()) : ToRomanString(tier));

    const bool isHero = card.UsesHeroSlot();
    const bool isGuest = isHero && !Service<ICardService>().IsUnlocked(card.GetUnit());
    const CardUnlockType unlock = Service<HeroCardLookupService>().GetUnlockType(card);
    const std::pair<eng::Handle<eng::Object>, bool> marks[] = {{m_ExclusiveGroup, card.IsExclusive},
        {m_EliteGroup, card.IsElite}, {m_ComboGroup, unlock == CardUnlockType::Combo},
        {m_ChainGroup, unlock == CardUnlockType::Chain}, {m_GuestGroup, isGuest}, {m_HeroGroup, isHero}};
    bool isMarked = false;
    for (const auto& [group, fits] : marks) {
        if (group)
            group->setActive(fits && !isMarked);
        isMarked |= fits;
    }
}

} // namespace Corvane
