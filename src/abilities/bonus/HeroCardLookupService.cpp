/*
 * Turns the activation conditions of cards into links between them, once at the start, and answers
 * questions from these links later. OnStart walks the enabled cards, ReadParents goes down into
 * each condition, and AddParent writes both directions, so parents and children match. Cards that
 * bring a unit have no parents here, but can be parents of others. The nodes hold pointers into
 * the settings collection, which must outlive them.
 */
#include "abilities/bonus/HeroCardLookupService.h"

#include "abilities/bonus/ConditionHasBonusAbilityActive.h"
#include "abilities/bonus/IUnitOnField.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<HeroCardLookupService> Registered;

bool IsSpawnCard(const BonusAbilitySetting& card)
{
    return card.GetSettingType() == BonusAbilitySettingType::SpawnUnit;
}

/// Those of weapons are switched off, since a battle begins with one, but players get them all the same.
bool IsInUse(const BonusAbilitySetting& card)
{
    return card.ItemEnabled || IsSpawnCard(card);
}

} // namespace

void HeroCardLookupService::OnStart(IContext& context)
{
    m_SettingCollection = context.Settings().Require<BonusAbilitySettingCollection>();
    for (size_t i = 0; i < m_SettingCollection->GetChildCount(); ++i)
        if (const BonusAbilitySetting& card = (*m_SettingCollection)[i];
            card.ItemEnabled && !IsSpawnCard(card))
            ReadParents(card, card.ActivationCondition.get(), Link::Needed);
}

void HeroCardLookupService::ReadParents(
    const BonusAbilitySetting& card, const Condition* condition, Link link)
{
    if (const auto* active = dynamic_cast<const ConditionHasBonusAbilityActive*>(condition)) {
        // A condition that forbids a card makes no link, as that card doesn't open this one.
        if (active->m_Active && active->m_BonusAbility.IsValid())
            AddParent(card, *active->m_BonusAbility, link);
    } else if (const auto* onField = dynamic_cast<const IUnitOnField*>(condition)) {
        if (const BonusAbilitySetting* spawn = FindSpawnCard(onField->GetUnitOnField()))
            AddParent(card, *spawn, link);
    } else if (const auto* group = dynamic_cast<const ConditionGroup*>(condition)) {
        // A choice of one operand is no choice, so it stays needed. Once below a real choice
        // everything is an alternative: OR(A, AND(B, C)) marks A, B and C so.
        const bool isChoice = dynamic_cast<const ORCondition*>(group) && group->m_Operands.size() > 1;
        for (const auto& operand : group->m_Operands)
            ReadParents(card, operand.get(), isChoice ? Link::Alternative : link);
    }
}

const BonusAbilitySetting* HeroCardLookupService::FindSpawnCard(const UnitSettingId& unit) const
{
    // The first matching card in the order of the settings wins; an empty unit finds none.
    for (size_t i = 0; !unit.IsEmpty() && i < m_SettingCollection->GetChildCount(); ++i)
        if (const BonusAbilitySetting& card = (*m_SettingCollection)[i];
            IsSpawnCard(card) && card.GetUnit() == unit)
            return &card;
    return nullptr;
}

void HeroCardLookupService::AddParent(
    const BonusAbilitySetting& card, const BonusAbilitySetting& parent, Link link)
{
    if (!IsInUse(parent))
        return;
    Node& node = m_UnlockNodes[card.GetGuid()];
    if (IsSpawnCard(parent)) {
        if (card.GetUnit().IsEmpty() || card.GetUnit() == parent.GetUnit())
            return; // whose card it is needs no telling
        node.HasForeignSpawn = true;
    }
    // Stands before the test for duplicates on purpose of the result: a card named both in a
    // choice and on its own is in Parents once, but still counts as needed.
    if (link == Link::Needed)
        node.Needed.push_back(&parent);
    if (std::ranges::find(node.Parents, &parent) != node.Parents.end())
        return;
    node.Parents.push_back(&parent);
    // Written only for a new parent, so a child isn't listed twice either.
    m_UnlockNodes[parent.GetGuid()].Children.push_back(&card);
}

const HeroCardLookupService::Node& HeroCardLookupService::NodeOf(const BonusAbilitySetting& card) const
{
    // Lets callers get a reference even for cards without links; it is shared and stays empty.
    static const Node alone;
    const auto found = m_UnlockNodes.find(card.GetGuid());
    return found == m_UnlockNodes.end() ? alone : found->second;
}

bool HeroCardLookupService::IsAlternative(
    const BonusAbilitySetting& card, const BonusAbilitySetting& before) const
{
    // Means something only if before is one of the card's parents: an unrelated card isn't in
    // Needed either and would give true.
    const Cards& needed = NodeOf(card).Needed;
    return std::ranges::find(needed, &before) == needed.end();
}

CardUnlockType HeroCardLookupService::GetUnlockType(const BonusAbilitySetting& card) const
{
    // Combos are left out here, so a card that only helps to open a combo doesn't become part of a
    // chain. If A alone opens B, both are Chain; if C needs A and D, C is Combo, and A gets
    // nothing from it.
    const auto isOpenedByOne = [this](const BonusAbilitySetting& other) {
        const Node& node = NodeOf(other);
        return node.Parents.size() == 1 && !node.HasForeignSpawn;
    };
    const Node& node = NodeOf(card);
    if (IsSpawnCard(card))
        return CardUnlockType::None;
    if (node.HasForeignSpawn || node.Parents.size() > 1)
        return CardUnlockType::Combo;
    const bool opensOthers = std::ranges::any_of(
        node.Children, [&](const BonusAbilitySetting* child) { return isOpenedByOne(*child); });
    return isOpenedByOne(card) || opensOthers ? CardUnlockType::Chain : CardUnlockType::None;
}

HeroCardLookupService::Cards HeroCardLookupService::GetCardsForHero(const eng::Guid& unit) const
{
    Cards cards;
    // Cards that bring the unit are among them even when switched off, as IsInUse lets them pass.
    for (size_t i = 0; i < m_SettingCollection->GetChildCount(); ++i)
        if (const BonusAbilitySetting& card = (*m_SettingCollection)[i];
            IsInUse(card) && card.GetUnit().GetGuid() == unit)
            cards.push_back(&card);
    return cards;
}

} // namespace Corvane
