#include "offers/vip/VipSystemService.h"

#include "abilities/loot/ChestSetting.h"
#include "abilities/loot/RollTableService.h"
#include "framework/RegisterService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<VipSystemService> Registered;

bool IsDailyRewardDue(const VipPassPassInventoryItem& pass)
{
    return !pass.IsDailyRewardClaimed() && !pass.Pass().m_DailyRewards.empty();
}

bool IsInstantRewardDue(const VipPassPassInventoryItem& pass)
{
    return !pass.IsInstantRewardClaimed() && !pass.Pass().m_InstatRewards.empty();
}

} // namespace

void VipSystemService::OnStart(IContext&)
{
    const std::vector<Pass> held = GetHeld();
    for (const Pass& pass : held)
        for (const Pass& other : held)
            if (pass != other && pass->GetSettingsID() == other->GetSettingsID()
                && std::pair(pass->GetPassEndTime(), pass->ItemUID())
                    < std::pair(other->GetPassEndTime(), other->ItemUID()))
                Inventory().Consume(pass->ItemUID(), 1);
    FindEffects();
    Inventory().RegisterCategoryChange(ItemCategory::VipPass, {this, &VipSystemService::OnPassChanged});
}

// --- what is held

std::vector<VipSystemService::Pass> VipSystemService::GetHeld() const
{
    std::vector<Pass> held;
    for (const ItemPointer& item : Inventory().GetItems(ItemCategory::VipPass))
        held.push_back(std::dynamic_pointer_cast<VipPassPassInventoryItem>(item));
    return held;
}

void VipSystemService::FindEffects()
{
    m_Effects.clear();
    for (const Pass& pass : GetHeld())
        m_Effects.push_back(&pass->Pass());
}

const VipPassPassInventoryItem* VipSystemService::GetInventoryItem(const VipPassSettingId& pass) const
{
    for (const Pass& held : GetHeld())
        if (held->GetSettingsID().GetGuid() == pass.GetGuid())
            return held.get(); // the inventory keeps it
    return nullptr;
}

bool VipSystemService::IsPassActiveLifeTime(const VipPassSettingId& pass) const
{
    return IsPassActive(pass) && HasLifeTime(*pass);
}

bool VipSystemService::HasLifeTime(const Locatable& effect) const
{
    const auto& pass = dynamic_cast<const VipPassSetting&>(effect);
    return !pass.m_LifeTimeTokenSettingId.IsEmpty()
        && Inventory().GetItemsCountByID(ItemSettingsID(pass.m_LifeTimeTokenSettingId.GetGuid())) > 0;
}

bool VipSystemService::IsSilverActive() const
{
    return IsPassActive(Common().m_SilverPassSettingId);
}

bool VipSystemService::IsGoldActive() const
{
    return IsPassActive(Common().m_GoldPassSettingId);
}

// --- coming and going

void VipSystemService::OnPassChanged(const ItemPointer& item, ItemChangeStatus status, int)
{
    auto& pass = dynamic_cast<VipPassPassInventoryItem&>(*item);
    if (status == ItemChangeStatus::NewItem)
        Begin(pass);
    else if (status == ItemChangeStatus::DeleteItem)
        Revoke(pass.Pass());
}

/// All in the save of the grant that brought it.
void VipSystemService::Begin(VipPassPassInventoryItem& pass)
{
    for (const Pass& other : GetHeld()) // a second one makes the first longer
        if (other->ItemUID() != pass.ItemUID() && other->GetSettingsID() == pass.GetSettingsID()) {
            const eng::DateTime now = Service<ITimeService>().UtcNow();
            const eng::TimeSpan left = std::max(other->GetPassEndTime() - now, eng::TimeSpan());
            other->Activate(pass.Pass().GetEndTime(now, Context()) + left, now);
            if (IsInstantRewardDue(*other))
                Saved().SaveRewards(VipPassSettingId(other->Pass()), other->Pass().m_InstatRewards);
            other->SetInstantRewardClaimed(false);
            Inventory().ItemChanged(*other);
            Inventory().Consume(pass.ItemUID(), 1);
            return;
        }
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    pass.Activate(pass.Pass().GetEndTime(now, Context()), now);
    ItemList extras;
    for (const VipExtraReward& extra : pass.Pass().m_RewardsToResetWithExpiration)
        if (extra.m_GrantOnActivation)
            extras.push_back(extra.m_Reward);
    if (!extras.empty())
        Inventory().ClaimReward(extras, Common().m_InventorySource);
    ResetDailyDrops();
    FindEffects();
    PassesChanged.tell();
}

