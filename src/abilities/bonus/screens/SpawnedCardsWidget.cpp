#include "abilities/bonus/screens/SpawnedCardsWidget.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "core/ui/ImageExtensions.h"
#include "engine/ui/Tweens.h"

#include <numbers>

namespace Corvane {

namespace {

bool IsOfUnit(const TakenCard& taken)
{
    return !taken.Card->GetUnit().IsEmpty();
}

void Add(std::vector<TakenCard>& row, const BonusAbilitySetting& card)
{
    const bool brings = card.GetSettingType() == BonusAbilitySettingType::SpawnUnit;
    const auto known = std::ranges::find_if(
        row, [&](const TakenCard& taken) { return OwnerOf(*taken.Card) == OwnerOf(card); });
    if (known == row.end()) {
        row.push_back({&card, !brings && !card.GetUnit().IsEmpty() ? 1 : 0});
        return;
    }
    if (brings)
        known->Card = &card;
    else
        ++known->Upgrades;
}

} // namespace

eng::Guid OwnerOf(const BonusAbilitySetting& card)
{
    return card.GetUnit().IsEmpty() ? card.GetGuid() : card.GetUnit().GetGuid();
}

// --- one place

void SpawnCardWidget::created()
{
    if (m_Button)
        m_Button->SetListener({this, &SpawnCardWidget::OnClicked});
}

void SpawnCardWidget::SetSelected(bool selected)
{
    if (m_SelectedGroup)
        m_SelectedGroup->setActive(selected);
}

void SpawnCardWidget::SetEmpty()
{
    m_Card = nullptr;
    m_FullGroup->setActive(false);
    m_EmptyGroup->setActive(true);
}

void SpawnCardWidget::SetCard(const TakenCard& taken)
{
    using Progression = HeroUpgradeProgression;
    m_Card = taken.Card;
    m_FullGroup->setActive(true);
    m_EmptyGroup->setActive(false);
    ShowRarity(m_RarityBlocks, taken.Card->ItemRarity);
    eng::detach(LoadSprite(m_UnitIcon, IsOfUnit(taken) ? taken.Card->GetOwnerIcon() : taken.Card->MainIcon));

    const bool rises = taken.Card->UsesCardLevelProgression();
    const bool isAtTheTop = rises && taken.Upgrades >= Progression::MostUpgrades;
    const int level = rises ? Progression::GetLevel(taken.Upgrades) : taken.Upgrades + 1;
    m_LevelGroup->setActive(level > 1 && !isAtTheTop);
    m_LevelText->SetText(std::to_string(level));
    m_MaxGroup->setActive(isAtTheTop);
    m_TierGroup->setActive(rises && !isAtTheTop);
    m_Element->SetElement(taken.Card->GetElement());
    m_FilledSlots = static_cast<size_t>(taken.Upgrades % Progression::UpgradesPerLevel);
    for (size_t i = 0; i < m_TierSlots.size(); ++i)
        m_TierSlots[i]->setActive(i < m_FilledSlots);
}

void SpawnCardWidget::PlayLanding() const
{
    constexpr float HalfWay = 95; // of the sparks, canvas units
    const auto punch = [](eng::Object& part, float strength) {
        eng::tween::complete(part);
        eng::tween::punchScale(part, eng::Vec3(strength), 0.3).on(eng::Clock::Real);
    };
    punch(object(), 0.25f);
    if (m_FilledSlots > 0 && m_FilledSlots <= m_TierSlots.size())
        punch(*m_TierSlots[m_FilledSlots - 1], 1.2f); // the step that it has just come
    for (size_t i = 0; i < m_Sparks.size(); ++i) {
        const float angle
            = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(m_Sparks.size());
        eng::Object& spark = *m_Sparks[i];
        auto& rectangle = eng::Rectangle::require(spark);
        eng::tween::kill(spark);
        rectangle.setPosition(eng::Vec2(0));
        spark.setLocalScale(eng::Vec3(1));
        spark.setActive(true);
        const eng::Sequence flight = eng::tween::sequence();
        flight.on(eng::Clock::Real).bindTo(*this);
        flight.append(
            eng::tween::position(rectangle, HalfWay * eng::Vec2(std::cos(angle), std::sin(angle)), 0.4)
                .ease(eng::Ease::OutCubic));
        flight.join(eng::tween::scale(spark, 0, 0.4).ease(eng::Ease::InCubic));
        flight.call([&spark] { spark.setActive(false); });
    }
}

// --- the row

void SpawnedCardsWidget::Initialize(IContext& context)
{
    m_BonusAbilityService = context.Services().Get<BonusAbilityService>();
    if (m_Button)
        m_Button->SetListener({this, &SpawnedCardsWidget::OnClicked});
}

void SpawnedCardsWidget::OnClicked()
{
    if (m_BonusAbilityService)
        m_BonusAbilityService->OpenSelectedBonuses();
}

void SpawnedCardsWidget::OnShow(bool)
{
    if (m_BonusAbilityService)
        Follow(m_BonusAbilityService->CardsChanged, {this, &SpawnedCardsWidget::Refresh});
}

SpawnedCardsWidget::Row SpawnedCardsWidget::MakeRow(const BonusAbilities& more) const
{
    std::vector<TakenCard> fighters, traps, others;
    const auto add = [&](const BonusAbilities& cards) {
        for (const BonusAbilitySettingId& card : cards)
            Add(card->UsesCardLevelProgression() ? fighters
                    : card->GetUnit().IsEmpty()  ? others
                                                 : traps,
                *card);
    };
    if (m_BonusAbilityService)
        add(m_BonusAbilityService->GetRolledBonusAbilities());
    add(more);
    Row row;
    size_t room = m_Cards.size();
    for (const auto* part : {&fighters, &traps, &others}) {
        const size_t shown = std::min(room, part->size()); // the newest
        row.Shown.insert(row.Shown.end(), part->end() - static_cast<std::ptrdiff_t>(shown), part->end());
        row.Hidden += static_cast<int>(part->size() - shown);
        room -= shown;
    }
    return row;
}

size_t SpawnedCardsWidget::Row::PlaceOf(const BonusAbilitySetting& card) const
{
    const auto found = std::ranges::find_if(
        Shown, [&](const TakenCard& taken) { return OwnerOf(*taken.Card) == OwnerOf(card); });
    return static_cast<size_t>(found - Shown.begin());
}

void SpawnedCardsWidget::Show(const Row& row)
{
    for (size_t i = 0; i < m_Cards.size(); ++i)
        if (i < row.Shown.size())
            m_Cards[i]->SetCard(row.Shown[i]);
        else
            m_Cards[i]->SetEmpty();
    if (m_MoreText)
        m_MoreText->SetText(row.Hidden > 0 ? "+" + std::to_string(row.Hidden) : "");
}

std::vector<eng::Vec3> SpawnedCardsWidget::GetPlacesFor(const BonusAbilities& cards) const
{
    const Row row = MakeRow(cards);
    std::vector<eng::Vec3> places;
    for (const BonusAbilitySettingId& card : cards)
        places.push_back(m_Cards[std::min(row.PlaceOf(*card), m_Cards.size() - 1)]->object().position());
    return places;
}

void SpawnedCardsWidget::Land(const BonusAbilities& cards)
{
    StopFollowing(); // the run takes them one by one
    const Row row = MakeRow(cards);
    Show(row);
    for (const BonusAbilitySettingId& card : cards)
        if (const size_t place = row.PlaceOf(*card); place < m_Cards.size())
            m_Cards[place]->PlayLanding();
}

} // namespace Corvane
