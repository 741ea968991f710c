#include "offers/special/SpecialOfferCommand.h"

#include "engine/tasks/Wait.h"
#include "offers/special/SpecialOfferService.h"
#include "shop/IPurchaseService.h"

namespace Corvane {

SpecialOfferCommand::SpecialOfferCommand(const SpecialOfferSettingID& offer, Moment moment)
    : Command(moment == Moment::Start ? offer->m_StartUpCmdSetup : offer->m_AnnouncementCmdSetup)
    , m_OfferId(offer)
    , m_Moment(moment)
{
}

SpecialOfferCommand::SpecialOfferCommand(const SpecialOfferSettingID& offer, const CommandEventId& wanted)
    : m_OfferId(offer)
    , m_Moment(Moment::Reminder)
{
    Events = {wanted};
}

bool SpecialOfferCommand::IsNeeded() const
{
    const auto& offers = Service<SpecialOfferService>();
    return m_Moment == Moment::Reminder
        ? offers.IsOfferRunning(m_OfferId)
        : offers.CanAddOffer(m_OfferId) && IsTrue(m_OfferId->TimeCondition.get(), Context());
}

eng::Task<> SpecialOfferCommand::OnExecuteAsync()
{
    auto& offers = Service<SpecialOfferService>();
    if (m_Moment == Moment::Start)
        offers.StartNewOfferNow(m_OfferId);
    const bool isInstant = m_OfferId->Type == SpecialOfferType::Instant;
    if (m_Moment == Moment::Reminder || isInstant || !m_OfferId->StartOfferSilentlyWithNoPopUp)
        co_await offers.ShowOffer(m_OfferId);
    if (!isInstant)
        co_return;
    const auto isBeingBought = [this](const ShopProductSettingsId& product) {
        return Service<IPurchaseService>().IsBeingBought(product);
    };
    co_await eng::until([this, isBeingBought] { // the player shall see what he has got
        return std::ranges::none_of(m_OfferId->ShopProductIds, isBeingBought);
    });
    offers.FinishSpecialOffer(m_OfferId);
}

} // namespace Corvane
