#include "abilities/loot/screens/BestPrizeWidget.h"

#include "engine/ui/Tweens.h"

namespace Corvane {

void BestPrizeWidget::created()
{
    m_Place = eng::Rectangle::require(object()).position();
}

void BestPrizeWidget::Appear(const InventoryItemCreateData& item, int uid)
{
    constexpr double Seconds = 0.3;
    const RaritySettingId rarity = item.Rid.IsEmpty() ? item.Sid->GetItemRarity() : item.Rid;
    m_Prize->SetItem(item, uid);
    m_Rarity->SetText(rarity.IsValid() ? rarity->RarityName.GetTranslation() : "");
    if (rarity.IsValid())
        for (const eng::Handle<eng::Block>& block : m_RarityBlocks)
            block->setHue(rarity->Hue);

    auto& rectangle = eng::Rectangle::require(object());
    eng::tween::kill(object());
    rectangle.setPosition(m_Place - m_Rise);
    object().setLocalScale(eng::Vec3(0));
    object().setActive(true);
    eng::tween::position(rectangle, m_Place, Seconds).ease(eng::Ease::OutBack).on(eng::Clock::Real);
    eng::tween::scale(object(), 1, Seconds).ease(eng::Ease::OutBack).on(eng::Clock::Real);
}

void BestPrizeWidget::FlyInto(const eng::Object& slot)
{
    constexpr double Seconds = 0.25;
    const float share = eng::Rectangle::require(slot).size().x / eng::Rectangle::require(object()).size().x;
    eng::tween::kill(object());
    const eng::Sequence flight = eng::tween::sequence();
    flight.on(eng::Clock::Real).bindTo(*this);
    flight.append(eng::tween::move(object(), slot.position(), Seconds).ease(eng::Ease::InOutCubic));
    flight.join(eng::tween::scale(object(), share, Seconds).ease(eng::Ease::InOutCubic));
    flight.call([this] { object().setActive(false); });
}

} // namespace Corvane
