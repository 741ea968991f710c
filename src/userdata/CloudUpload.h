#pragma once

#include "engine/tasks/Task.h"

#include <functional>
#include <optional>
#include <string>

namespace Corvane {

class IAuthenticateService;
class IConnectivity;
class ICrashService;
class IFirebaseService;
class IUserDatabaseProvider;

/// One whole document on its way to the cloud.
struct UserSaveRequest {
    std::string Data;
    int Version = 0;
    int SaveRevision = 0;
    std::string Castle; // what all copies of one castle share
};

/// Sends saved documents to the cloud, one at a time and always the newest. It stops when the cloud turns out
/// to hold a newer one or to have lost the castle, and when the document is loaded again.
class CloudUpload {
public:
    struct Services {
        IUserDatabaseProvider* Database = nullptr;
        IAuthenticateService* Authentication = nullptr;
        IFirebaseService* Cloud = nullptr;
        ICrashService* Crashes = nullptr;
        const IConnectivity* Net = nullptr; // may be missing
    };
    struct Listeners {
        std::function<void(int saveRevision)> Uploaded; // the cloud has confirmed it
        /// Another device's save, which this one is about to replace.
        std::function<void(const std::string& copy)> Replacing;
    };
    void Setup(const Services& services, Listeners listeners);

    void LookFirst() { m_MustLook = true; } // nobody knows what the cloud holds
    bool KnowsCopy() const { return !m_MustLook; }
    /// The cloud holds a save that must not be replaced. Nothing is sent before a load has reached the cloud,
    /// however many starts later.
    bool IsBlocked() const;
    int BlockedBy() const; // its version
    void Unblock();

    /// What was known of another cloud counts no more.
    void MeetCloud();
    /// A load has seen which castle the cloud has; empty: none.
    void Found(const std::string& there, const std::string& here);
    bool IsInCloud(const std::string& castle) const; // as far as this device has heard
    /// The player has deleted it, on another device. Nothing is sent until they want it there again.
    bool IsGone() const { return m_IsGone; }
    void SendAgain();
    void NetIsBack();

    void Reset(); // the document is loaded again: what is on its way counts no more
    bool IsWaiting() const { return m_Pending.has_value(); }
    bool IsSending() const { return m_Running; }
    void Send(UserSaveRequest request);
    /// That the cloud can't be reached is no fault of the game.
    void Report(const std::exception_ptr& failure, std::string_view step) const;

private:
    eng::Task<> Run(int load);
    // False: give up.
    eng::Task<bool> SignInAgain(int load, UserSaveRequest request);
    eng::Task<bool> LookAtCopy(int load, UserSaveRequest request);

    Services m_Services;
    Listeners m_Listeners;
    std::optional<UserSaveRequest> m_Pending;
    int m_Load = 0; // counts the loads of the document
    bool m_Running = false;
    bool m_MustLook = false;
    bool m_IsGone = false;
    bool m_IsNobody = false; // the platform has been asked, and names no player
    bool m_WasOffline = false; // ... and there was no net: it may have had no choice
};

} // namespace Corvane
