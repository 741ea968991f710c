#include "minigames/cards/TreasureCardWidget.h"

#include "engine/motion/Tweens.h"
#include "engine/ui/Tweens.h"
#include "minigames/core/RewardSlot.h"

namespace Corvane {

namespace {

constexpr eng::Vec2 Middle(0); // of the table

} // namespace

void TreasureCardWidget::created()
{
    m_Place = eng::Rectangle::require(object()).position();
    m_Tilt = object().localAngles().z;
    m_Button->SetListener({this, &TreasureCardWidget::OnClicked});
}

void TreasureCardWidget::Rest()
{
    eng::tween::kill(object());
    eng::Rectangle::require(object()).setPosition(m_Place);
    object().setLocalAngles({0, 0, m_Tilt});
    object().setLocalScale(eng::Vec3(1));
}

void TreasureCardWidget::Show(const MiniGameCardValue& card)
{
    Rest();
    m_CardBackGroup->setActive(!card.IsTurned);
    m_CardFrontGroup->setActive(card.IsTurned);
    m_Checkmark->setActive(card.IsTurned && card.CardType == ECardType::Reward);
    SetHint(Hint::None);
    if (card.IsTurned)
        ShowFront(card);
}

void TreasureCardWidget::ShowFront(const MiniGameCardValue& card)
{
    m_CardBackGroup->setActive(false);
    m_CardFrontGroup->setActive(true);
    m_Map->setActive(card.CardType == ECardType::Map);
    m_Reward->object().setActive(card.CardType == ECardType::Reward);
    if (card.CardType == ECardType::Reward) {
        InventoryItemCreateData reward = card.Reward;
        reward.Rid = card.Rarity; // the frame tells how good the card is
        ShowReward(*m_Reward, reward);
    }
}

void TreasureCardWidget::Turn(const MiniGameCardValue& card, bool isWinning)
{
    SetHint(Hint::None);
    object().setLast(); // above its neighbours
    eng::tween::sequence()
        .append(eng::tween::rotateLocal(object(), {0, 90, m_Tilt}, 0.24).ease(eng::Ease::InSine))
        .join(eng::tween::scale(object(), 1.15f, 0.24))
        .call([this, card] { ShowFront(card); })
        .append(eng::tween::rotateLocal(object(), {0, 0, m_Tilt}, 0.24).ease(eng::Ease::OutSine))
        .append(eng::tween::scale(object(), isWinning ? 1.5f : 1.25f, 0.12).ease(eng::Ease::OutBack))
        .append(eng::tween::scale(object(), 1, 0.18).ease(eng::Ease::InOutSine))
        .bindTo(*this);
}

void TreasureCardWidget::SetHint(Hint hint)
{
    m_Group->setAlpha(hint == Hint::Other ? 0.46f : 1);
    m_Shine->setActive(hint == Hint::This);
    m_Button->setInteractable(hint != Hint::Other); // a slip would cost a ticket
    if (hint != Hint::This)
        return;
    object().setLast();
    eng::tween::scale(object(), 1.1f, 0.5).ease(eng::Ease::InOutSine).loop(0, eng::Loop::BackAndForth);
}

void TreasureCardWidget::Wiggle()
{
    if (eng::tween::isRunning(object()))
        return;
    eng::tween::sequence()
        .append(eng::tween::rotateLocal(object(), {0, 0, m_Tilt + 2}, 0.12))
        .append(eng::tween::rotateLocal(object(), {0, 0, m_Tilt - 2}, 0.2))
        .append(eng::tween::rotateLocal(object(), {0, 0, m_Tilt}, 0.12));
}

void TreasureCardWidget::Deal(double delay)
{
    Rest();
    eng::Rectangle& rectangle = eng::Rectangle::require(object());
    rectangle.setPosition(Middle);
    object().setLocalScale(eng::Vec3(0));
    object().setLocalAngles({0, 0, m_Tilt + 60});
    eng::tween::position(rectangle, m_Place, 0.42).delay(delay).ease(eng::Ease::OutCubic);
    eng::tween::scale(object(), 1, 0.42).delay(delay).ease(eng::Ease::OutBack);
    eng::tween::rotateLocal(object(), {0, 0, m_Tilt}, 0.42).delay(delay).ease(eng::Ease::OutCubic);
}

void TreasureCardWidget::Gather()
{
    SetHint(Hint::None);
    eng::tween::kill(object());
    eng::tween::position(eng::Rectangle::require(object()), Middle, 0.45).ease(eng::Ease::InCubic);
    eng::tween::scale(object(), 0, 0.45).ease(eng::Ease::InCubic);
}

} // namespace Corvane
