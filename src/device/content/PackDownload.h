#pragma once

#include "device/content/IPackStore.h"
#include "engine/base/Error.h"
#include "platform/IContentDeliveryService.h"

#include <map>
#include <set>

namespace Corvane {

/// Why an attempt to fetch the packs has ended.
class ContentError : public eng::Error {
public:
    ContentError(ContentDeliveryFailure failure, const std::string& message, double rest = 0)
        : Error(eng::ErrorKind::InvalidState, message)
        , Failure(failure)
        , Rest(rest)
    {
    }
    ContentDeliveryFailure Failure;
    double Rest; // seconds that the next attempt should wait at least
};

/// All packs that a device lacks, over as many attempts as it takes. What has come stays counted.
class PackDownload {
public:
    /// One attempt: ends when all is there, else with a ContentError.
    eng::Task<> Run(IPackStore& store, eng::CancelToken end);

    std::optional<uint64_t> DownloadedBytes() const; // none before the sizes are known
    std::optional<uint64_t> TotalBytes() const;

    /// If packs wait for Wi-Fi, the store asks the player again, at once or with the next attempt.
    void RequestMobileData();
    /// False while there is none, or still no room for the rest.
    bool EndShortage(const IPackStore& store);

    const eng::LifeMark& lifeMark() const { return m_Life; }

private:
    static constexpr double FirstDeniedRest = 15; // real seconds

    struct Bytes {
        uint64_t Size = 0, Downloaded = 0;
    };
    enum class Wifi {
        NotNeeded,
        Asked, // whether mobile data will do
        Awaited, // the player didn't want that: silence is no fault
    };

    eng::Task<bool> Fetch(IPackStore& store, eng::CancelToken end); // false: it must begin anew
    void Begin(const std::vector<std::string>& missing);
    void OnNews(const PackNews& news);
    void CountBytes(const PackNews& news);
    void LogProgress(); // each tenth of the way
    eng::Task<> AskForMobileData(IPackStore& store);
    void Check(IPackStore& store);
    ContentError Diagnose(const PackNews& news);
    ContentError DiagnoseSilence(const IPackStore& store, const std::string& message);
    void NoteShortage(const IPackStore& store);
    uint64_t MissingBytes() const;
    void ForgetTroubles();

    std::map<std::string, Bytes> m_Bytes; // of all that were missing at first

    // --- one attempt; real times
    IPackStore* m_Store = nullptr;
    std::set<std::string> m_Pending, m_Parked; // those that wait for Wi-Fi
    std::optional<ContentError> m_Failure;
    double m_LastNews = 0, m_LastGrowth = 0;
    std::optional<uint64_t> m_LoggedTenths;
    bool m_IsUnpacking = false;

    // --- what lasts
    Wifi m_Wifi = Wifi::NotNeeded;
    double m_WifiAnswer = 0; // when the player gave it; 0: he hasn't yet
    bool m_MustAskAgain = false;
    std::optional<uint64_t> m_RoomAtShortage;
    double m_DeniedRest = FirstDeniedRest;
    uint64_t m_BytesAtTrouble = 0;
    eng::LifeMark m_Life;
};

} // namespace Corvane
