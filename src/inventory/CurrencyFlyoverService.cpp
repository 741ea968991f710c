/*
 * Flies icons of gained items into the counter registered for their item, and keeps the sum that
 * the counter must still leave out. Fly books the whole count on a target and splits it among
 * icons; the tween of each ends in Land, which takes that icon's share off again. Hold keeps
 * amounts back without icons, until LetFly sends them off or the last copy of its answer is gone.
 * What Gain can't let fly becomes a notice. Both icons and notices need the canvas copied at the
 * start; until it is there, neither appears.
 */
#include "inventory/CurrencyFlyoverService.h"

#include "core/ui/ImageExtensions.h"
#include "device/ISoundService.h"
#include "engine/assets/Asset.h"
#include "engine/data/Random.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Tweens.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/CurrencyFlyoverSettings.h"
#include "inventory/RewardInfo.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {

namespace {

const RegisterService<CurrencyFlyoverService> Registered;

} // namespace

eng::Task<> CurrencyFlyoverService::OnStartAsync(IContext& context)
{
    m_Settings = context.Settings().Require<CurrencyFlyoverSettings>();
    if (m_Settings->m_CanvasAsset.isEmpty())
        co_return;
    const auto canvas = co_await eng::load<eng::Object>(m_Settings->m_CanvasAsset);
    m_Canvas = &eng::copy(*canvas);
    eng::keep(*m_Canvas);
}

// --- counters

void CurrencyFlyoverService::AddTarget(const ItemSettingsID& item, eng::Object& place)
{
    // A repeated call with the same place and item keeps the entry, with its icons and the amount
    // on its way. Another item for that place replaces the entry.
    const auto known
        = std::ranges::find(m_Targets, &place, [](const Target& target) { return target.Place.get(); });
    if (known != m_Targets.end() && known->Item == item)
        return;
    RemoveTarget(place);
    m_Targets.push_back({item, &place});
}

void CurrencyFlyoverService::RemoveTarget(const eng::Object& place)
{
    std::erase_if(m_Targets, [&](const Target& target) {
        // Entries whose place no longer exists go too, whichever place was asked for. Their amount
        // on its way goes with them.
        if (target.Place && target.Place != &place)
            return false;
        for (const eng::Handle<eng::Object>& icon : target.Icons)
            eng::destroy(icon.get());
        eng::destroy(target.Light.get());
        return true;
    });
}

int CurrencyFlyoverService::GetFlying(const eng::Object& place) const
{
    const auto target
        = std::ranges::find(m_Targets, &place, [](const Target& known) { return known.Place.get(); });
    if (target == m_Targets.end())
        return 0;
    // Icons count only for the counter that they fly to, held rewards for each counter of their
    // item: 30 on their way and 20 held make 50.
    int flying = target->Flying;
    for (const auto& held : m_Held)
        if (const Held shown = held.lock())
            for (const InventoryItemCreateData& item : *shown)
                flying += item.Sid == target->Item ? item.Count : 0;
    return flying;
}

// --- what screens show

CurrencyFlyoverService::Held CurrencyFlyoverService::Hold(ItemList shown)
{
    std::erase_if(m_Held, [](const auto& held) { return held.expired(); });
    const auto held = std::make_shared<const ItemList>(std::move(shown));
    m_Held.push_back(held);
    Changed.tell();
    return held;
}

void CurrencyFlyoverService::LetFly(Held& held, eng::Vec3 from)
{
    // The caller's handle is emptied first, so a second call does nothing.
    const Held gone = std::exchange(held, nullptr);
    if (!gone)
        return;
    // Taken out by hand, since `gone` still keeps the list alive. It must happen before Fly, which
    // tells Changed: counters would otherwise leave the same amount out twice, as held and as
    // flying.
    std::erase_if(m_Held, [&](const auto& one) { return one.lock() == gone; });
    for (const InventoryItemCreateData& item : *gone)
        Fly(item, from);
    Changed.tell();
}

// --- icons

bool CurrencyFlyoverService::IsOnTop(const Target& target) const
{
    const ScreenView* screen = Service<ISceneryService>().GetTopScreen();
    return screen && target.Place && target.Place->isBelow(screen->object());
}

void CurrencyFlyoverService::Tell(const InventoryItemCreateData& item, GainNotices::Fate fate)
{
    // a popup covers the counters behind it, and has its own title where the notice would be below them
    const bool hasHead
        = std::ranges::any_of(m_Targets, [this](const Target& target) { return IsOnTop(target); });
    if (m_Canvas)
        m_Canvas->below<GainNotices>()->Tell(item, fate, hasHead);
}

void CurrencyFlyoverService::Gain(const InventoryItemCreateData& reward, eng::Vec3 from)
{
    if (!Fly(reward, from))
        Tell(reward, GainNotices::Fate::Gained);
}

void CurrencyFlyoverService::Gain(const RewardInfo& reward, eng::Vec3 from)
{
    for (const InventoryItemCreateData& item : reward.Rewards)
        Gain(item, from);
    for (const InventoryItemCreateData& item : reward.LostRewards)
        Tell(item, GainNotices::Fate::Lost);
}

