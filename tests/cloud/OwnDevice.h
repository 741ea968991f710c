/*
 * Gives a simulated device the moves of one player, which act on the game's services and user data
 * directly rather than through the screens, except where an account is deleted. Moves that start
 * background work wait for a sign of its end, so that the next move finds it done.
 * DeleteEverything closes the game, so it has to be the last one.
 */
#pragma once

#include "cloud/Device.h"
#include "cloud/account/IAccountDeletion.h"
#include "engine/app/App.h"
#include "engine/input/Input.h"
#include "inventory/IInventoryController.h"
#include "shop/IStoreWrapper.h"
#include "userdata/CommonData.h"
#include "userdata/ICloud.h"
#include "userdata/IUser.h"

namespace Corvane {

/// A device whose player fights by word of mouth, and buys without a store.
struct OwnDevice : Device {
    using Device::Device;

    int Battles() { return Context().UserData<CommonData>().GetMatchCount(); }
    int Gems()
    {
        return Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>("Items/Currencies/Gems"));
    }
    void Fight() { Context().UserData<CommonData>().MatchFinished(true); }
    void FightAndSave(int battles)
    {
        for (int i = 0; i < battles; ++i) {
            Fight();
            Service<IUserSave>().SaveNow();
            Wait(0.1);
        }
    }
    void LookAway() // and back
    {
        // The game runs on for a moment between the two calls, so that it lives through the pause.
        eng::App::current().setPaused(true);
        Wait(0.1);
        eng::App::current().setPaused(false);
    }
    void SaveInCloud()
    {
        Service<IUserDatabaseProvider>().SetupUser(true, false);
        auto& sync = Service<IUserCloudSync>();
        // A castle that is gone from the cloud has to be put there expressly; otherwise an
        // ordinary save will do.
        sync.IsGoneFromCloud() ? sync.SaveInCloud() : Service<IUserSave>().SaveNow();
        WaitUntil(
            [&, revision = sync.SaveRevision()] { return sync.IsSaveUploaded(revision); }, "the upload");
    }
    void DeleteEverything() // and the game ends
    {
        // Not awaited, since the taps below have to happen while it runs.
        eng::detach(Service<IAccountDeletion>().DeleteUser());
        ComeTo("DeleteAccount");
        Tap("Word");
        eng::Input::current().feedText("delete");
        Wait(0.5);
        Tap("Delete");
        WaitUntil([] { return eng::App::current().isQuitting(); }, "the end of the game");
        CloseGame();
    }
    /// As the store reports it.
    void Buy(const std::string& transaction)
    {
        ProductRecord record;
        record.m_ProductId = "gems_80";
        record.m_TransId = transaction;
        record.m_Store = PurchaseStore::Mock;
        Service<IPurchaseInfo>().OnProductPurchased(record, false);
        const eng::Task<bool> saved = Service<IUserSave>().Saved(); // before the store hears that it arrived
        WaitUntil([&] { return !saved.pending(); }, "the save");
    }
    bool Owns(const std::string& transaction)
    {
        return Service<IPurchaseInfo>().ContainsTransaction(PurchaseStore::Mock, transaction);
    }
};

} // namespace Corvane