void VipSystemService::Revoke(const VipPassSetting& pass)
{
    if (IsPassActive(VipPassSettingId(pass)))
        return; // it was a second one
    for (const VipExtraReward& extra : pass.m_RewardsToResetWithExpiration) {
        InventoryItemCreateData taken = extra.m_Reward;
        taken.Count = std::min(taken.Count, Inventory().GetItemsCountByID(taken.Sid));
        if (taken.Count > 0)
            Inventory().Consume(ItemList{taken}, Common().m_InventorySource);
    }
    const ItemSettingsID& drop = Common().m_DailyDropSettingId; // its own of today, if it's left
    if (!drop.IsEmpty() && Inventory().GetItemsCountByID(drop) > 0)
        Inventory().Consume(ItemList{{drop, 1}}, Common().m_InventorySource);
    FindEffects();
    PassesChanged.tell();
}

/// One for each pass until midnight, whatever is left of yesterday's.
void VipSystemService::ResetDailyDrops()
{
    Saved().m_DailyDropCurrencyResetTime = Service<ITimeService>().Now().date() + eng::TimeSpan::ofDays(1);
    Saved().MarkAsDirty();
    const ItemSettingsID& drop = Common().m_DailyDropSettingId;
    if (drop.IsEmpty())
        return;
    if (const int left = Inventory().GetItemsCountByID(drop); left > 0)
        Inventory().Consume(ItemList{{drop, left}}, Common().m_InventorySource);
    if (const int passes = static_cast<int>(GetHeld().size()); passes > 0)
        Inventory().ClaimReward({{drop, passes}}, Common().m_InventorySource);
}

// --- days and periods

void VipSystemService::BeginBetweenRuns()
{
    GiveMissingPasses();
    GiveMissingExtras();
    PassesChanged.tell(); // some have started before the passes were known
    RenewDailyDrops(); // passes end later: what grew while the game was closed grew with them
}

/// In a version that doesn't know its lifetime token, a pass ends.
void VipSystemService::GiveMissingPasses()
{
    for (const ItemPointer& token : Inventory().GetItems(ItemCategory::VipToken)) {
        const VipPassSettingId& pass = token->GetSettings<VipTokenSetting>()->m_VipPassSettingId;
        if (pass.IsKnown() && !IsPassActive(pass))
            Inventory().ClaimReward({{ItemSettingsID(pass.GetGuid()), 1}}, Common().m_InventorySource);
    }
}

/// A pass may bring more in this version than when it was bought.
void VipSystemService::GiveMissingExtras()
{
    ItemList missing;
    for (const Pass& pass : GetHeld())
        for (const VipExtraReward& extra : pass->Pass().m_RewardsToResetWithExpiration)
            if (pass->IsActivated() && Inventory().GetItemsCountByID(extra.m_Reward.Sid) == 0)
                missing.push_back(extra.m_Reward);
    if (!missing.empty())
        Inventory().ClaimReward(missing, Common().m_InventorySource);
}

void VipSystemService::UpdateBetweenRuns()
{
    RenewDailyDrops();
    bool hasChanged = false;
    for (const Pass& pass : GetHeld())
        hasChanged |= Update(*pass);
    if (hasChanged)
        PassesChanged.tell();
}

void VipSystemService::RenewDailyDrops()
{
    if (GetHeld().empty() || !Saved().m_DailyDropCurrencyResetTime.IsDayOver(Service<ITimeService>().Now()))
        return;
    ResetDailyDrops();
    Saved().Save();
}

