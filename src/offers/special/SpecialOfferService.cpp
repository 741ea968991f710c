#include "offers/special/SpecialOfferService.h"

#include "framework/ITimeCondition.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "inventory/IInventoryController.h"
#include "offers/special/SpecialOfferCommand.h"
#include "shop/IPurchaseService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<SpecialOfferService> Registered;

} // namespace

void SpecialOfferService::OnStart(IContext&)
{
    Service<IPurchaseService>().Delivered.add({this, &SpecialOfferService::OnDelivered});
}

void SpecialOfferService::BeginBetweenRuns()
{
    EndOffers();
    for (const SpecialOfferSettingID& offer : Settings<SpecialOfferSettingCollection>().GetAllSettingIds())
        if (offer->OfferEnabled && IsTrue(offer->ActivationCondition.get(), Context()))
            for (const auto moment :
                {SpecialOfferCommand::Moment::Start, SpecialOfferCommand::Moment::Reminder})
                if (auto command = std::make_shared<SpecialOfferCommand>(offer, moment);
                    !command->Events.empty())
                    Service<ICommandService>().RegisterCommand(std::move(command));
}

void SpecialOfferService::EndOffers()
{
    const eng::DateTime now = Service<ITimeService>().Now();
    for (SpecialOfferData& offer : Saved().m_TimedOffers) {
        bool hasChanged = offer.MendTimes(now);
        if (offer.IsKnown()) {
            hasChanged |= offer.Prolong(now, Context());
            hasChanged |= offer.MendSegment(Context());
        }
        if (hasChanged)
            Saved().Save();
    }
    const auto isBeingBought = [this](const ShopProductSettingsId& product) {
        return Service<IPurchaseService>().IsBeingBought(product);
    };
    const auto hasEnded = [&](const SpecialOfferData& offer) { // others wait: gifts may be left of them
        return offer.IsKnown()
            && (!offer.IsRunning(now) || !IsTrue(offer.SpecialOffer()->KeepRunningCondition.get(), Context()))
            && std::ranges::none_of(offer.GetProducts(), isBeingBought);
    };
    std::vector<ShopProductSettingsId> gifts; // that the player has paid his way to, and not taken
    for (SpecialOfferData& offer : Saved().m_TimedOffers)
        if (hasEnded(offer))
            std::ranges::move(offer.TakeFreeRest(), std::back_inserter(gifts));
    if (std::erase_if(Saved().m_TimedOffers, hasEnded) == 0)
        return;
    for (const ShopProductSettingsId& gift : gifts)
        Service<IInventoryController>().ClaimReward(gift->GetRewards(), gift->InventorySource);
    Saved().Save();
    Messages::Publish(OfferMessages::SPECIAL_OFFER_CHANGED);
}

// --- what runs

std::vector<SpecialOfferData> SpecialOfferService::GetRunningOffers() const
{
    std::vector<SpecialOfferData> offers = Saved().GetKnownOffers();
    std::erase_if(offers, [now = Service<ITimeService>().Now()](const SpecialOfferData& offer) {
        return !offer.IsOffered(now) || offer.SpecialOffer()->Type == SpecialOfferType::Instant;
    });
    return offers;
}

std::optional<SpecialOfferData> SpecialOfferService::FindRunningOffer(
    const SpecialOfferSettingID& offer) const
{
    const SpecialOfferData* found = Saved().GetOffer(offer);
    return found && found->IsOffered(Service<ITimeService>().Now()) ? std::optional(*found) : std::nullopt;
}

eng::DateTime SpecialOfferService::GetEndTime(const SpecialOfferSettingID& offer) const
{
    const std::optional<SpecialOfferData> running = FindRunningOffer(offer);
    return running ? running->End() : eng::DateTime::min();
}

bool SpecialOfferService::CanAddOffer(const SpecialOfferSettingID& offer) const
{
    const ITimeService& time = Service<ITimeService>();
    const eng::DateTime latest
        = offer->GetAvailabilityAfterBuyEndTime(time.UtcNow(), time.TimeZoneOffset()) + Journey;
    return !Saved().GetOffer(offer) && !Saved().IsOfferUnavailable(offer, time.UtcNow(), latest);
}