bool CurrencyFlyoverService::Fly(const InventoryItemCreateData& reward, eng::Vec3 from)
{
    const auto target = std::find_if(m_Targets.rbegin(), m_Targets.rend(),
        [&](const Target& known) { return known.Item == reward.Sid && known.Place; });
    if (!m_Canvas || target == m_Targets.rend() || reward.Count <= 0)
        return false;
    target->Flying += reward.Count;
    const int icons = m_Settings->GetParticleAmount(reward.Sid, reward.Count);
    for (int i = 0; i < icons; ++i) {
        // The first icons take one more each until the remainder is used up, so the shares add up
        // to exactly what was booked. A count of 100 at 15 per icon gives 7 icons: two carry 15
        // and five carry 14.
        const int amount = reward.Count / icons + (i < reward.Count % icons ? 1 : 0);
        // The last icon starts one step before SpawnDuration is over: with 0.5 seconds and 5
        // icons, at 0.4.
        const double delay = static_cast<double>(m_Settings->SpawnDuration) * i / icons;
        Launch(*target, from, amount, delay);
    }
    Changed.tell();
    return true;
}

void CurrencyFlyoverService::Launch(Target& target, eng::Vec3 from, int amount, double delay)
{
    eng::Object& icon = eng::copy(*m_Canvas->children().front(), m_Canvas.get());
    target.Icons.push_back(&icon);
    icon.setActive(true);
    icon.setPosition(from);
    // All icons of a gain are created at once; at scale zero they stay unseen until their own
    // delay has passed.
    icon.setLocalScale(eng::Vec3(0));
    eng::detach(LoadSprite(icon.get<eng::Image>(), target.Item->ItemIcon()));

    // The setting is in canvas units and positions are not: at a scale factor of 2, a distance of
    // 110 reaches 220 to each side.
    const float reach = m_Settings->ScatterDistance * m_Canvas->get<eng::Canvas>()->scaleFactor();
    auto& random = eng::visualRandom();
    const eng::Vec3 scattered = from + eng::Vec3(random.range(-reach, reach), random.range(-reach, reach), 0);
    const auto corners = eng::Rectangle::require(*target.Place).corners();
    const float height = corners[1].y - corners[0].y;
    // Half the height to the right of the left edge's middle: a counter whose left edge is at x
    // 100, from y 40 to 80, gives (120, 60).
    const eng::Vec3 end = (corners[0] + corners[1]) / 2.f + eng::Vec3(height / 2, 0, 0); // a counter's icon
    // Half of the way across but only a tenth of the way up, which makes the path a curve: from
    // (0, 0) to (100, 200) it bends at (50, 20).
    const eng::Vec3 bend(eng::mix(scattered.x, end.x, 0.5f), eng::mix(scattered.y, end.y, 0.1f), from.z);
    const auto scatter = static_cast<double>(m_Settings->ScatterDuration);
    const auto flight = static_cast<double>(m_Settings->FlyoverDuration);
    const eng::Sequence way = eng::tween::sequence();
    way.on(eng::Clock::Real).bindTo(icon);
    way.interval(delay);
    way.append(eng::tween::scale(icon, m_Settings->StartScale, 0.1));
    way.join(eng::tween::move(icon, scattered, scatter).ease(eng::Ease::OutQuad));
    way.append(eng::tween::moveThrough(icon, {(scattered + bend) / 2.f, (bend + end) / 2.f, end}, flight)
            .ease(eng::Ease::InOutSine));
    way.join(eng::tween::scale(icon, 1, flight));
    way.onCompleted([this, amount, landed = eng::Handle<eng::Object>(&icon)] { Land(landed, amount); });
}

void CurrencyFlyoverService::Land(const eng::Handle<eng::Object>& icon, int amount)
{
    // The search itself takes the icon out of its target's list and stops at the first that had
    // it. If that target was removed meanwhile, none is found, and the icon is destroyed without
    // being counted.
    const auto target
        = std::ranges::find_if(m_Targets, [&](Target& known) { return std::erase(known.Icons, icon) > 0; });
    eng::destroy(icon.get());
    if (target == m_Targets.end() || !target->Place)
        return;
    target->Flying -= amount;
    ISoundService::PlayNow(m_Settings->GetSoundForItem(target->Item), SoundOf::Interface);
    // Icons may land in quick succession, so no further punch is added while a tween still runs on
    // the counter.
    if (!eng::tween::isRunning(*target->Place))
        eng::tween::punchScale(*target->Place, eng::Vec3(0.15f), 0.15).on(eng::Clock::Real);
    if (IsOnTop(*target)) // the player may have gone on to another page
        Flash(*target);
    Changed.tell();
}

void CurrencyFlyoverService::Flash(Target& target) const
{
    // Copied at the first landing and then used again for each later one on this counter.
    if (!target.Light)
        target.Light = &eng::copy(*m_Canvas->child(1), m_Canvas.get());
    eng::Object& flash = *target.Light;
    const auto corners = eng::Rectangle::require(*target.Place).corners();
    flash.setActive(true);
    flash.setPosition((corners[0] + corners[2]) / 2.f);
    // Corners are in scaled units but the size is in those of the canvas, hence the division.
    eng::Rectangle::require(flash).setSize(
        eng::Vec2(corners[2] - corners[0]) / m_Canvas->get<eng::Canvas>()->scaleFactor());
    auto& light = *flash.get<eng::Graphic>();
    light.setAlpha(0);
    // The flash of an earlier landing may still be fading, as it lasts 0.55 seconds; two sequences
    // would both set the alpha.
    eng::tween::kill(flash);
    const eng::Sequence sequence = eng::tween::sequence();
    sequence.on(eng::Clock::Real).bindTo(flash);
    sequence.append(eng::tween::alpha(light, 0.8f, 0.05));
    sequence.append(eng::tween::alpha(light, 0, 0.5));
}

} // namespace Corvane