bool VipSystemService::Update(VipPassPassInventoryItem& pass)
{
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    if (now >= pass.GetPassEndTime()) {
        if (!HasLifeTime(pass.Pass())) {
            Finish(pass);
            return true;
        }
        pass.Activate(pass.Pass().GetEndTime(now, Context()), now);
        pass.SetInstantRewardClaimed(false);
    } else if (pass.IsDailyRewardClaimed()
        && pass.GetDailyRewardResetTime().IsOver(now, pass.Pass().GetNextDay(now, Context()))) {
        pass.SetDailyRewardClaimed(false);
    } else if (!pass.MendTimes(now)) {
        return false;
    }
    Inventory().ItemChanged(pass);
    Saved().Save();
    return true;
}

void VipSystemService::Finish(const VipPassPassInventoryItem& pass)
{
    ItemList left;
    if (IsInstantRewardDue(pass))
        left = pass.Pass().m_InstatRewards;
    if (IsDailyRewardDue(pass))
        std::ranges::copy(pass.Pass().m_DailyRewards, std::back_inserter(left));
    if (!left.empty())
        Saved().SaveRewards(VipPassSettingId(pass.Pass()), left); // written with the next line
    Inventory().Consume(pass.ItemUID(), 1);
}

VipSystemService::DailyDrops VipSystemService::GetDailyDrops() const
{
    const ItemSettingsID& drop = Common().m_DailyDropSettingId;
    const int left = drop.IsEmpty() ? 0 : Inventory().GetItemsCountByID(drop);
    const auto count = static_cast<int>(GetHeld().size());
    return {left, std::max(left, count), Saved().m_DailyDropCurrencyResetTime};
}

// --- rewards

bool VipSystemService::HasRewardsReady(const VipPassSettingId& pass) const
{
    const VipPassPassInventoryItem* held = GetInventoryItem(pass);
    return Saved().HasUnclaimedRewards(pass)
        || (held && (IsDailyRewardDue(*held) || IsInstantRewardDue(*held)));
}

bool VipSystemService::HasAnyRewardsReady() const
{
    return std::ranges::any_of(Settings<VipPassSettingCollection>().GetAllSettingIds(),
        [this](const VipPassSettingId& pass) { return HasRewardsReady(pass); });
}

ItemList VipSystemService::TakeDue(VipPassPassInventoryItem& pass) const
{
    ItemList due;
    if (IsInstantRewardDue(pass)) {
        due = pass.Pass().m_InstatRewards;
        pass.SetInstantRewardClaimed(true);
    }
    if (IsDailyRewardDue(pass)) {
        std::ranges::copy(pass.Pass().m_DailyRewards, std::back_inserter(due));
        pass.SetDailyRewardClaimed(true);
        pass.SetDailyRewardResetTime(pass.Pass().GetNextDay(Service<ITimeService>().UtcNow(), Context()));
    }
    return due;
}

RewardInfo VipSystemService::ClaimReward(const VipPassSettingId& id)
{
    ItemList due = Saved().TakeUnclaimedRewards(id);
    for (const Pass& pass : GetHeld())
        if (pass->GetSettingsID().GetGuid() == id.GetGuid()) {
            std::ranges::copy(TakeDue(*pass), std::back_inserter(due));
            Inventory().ItemChanged(*pass);
        }
    ItemList rewards; // what is in the chests, too
    for (const InventoryItemCreateData& item : due) {
        const auto* chest = dynamic_cast<const ChestSetting*>(item.Sid.GetSettings());
        if (!chest)
            rewards.push_back(item);
        for (int i = 0; chest && i < item.Count; ++i)
            std::ranges::copy(
                Service<RollTableService>().GetItems(chest->m_RollTableId), std::back_inserter(rewards));
    }
    if (rewards.empty())
        return {};
    MergeStackableItems(rewards);
    const RewardInfo claimed = Inventory().ClaimReward(rewards, Common().m_InventorySource);
    PassesChanged.tell();
    return claimed;
}

} // namespace Corvane