void SpecialOfferService::StartNewOfferNow(const SpecialOfferSettingID& offer)
{
    const eng::DateTime now = Service<ITimeService>().Now();
    eng::DateTime end = eng::DateTime::max();
    if (offer->Type == SpecialOfferType::Timed)
        end = dynamic_cast<const ITimeCondition&>(*offer->TimeCondition).GetWindow(now, Context()).End;
    Saved().AddSpecialOffer({now, end, offer, offer->GetSegmentIndex(Context())});
    Saved().Save();
    Messages::Publish(OfferMessages::SPECIAL_OFFER_CHANGED);
}

void SpecialOfferService::FinishSpecialOffer(const SpecialOfferSettingID& offer)
{
    Saved().RemoveOffer(offer);
    Saved().Save();
    Messages::Publish(OfferMessages::SPECIAL_OFFER_CHANGED);
}

// --- what the player does

eng::Task<> SpecialOfferService::ShowOffer(SpecialOfferSettingID offer)
{
    co_await Service<ISceneryService>().Show(offer->SceneryId, {SpecialOfferToShow(offer)}).WaitForHide();
}

void SpecialOfferService::SetNoticed(const SpecialOfferSettingID& offer)
{
    SpecialOfferData* running = Saved().GetOffer(offer);
    if (!running || !running->HasNotification())
        return;
    running->SetNotification(false);
    Saved().Save();
    Messages::Publish(OfferMessages::SPECIAL_OFFER_CHANGED);
}

void SpecialOfferService::SetSeen(const SpecialOfferSettingID& offer)
{
    if (SpecialOfferData* running = Saved().GetOffer(offer))
        running->SetNotification(false);
    Saved().SetLastSeenTime(offer, Service<ITimeService>().UtcNow());
    Saved().Save();
    Messages::Publish(OfferMessages::SPECIAL_OFFER_CHANGED);
}

/// A store may answer when a chain is over: the gifts behind the purchase are the buyer's all the same.
void SpecialOfferService::GiveRestOfEnded(const ShopProductSettingsId& product)
{
    for (const SpecialOfferSettingID& offer : Settings<SpecialOfferSettingCollection>().GetAllSettingIds()) {
        if (offer->BuyProductFlow != OfferProductsBuyFlow::BuyAsChain || Saved().GetOffer(offer))
            continue;
        SpecialOfferData ended({}, {}, offer, offer->GetSegmentIndex(Context()));
        const std::vector<ShopProductSettingsId>& products = ended.GetProducts();
        const auto bought = static_cast<size_t>(std::ranges::find(products, product) - products.begin());
        if (bought == products.size())
            continue;
        for (size_t i = 0; i <= bought; ++i)
            ended.MarkProductBought(i);
        for (const ShopProductSettingsId& gift : ended.TakeFreeRest())
            Service<IInventoryController>().ClaimReward(gift->GetRewards(), gift->InventorySource);
    }
}

/// In the save of what was delivered.
void SpecialOfferService::OnDelivered(const ShopProductSettingsId& product)
{
    if (!Service<IPurchaseService>().IsBeingBought(product))
        GiveRestOfEnded(product); // the store was late
    const ITimeService& time = Service<ITimeService>();
    bool hasChanged = false;
    for (const SpecialOfferData& running : Saved().GetKnownOffers()) {
        const std::vector<ShopProductSettingsId>& products = running.GetProducts();
        const auto index = static_cast<size_t>(std::ranges::find(products, product) - products.begin());
        const SpecialOfferSetting& setting = *running.SpecialOffer();
        if (index == products.size() || running.IsProductBought(index)
            || setting.BuyProductFlow == OfferProductsBuyFlow::BuyRepeatedly)
            continue;
        SpecialOfferData& saved = *Saved().GetOffer(running.SpecialOffer());
        saved.MarkProductBought(index);
        hasChanged = true;
        if (!saved.IsOver())
            continue;
        if (setting.AAB != OfferAvailabilityAfterBuy::Instant)
            Saved().SetOfferUnavailablePeriod(running.SpecialOffer(),
                setting.GetAvailabilityAfterBuyEndTime(time.UtcNow(), time.TimeZoneOffset()));
        Saved().RemoveOffer(running.SpecialOffer());
    }
    if (!hasChanged)
        return;
    Saved().MarkAsDirty();
    Messages::Publish(OfferMessages::SPECIAL_OFFER_CHANGED);
}

} // namespace Corvane
