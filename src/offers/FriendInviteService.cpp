#include "offers/FriendInviteService.h"

#include "abilities/loot/ClaimedReward.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Canvases.h"
#include "framework/ITimeCondition.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "platform/IAnalyticService.h"
#include "platform/IPlatformUtilities.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<FriendInviteService> Registered;

} // namespace

void FriendInviteService::UpdateBetweenRuns()
{
    const auto* time
        = dynamic_cast<const ITimeCondition*>(Settings<FriendInviteSetting>().TimeCondition.get());
    const eng::DateTime now = Service<ITimeService>().Now();
    if (!time)
        return;
    FriendInviteWindow last = UserData<CommonData>().GetFriendInvite();
    const bool isTooFar = last.End.Limit(time->GetWindow(now + Journey, Context()).End);
    if (now < last.End && !isTooFar)
        return;
    const ITimeCondition::Window window = time->GetWindow(now, Context());
    UserData<CommonData>().SetFriendInvite({window.Start, window.End, isTooFar && last.IsRewardClaimed});
    UserData<CommonData>().Save();
}

bool FriendInviteService::CanSendInvite() const
{
    return IsTrue(Settings<FriendInviteSetting>().Condition.get(), Context());
}

bool FriendInviteService::HasReward() const
{
    return !UserData<CommonData>().GetFriendInvite().IsRewardClaimed;
}

void FriendInviteService::SendInvite()
{
    Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, {"FriendInvite"});
    Service<IPlatformUtilities>().Share({this, &FriendInviteService::ClaimReward});
}

void FriendInviteService::ClaimReward()
{
    const auto& settings = Settings<FriendInviteSetting>();
    auto& sceneries = Service<ISceneryService>();
    Messages::Publish(FRIEND_INVITE_SENT);
    if (HasReward()) {
        FriendInviteWindow window = UserData<CommonData>().GetFriendInvite();
        window.IsRewardClaimed = true;
        UserData<CommonData>().SetFriendInvite(window); // the grant saves both
        ShowClaimed(Context(),
            Service<IInventoryController>().ClaimReward({settings.m_InviteReward}, {"generator", "invite"}),
            eng::Vec3(eng::Canvases::current().screen().centre(), 0));
    }
    eng::detach(sceneries.Close(settings.FriendInviteScenery));
}

/// Tells what an invitation brings, and sends one.
class FriendInviteScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(FriendInviteScreen, SimpleScreen)
    FIELD(eng::Handle<ItemSlotWidget>, m_Reward);
    FIELD(eng::Handle<eng::Object>, m_RewardGroup); // while there is one
    FIELD(eng::Handle<eng::Object>, m_NoRewardGroup);
    FIELD(eng::Handle<GuiButton>, m_InviteButton);

    void Initialize(IContext&) override
    {
        m_InviteButton->SetListener({this, &FriendInviteScreen::OnInvite});
    }
    void OnInvite() { Service<FriendInviteService>().SendInvite(); }
    void OnShow(bool) override
    {
        const bool hasReward = Service<FriendInviteService>().HasReward();
        m_RewardGroup->setActive(hasReward);
        m_NoRewardGroup->setActive(!hasReward);
        if (hasReward)
            m_Reward->SetItem(Settings<FriendInviteSetting>().m_InviteReward);
        Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, {"FriendInviteScreenOpen"});
    }
};

class ConditionCanInviteFriend final : public Condition {
    DESCRIBED(ConditionCanInviteFriend, Condition)
    FIELD(bool, m_ForReward) = false;

    bool Holds(const IContext& context) const override
    {
        return context.Service<FriendInviteService>().CanSendInvite()
            && (!m_ForReward || context.Service<FriendInviteService>().HasReward());
    }
};

} // namespace Corvane
