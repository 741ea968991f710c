#include "offers/spending/SpendingRewardsService.h"

#include "core/RanAhead.h"
#include "framework/RegisterService.h"
#include "framework/commands/Command.h"
#include "framework/commands/ICommandService.h"
#include "inbox/IDeviceNotificationService.h"
#include "inventory/IInventoryController.h"
#include "shop/IPurchaseService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<SpendingRewardsService> Registered;

/// Tells the player of a spending reward that runs.
class AnnouncementSpendingRewardsCommand final : public Command {
public:
    explicit AnnouncementSpendingRewardsCommand(const UniqueOffersTypeSettingId& offer)
        : Command(offer->AnnouncementCommand)
        , m_OfferId(offer)
    {
    }

private:
    bool IsNeeded() const override
    {
        const UniqueOfferData* offer = Service<SpendingRewardsService>().GetOfferData(m_OfferId);
        return offer && !m_OfferId->CheckEnd(*offer, Service<ITimeService>().Now()); // some stay for a while
    }
    eng::Task<> OnExecuteAsync() override
    {
        return Service<SpendingRewardsService>().DisplayAnnouncement(m_OfferId);
    }

    const UniqueOffersTypeSettingId m_OfferId;
};

} // namespace

void SpendingRewardsService::OnStart(IContext&)
{
    Service<IPurchaseService>().Sold.add({this, &SpendingRewardsService::OnSold});
    for (const UniqueOffersTypeSettingId& offer : Settings<UniqueOffersTypeCollection>().GetAllSettingIds())
        if (!offer->AnnouncementCommand.Events.empty())
            Service<ICommandService>().RegisterCommand(
                std::make_shared<AnnouncementSpendingRewardsCommand>(offer));
}

void SpendingRewardsService::BeginBetweenRuns()
{
    PayWhatIsOwed();
    EndOffers(Occasion::GameStart);
    CreateOffers();
}

void SpendingRewardsService::UpdateBetweenRuns()
{
    if (!EndOffers(Occasion::Session))
        CreateOffers();
}

UniqueOffersTypeSetting::Moment SpendingRewardsService::Now() const
{
    return {Context(), Service<ITimeService>().Now()};
}

// --- rounds

bool SpendingRewardsService::CreateOffers()
{
    bool hasNew = false;
    for (const UniqueOffersTypeSettingId& type : Settings<UniqueOffersTypeCollection>().GetAllSettingIds()) {
        if (Find(type) || !IsTrue(type->StartupCondition.get(), Context()))
            continue;
        UniqueOfferData& offer = type->CreateUserData(Saved());
        offer.UniqueOffersTypeSettingId = type;
        type->SetTimes(offer, Now());
        type->ChooseSegment(offer, Context());
        PlanReminders(offer);
        hasNew = true;
    }
    if (!hasNew)
        return false;
    Saved().Save();
    Messages::Publish(SpendingRewardMessages::SPENDING_REWARD_CHANGED);
    return true;
}

bool SpendingRewardsService::EndOffers(Occasion occasion)
{
    std::vector<UniqueOffersTypeSettingId> gone;
    bool hasChanged = false;
    for (UniqueOfferData* offer : Saved().GetSavedOffers()) {
        const UniqueOffersTypeSetting& type = *offer->UniqueOffersTypeSettingId;
        if (offer->m_IsCompleted)
            continue;
        hasChanged |= TakeBack(offer->m_StartTime, offer->m_EndTime, Now().Now);
        if (occasion == Occasion::GameStart && type.Prolong(*offer, Now())) {
            hasChanged = true;
            PlanReminders(*offer);
        }
        const bool mayEnd = occasion == Occasion::GameStart || type.EndsInSession();
        if (!mayEnd || !type.CheckEnd(*offer, Now().Now)) {
            hasChanged |= type.Update(*offer, Now());
            continue;
        }
        hasChanged = true;
        if (type.m_DoesCycleAfterCompletion) {
            RestartWithNextGroup(*offer);
            continue;
        }
        CancelReminders(*offer);
        // What the player has earned stays the player's.
        ItemList rewards = TakeUnclaimed(*offer);
        const ItemList known = TakeKnownItems(rewards);
        std::ranges::copy(rewards, std::back_inserter(Saved().m_OwedRewards));
        if (!known.empty())
            Service<IInventoryController>().ClaimReward(known, type.m_InventorySource);
        if (type.IsOneTimeOffer())
            offer->m_IsCompleted = true;
        else
            gone.push_back(offer->UniqueOffersTypeSettingId);
    }
    for (const UniqueOffersTypeSettingId& offer : gone)
        Saved().Remove(offer);
    if (!hasChanged)
        return false;
    Saved().Save();
    Messages::Publish(SpendingRewardMessages::SPENDING_REWARD_CHANGED);
    return !gone.empty();
}

void SpendingRewardsService::PayWhatIsOwed()
{
    const ItemList rewards = TakeKnownItems(Saved().m_OwedRewards);
    if (rewards.empty())
        return;
    Saved().MarkAsDirty(); // the grant saves both
    Service<IInventoryController>().ClaimReward(rewards, {"Offers", "Owed"});
}

void SpendingRewardsService::RestartWithNextGroup(UniqueOfferData& offer)
{
    const UniqueOffersTypeSetting& type = *offer.UniqueOffersTypeSettingId;
    offer.m_UnclaimedRewards = TakeUnclaimed(offer);
    type.Restart(offer);
    offer.m_Claimed = {};
    ++offer.m_Round.Group;
    ++offer.m_Round.RoundsBefore;
    type.ChooseSegment(offer, Context());
    type.SetTimes(offer, Now());
    PlanReminders(offer);
}

