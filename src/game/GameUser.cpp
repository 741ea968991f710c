#include "game/GameUser.h"

#include "cards/CardData.h"
#include "device/BuilderData.h"
#include "engine/data/Preferences.h"
#include "framework/RegisterService.h"
#include "game/StartingItems.h"
#include "inventory/InventoryController.h"
#include "inventory/items/UnitInventory.h"
#include "settings/CheckedClass.h"
#include "shop/IStoreWrapper.h"
#include "userdata/CommonData.h"
#include "userdata/ICloud.h"
#include "userdata/PlayerSettings.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<GameUser> Registered;
const NeededMembers<PlayerSettings> Needed{"UserSetup"};

// Copies for a document that hasn't its ids yet.
constexpr std::string_view MainUserIdKey = "Game_MainUserId", AnalyticsUserIdKey = "Game_AnalyticUserId";

} // namespace

std::string GameUser::GetUserDataId() const
{
    if (!Document().UserId.empty())
        return Document().UserId;
    const std::string known = eng::Preferences::current().text(MainUserIdKey);
    return known.empty() ? Database().GetUserId() : known;
}

void GameUser::NameForAnalytics()
{
    std::string& id = Document().AnalyticsUserId;
    if (id.empty())
        id = eng::Guid::random().toShortText() + eng::Guid::random().toShortText();
    eng::Preferences::current().set(AnalyticsUserIdKey, id);
    eng::Preferences::current().save();
}

void GameUser::InitializeData(IContext&)
{
    NameForAnalytics();
    Service<InventoryController>().InitInventoryData(GetDataLocator());
    m_CommonData = GetDataLocator().Require<CommonData>();
    m_CommonData->NewSession();
}

void GameUser::AddFirstUserData()
{
    Service<InventoryController>().GetUserInventory().DeleteAllItems();
    for (const NewUserItem& entry : Settings<PlayerSettings>().UserSetup)
        eng::guard(nullptr, [&] { Give(entry); }); // the player begins with the rest
}

void GameUser::Give(const NewUserItem& entry)
{
    const ItemPointer item = GiveStartingItem(Service<InventoryController>().GetUserInventory(), entry.Item);
    if (entry.Equip && dynamic_cast<const UnitInventoryItem*>(item.get()))
        GetDataLocator().Require<CardData>()->SetEquipCard(item->ItemUID());
}

void GameUser::MigrateData(IContext&)
{
    const eng::Int4 version = BuilderData::GetInstance().m_Version;
    if (m_CommonData->GetVersion() != eng::Int3(version))
        m_CommonData->SetVersion(version); // another build of the same version is no news
}

bool GameUser::IsPayer() const
{
    const auto* purchases = Document().GetLocator().Get<IPurchasesRecord>();
    return purchases && purchases->IsPayer();
}

bool GameUser::HasAllPaid(const UserDocument& other) const
{
    const auto& theirs = *other.GetLocator().Require<PurchasesRecordData>();
    const auto* purchases = Services().Get<IPurchaseInfo>();
    return purchases ? purchases->GetMissing(theirs).empty() : theirs.GetRecords().empty();
}

void GameUser::PrepareForSave()
{
    constexpr int FirstLevelInCloud = 3; // who tries the game for a moment leaves no trace there
    Database().SetupUser(m_CommonData->GetLevel() >= FirstLevelInCloud, IsPayer());
    Document().LastTime = Service<ITimeService>().UtcNow().ticks();
    Document().UserType = IsPayer() ? "Exclusive" : "Unknown";
    const bool isSigned = Database().IsSigned();
    if (isSigned) {
        Document().UserId = Database().GetUserId();
        eng::Preferences::current().set(MainUserIdKey, Document().UserId);
    }
    const std::string mark = Service<IFirebaseService>().GetPlayerMark();
    if (!mark.empty() && (isSigned || Document().UserId.empty())) // else it may be another player's account
        Document().PlayerMark = mark;
    eng::Preferences::current().save(); // the player's language is there, too
}

} // namespace Corvane
