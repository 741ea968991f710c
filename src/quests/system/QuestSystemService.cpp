#include "quests/system/QuestSystemService.h"

#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "userdata/UserSaveBatch.h"

namespace Corvane {

namespace {

const RegisterService<QuestSystemService> Registered;

} // namespace

void QuestSystemService::OnStart(IContext& context)
{
    context.UserData().Require<QuestUserData>()->DropStrangers();
    Messages::Subscribe(DEED_DONE, {this, &QuestSystemService::OnDeed});
    const UserSaveBatch::Scope oneSave = context.Services().Require<IUserSaveBatch>()->DeferSaves();
    const auto& vendors = *context.Settings().Require<QuestSystemVendorSettingCollection>();
    for (size_t i = 0; i < vendors.GetChildCount(); ++i)
        m_Vendors.push_back(std::make_unique<QuestVendor>(vendors[i], context, Changed));
}

void QuestSystemService::OnFinish(IContext&)
{
    Messages::Unsubscribe(DEED_DONE, {this, &QuestSystemService::OnDeed});
    m_Vendors.clear();
}

QuestVendor& QuestSystemService::GetVendor(const QuestSystemVendorSettingId& id) const
{
    for (const auto& vendor : m_Vendors)
        if (vendor->Settings().GetGuid() == id.GetGuid())
            return *vendor;
    throw eng::Error(eng::ErrorKind::Argument, id.ToString() + " gives no quests out");
}

bool QuestSystemService::IsAnyVendorActive() const
{
    return std::ranges::any_of(m_Vendors, [](const auto& vendor) { return vendor->IsActive(); });
}

int QuestSystemService::GetClaimableCount() const
{
    int count = 0;
    for (const auto& vendor : m_Vendors)
        count += vendor->GetClaimableCount();
    return count;
}

void QuestSystemService::OnDeed(const Deed& deed)
{
    for (const auto& vendor : m_Vendors)
        vendor->OnDeed(deed);
}

void QuestSystemService::OnSlowUpdate(float)
{
    if (m_GameplayRunning)
        return;
    for (const auto& vendor : m_Vendors)
        vendor->Update();
}

} // namespace Corvane