/// Earned, and without a product of its own, which is bought.
bool SpendingRewardsService::IsFree(const UniqueOfferData& offer, size_t step) const
{
    const UniqueOffersTypeSetting& type = *offer.UniqueOffersTypeSettingId;
    return type.GetStepState(offer, step, Now().Now) == RewardState::ReadyToClaim
        && type.GetStepProduct(offer, step).IsEmpty();
}

ItemList SpendingRewardsService::TakeUnclaimed(UniqueOfferData& offer) const
{
    const UniqueOffersTypeSetting& type = *offer.UniqueOffersTypeSettingId;
    ItemList rewards = std::exchange(offer.m_UnclaimedRewards, {});
    offer.m_Claimed.ClaimAll(
        type.GetStepCount(offer), [&](size_t step) { return IsFree(offer, step); },
        [&](size_t step) {
            std::ranges::copy(type.GetStepRewards(offer, step), std::back_inserter(rewards));
        });
    return rewards;
}

// --- reminders

void SpendingRewardsService::PlanReminders(const UniqueOfferData& offer) const
{
    CancelReminders(offer);
    const auto& clock = Service<ITimeService>();
    for (const auto& [id, time] : offer.UniqueOffersTypeSettingId->GetReminders(offer, clock.Now()))
        if (time > clock.Now())
            Service<IDeviceNotificationService>().CreateNotification(id, time - clock.TimeZoneOffset());
}

void SpendingRewardsService::CancelReminders(const UniqueOfferData& offer) const
{
    for (const auto& [id, time] : offer.UniqueOffersTypeSettingId->GetReminders(offer, Now().Now))
        Service<IDeviceNotificationService>().CancelNotifications(id);
}

/// In the save of what was delivered.
void SpendingRewardsService::OnSold(const ShopProductSettingsId& product, const ShopProductPriceTier& price)
{
    bool counts = false;
    const bool isForMoney = price.PriceType() == PriceType::InAppPurchase;
    for (UniqueOfferData* offer : Saved().GetSavedOffers()) {
        const UniqueOffersTypeSetting& type = *offer->UniqueOffersTypeSettingId;
        if (offer->m_IsCompleted || (!isForMoney && type.CountsOnlyMoney())
            || !type.PurchaseMade(*offer, product, Now()))
            continue;
        counts = true;
        PlanReminders(*offer);
    }
    if (!counts)
        return;
    Saved().MarkAsDirty();
    Messages::Publish(SpendingRewardMessages::SPENDING_REWARD_CHANGED);
}

// --- what runs

UniqueOfferData* SpendingRewardsService::Find(const UniqueOffersTypeSettingId& offer) const
{
    const std::vector<UniqueOfferData*> offers = Saved().GetSavedOffers();
    const auto found = std::ranges::find(offers, offer, &UniqueOfferData::UniqueOffersTypeSettingId);
    return found == offers.end() ? nullptr : *found;
}

const UniqueOfferData* SpendingRewardsService::GetOfferData(const UniqueOffersTypeSettingId& offer) const
{
    const UniqueOfferData* data = Find(offer);
    return data && !data->m_IsCompleted ? data : nullptr;
}

std::vector<UniqueOffersTypeSettingId> SpendingRewardsService::GetRunningOffers() const
{
    std::vector<UniqueOffersTypeSettingId> running;
    for (const UniqueOfferData* offer : Saved().GetSavedOffers())
        if (!offer->m_IsCompleted)
            running.push_back(offer->UniqueOffersTypeSettingId);
    return running;
}

bool SpendingRewardsService::HasNotification(const UniqueOffersTypeSettingId& offer) const
{
    const UniqueOfferData* data = GetOfferData(offer);
    return data && offer->HasRewardsToClaim(*data, Now().Now);
}

bool SpendingRewardsService::HasAnyNotification() const
{
    return std::ranges::any_of(GetRunningOffers(),
        [this](const UniqueOffersTypeSettingId& offer) { return HasNotification(offer); });
}

// --- what the player does

RewardInfo SpendingRewardsService::ClaimReward(const UniqueOffersTypeSettingId& offer, size_t step)
{
    UniqueOfferData* data = Find(offer);
    if (!data || step >= offer->GetStepCount(*data) || !data->m_Claimed.Claim(step, IsFree(*data, step)))
        return {};
    PlanReminders(*data);
    Saved().MarkAsDirty(); // the grant saves both
    return Service<IInventoryController>().ClaimReward(
        offer->GetStepRewards(*data, step), offer->m_InventorySource);
}

RewardInfo SpendingRewardsService::ClaimUnclaimedRewards(const UniqueOffersTypeSettingId& offer)
{
    UniqueOfferData* data = Find(offer);
    if (!data || !HasKnownItems(data->m_UnclaimedRewards))
        return {};
    const ItemList rewards = TakeKnownItems(data->m_UnclaimedRewards);
    Saved().MarkAsDirty();
    const RewardInfo reward = Service<IInventoryController>().ClaimReward(rewards, offer->m_InventorySource);
    Messages::Publish(SpendingRewardMessages::SPENDING_REWARD_CHANGED);
    return reward;
}

void SpendingRewardsService::UpdateLastSeenTime(const UniqueOffersTypeSettingId& offer)
{
    if (UniqueOfferData* data = Find(offer))
        data->m_LastSeenTime = Now().Now;
    Saved().m_LastSeenTimeGlobal = Now().Now;
    Saved().Save();
}

eng::Task<> SpendingRewardsService::DisplayAnnouncement(UniqueOffersTypeSettingId offer)
{
    co_await Service<ISceneryService>()
        .Show(offer->m_ScenerySettingId, {UniqueOfferToShow(offer)})
        .WaitForHide();
}

} // namespace Corvane
