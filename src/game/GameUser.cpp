#include "game/GameUser.h"

#include "engine/data/Guid.h"
#include "engine/data/Preferences.h"
#include "framework/RegisterService.h"
#include "inventory/InventoryController.h"
#include "settings/PlayerSettings.h"
#include "settings/SettingsManager.h"
#include "userdata/CommonData.h"
#include "userdata/ICloud.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<GameUser> Registered;

// Copies of the document's ids: support asks for them when the document is lost.
constexpr std::string_view MainUserId = "Game_MainUserId", AnalyticUserId = "Game_AnalyticUserId";

} // namespace

void GameUser::InitializeData(IContext& context)
{
    m_TimeService = context.Services().Require<ITimeService>();
    m_Inventory = context.Services().Require<InventoryController>();
    m_Inventory->InitInventoryData(GetDataLocator());
    m_CommonData = GetDataLocator().Require<CommonData>();
    m_CommonData->NewSession();

    eng::Preferences& preferences = eng::Preferences::current();
    if (Document().AnalyticsUserId.empty())
        Document().AnalyticsUserId = eng::Guid::random().toText();
    preferences.set(AnalyticUserId, Document().AnalyticsUserId);
    if (Document().UserId.empty())
        Document().UserId = preferences.text(MainUserId);
}

void GameUser::AddFirstUserData()
{
    UserInventory& inventory = m_Inventory->GetUserInventory();
    inventory.DeleteAllItems();
    for (const NewUserItem& item : SettingsManager::Get<PlayerSettings>()->UserSetup)
        if (item.Item.Sid.IsValid())
            inventory.AddItem(item.Item);
}

void GameUser::PrepareForSave()
{
    Document().LastTime = m_TimeService->UtcNow().ticks();
    if (!Database().IsSigned())
        return;
    Document().UserId = Database().GetUserId();
    eng::Preferences::current().set(MainUserId, Document().UserId);
}

std::string GameUser::GetUserDataId() const
{
    return Document().UserId.empty() ? Database().GetUserId() : Document().UserId;
}

std::string GameUser::GetAnalyticsUserId() const
{
    return Document().AnalyticsUserId;
}

} // namespace Corvane
