/*
 * Fetches the packs that the store reports as missing, one attempt per Run, and turns whatever
 * goes wrong into a ContentError. The store's news only change the notes of the attempt; Check
 * reads these once a frame and throws, so failures surface in the awaiting coroutine and not
 * inside the store's callback. Byte counts, the state of the mobile data question, the free room
 * at a shortage and the growing rest outlast an attempt, so the next one goes on from them. More
 * bytes than at the last trouble, or a finished download, clear the last two.
 */
#include "device/content/PackDownload.h"

#include "engine/base/Caught.h"
#include "engine/tasks/Wait.h"

#include <algorithm>

namespace Corvane {

namespace {

using enum ContentDeliveryFailure;

// Real seconds.
constexpr double SilencePatience = 60; // without any news
constexpr double GrowthPatience = 30; // without another byte
constexpr double WifiPatience = 5; // after the player's answer
constexpr double LongestDeniedRest = 60;

// 64 << 20 is 67,108,864 bytes, or 64 MiB.
constexpr uint64_t WorthwhileRoom = 64 << 20; // bytes that must have become free

} // namespace

eng::Task<> PackDownload::Run(IPackStore& store, eng::CancelToken end)
{
    m_Store = &store;
    // False comes back only when RequestMobileData has ended the attempt with packs still pending;
    // the next round begins with m_Wifi at NotNeeded, so the first parked pack brings the question
    // up again.
    while (!co_await Fetch(store, end)) { // the store asks about mobile data again
    }
    ForgetTroubles();
}

eng::Task<bool> PackDownload::Fetch(IPackStore& store, eng::CancelToken end)
{
    const std::vector<std::string> missing = store.MissingPacks();
    // Comes before the early return, because it also counts packs that are no longer missing as
    // whole.
    Begin(missing);
    if (missing.empty())
        co_return true;
    if (!store.HasNetwork())
        throw ContentError(Network, "there is no network");
    // Subscribed before Fetch is called, so that news sent during that call aren't lost.
    const eng::Subscription news = store.News.subscribe({this, &PackDownload::OnNews});
    const eng::Subscription fetching([&store] { store.StopFetching(); });
    store.Fetch(missing);
    while (!m_Pending.empty() && !m_MustAskAgain) {
        Check(store);
        co_await eng::nextFrame(end);
    }
    co_return m_Pending.empty();
}

void PackDownload::Begin(const std::vector<std::string>& missing)
{
    m_Pending = {missing.begin(), missing.end()};
    m_Parked.clear();
    m_Failure.reset();
    m_IsUnpacking = m_MustAskAgain = false;
    m_LastNews = m_LastGrowth = eng::sinceStart();
    m_LoggedTenths.reset();
    for (const std::string& pack : missing)
        m_Bytes.try_emplace(pack);
    // Counts from earlier attempts stay, as try_emplace leaves existing entries alone. A known
    // pack that is no longer missing has arrived in the meantime, so it counts in full.
    for (auto& [pack, bytes] : m_Bytes)
        if (!m_Pending.contains(pack))
            bytes.Downloaded = bytes.Size;
}

void PackDownload::ForgetTroubles()
{
    m_RoomAtShortage.reset();
    m_DeniedRest = FirstDeniedRest;
}

// --- the store's news

void PackDownload::OnNews(const PackNews& news)
{
    // Late news of a finished pack end here, and so don't pass for a sign of life in m_LastNews.
    if (!m_Pending.contains(news.Name))
        return;
    m_LastNews = eng::sinceStart();
    if (news.Error != PackError::None || news.Status == PackStatus::Failed) {
        const ContentError failure = Diagnose(news);
        // The first failure stays, with two exceptions: Fatal replaces whatever is there, and
        // Storage replaces all but Fatal. Network followed by Storage gives Storage; Fatal
        // followed by Storage stays Fatal.
        const bool isWorse = m_Failure && m_Failure->Failure != Fatal && failure.Failure == Storage;
        if (!m_Failure || failure.Failure == Fatal || isWorse) // the player can make room
            m_Failure = failure;
        return;
    }
    CountBytes(news);
    m_IsUnpacking |= news.Status == PackStatus::Unpacking;
    if (news.Status == PackStatus::Done)
        m_Pending.erase(news.Name);
    if (news.Status == PackStatus::WaitsForWifi) {
        m_Parked.insert(news.Name);
        // Once m_Wifi is Asked or Awaited, further parked packs don't raise the question again.
        if (m_Wifi == Wifi::NotNeeded)
            eng::detach(AskForMobileData(*m_Store));
    } else if (m_Parked.erase(news.Name) > 0 && m_Parked.empty()) {
        m_Wifi = Wifi::NotNeeded;
    }
}

void PackDownload::CountBytes(const PackNews& news)
{
    Bytes& bytes = m_Bytes[news.Name];
    const uint64_t before = bytes.Downloaded;
    // Neither number shrinks, and Downloaded never exceeds Size, which keeps the subtraction in
    // MissingBytes from wrapping. With 60 of 100 counted, news of 40 leave 60; while the size is
    // unknown, the count stays 0.
    bytes.Size = std::max(bytes.Size, news.Size);
    const bool isWhole = news.Status == PackStatus::Done || news.Status == PackStatus::Unpacking;
    bytes.Downloaded
        = isWhole ? bytes.Size : std::min(std::max(bytes.Downloaded, news.Downloaded), bytes.Size);
    if (bytes.Downloaded > before)
        m_LastGrowth = eng::sinceStart();
    if (DownloadedBytes().value_or(0) > m_BytesAtTrouble)
        ForgetTroubles();
    LogProgress();
}

void PackDownload::LogProgress()
{
    const std::optional<uint64_t> all = TotalBytes();
    if (!all)
        return;
    // 37 of 100 bytes give 370 / 100 = 3, logged as 30%. The divisor can't be 0: CountBytes has
    // just made sure of an entry, and an entry without a size makes the total none.
    const uint64_t tenths = *DownloadedBytes() * 10 / *all;
    if (std::exchange(m_LoggedTenths, tenths) != tenths)
        eng::logInfo("Content download " + std::to_string(tenths * 10) + "%");
}

ContentError PackDownload::Diagnose(const PackNews& news)
{
    const std::string message = "pack " + news.Name + ": " + eng::nameOf(news.Error);
    m_BytesAtTrouble = std::max(m_BytesAtTrouble, DownloadedBytes().value_or(0));
    switch (news.Error) {
    case PackError::Unavailable:
        return {Fatal, message};
    case PackError::NoNetwork:
        return {Network, message};
    case PackError::NoRoom:
        NoteShortage(*m_Store);
        return {Storage, message};
    case PackError::AccessDenied: {
        // The rest handed out is the value before doubling: 15, 30, 60, then 60 again.
        const double rest = std::exchange(m_DeniedRest, std::min(m_DeniedRest * 2, LongestDeniedRest));
        return {m_RoomAtShortage ? Storage : Unknown, message, rest};
    }
    case PackError::None:
    case PackError::Other:
        break;
    }
    return {Unknown, message};
}

// --- what the store doesn't tell

void PackDownload::Check(IPackStore& store)
{
    const double now = eng::sinceStart();
    if (m_Failure)
        throw *m_Failure;
    // Thrown once per question, since Awaited no longer matches here. A later attempt then waits
    // quietly for Wi-Fi.
    if (m_Wifi == Wifi::Asked && m_WifiAnswer > 0 && now > m_WifiAnswer + WifiPatience) {
        m_Wifi = Wifi::Awaited;
        throw ContentError(NeedsMobileData, "the packs wait for Wi-Fi");
    }
    if (!m_Parked.empty() || m_Wifi != Wifi::NotNeeded)
        return;
    if (now > m_LastNews + SilencePatience)
        throw DiagnoseSilence(store, "the store says nothing");
    // Unpacking brings no new bytes, so only the longer patience for silence applies to it.
    if (now > m_LastGrowth + GrowthPatience && !m_IsUnpacking)
        throw DiagnoseSilence(store, "nothing comes");
}

ContentError PackDownload::DiagnoseSilence(const IPackStore& store, const std::string& message)
{
    const std::optional<uint64_t> room = store.FreeBytes();
    // No room at all counts as full even when MissingBytes is 0 because the sizes aren't known
    // yet.
    if (!room || (*room > 0 && *room >= MissingBytes()))
        return {Network, message};
    NoteShortage(store);
    return {Storage, message + ", and the device is full"};
}

// --- mobile data

eng::Task<> PackDownload::AskForMobileData(IPackStore& store)
{
    m_Wifi = Wifi::Asked;
    m_WifiAnswer = 0;
    const eng::CancelToken life = eng::life(m_Life);
    try {
        co_await store.AskForMobileData();
    } catch (...) { // then the game asks
        eng::logWarning("the store can't ask for mobile data: " + eng::describe(eng::caughtFailure()));
    }
    // This task is detached and can outlast the PackDownload, so the token is taken before the
    // wait and tested before a member is touched again. A failed question counts as answered too.
    life.throwIfCancelled();
    m_WifiAnswer = eng::sinceStart();
}

void PackDownload::RequestMobileData()
{
    m_MustAskAgain = std::exchange(m_Wifi, Wifi::NotNeeded) != Wifi::NotNeeded; // an attempt that begins
                                                                                // later asks anyway
}

// --- room

void PackDownload::NoteShortage(const IPackStore& store)
{
    m_BytesAtTrouble = std::max(m_BytesAtTrouble, DownloadedBytes().value_or(0));
    // Only the first reading is kept, so repeated failures don't raise the mark that EndShortage
    // measures against.
    if (!m_RoomAtShortage)
        m_RoomAtShortage = store.FreeBytes().value_or(0);
}

bool PackDownload::EndShortage(const IPackStore& store)
{
    const std::optional<uint64_t> room = store.FreeBytes();
    // With 10 MiB free at the shortage, at least 74 MiB must be free now, and enough for all that
    // is missing.
    if (!m_RoomAtShortage || !room || *room < *m_RoomAtShortage + WorthwhileRoom || *room < MissingBytes())
        return false;
    m_RoomAtShortage.reset();
    return true;
}

uint64_t PackDownload::MissingBytes() const
{
    uint64_t missing = 0;
    for (const auto& [pack, bytes] : m_Bytes)
        missing += bytes.Size - bytes.Downloaded;
    return missing;
}

std::optional<uint64_t> PackDownload::DownloadedBytes() const
{
    uint64_t sum = 0;
    for (const auto& [pack, bytes] : m_Bytes)
        sum += bytes.Downloaded;
    return TotalBytes() ? std::optional(sum) : std::nullopt;
}

std::optional<uint64_t> PackDownload::TotalBytes() const
{
    uint64_t sum = 0;
    for (const auto& [pack, bytes] : m_Bytes) {
        // One unknown size makes the whole sum unknown, and DownloadedBytes with it.
        if (bytes.Size == 0)
            return std::nullopt;
        sum += bytes.Size;
    }
    return sum;
}

} // namespace Corvane
