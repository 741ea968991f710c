/*
 * Brings assets from files to those who ask for them. Each call of load answers with an AssetUse
 * of its own, but calls for the same kind and address share a record, so a load on its way is
 * joined and not started twice. The coroutine read takes the record through the queue, the assets
 * it needs, the frame's turn, build and finish, then tells the users that still wait. finishLoads
 * has to run in each frame, since it resumes these coroutines.
 */
#include "engine/assets/Assets.h"

#include "engine/assets/AssetLoader.h"
#include "engine/assets/ReadQueue.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"

#include <algorithm>
#include <chrono>

namespace eng {

/// One asset that somebody has asked for. It owns nothing: its users do.
struct AssetRecord {
    std::type_index kind;
    std::string address;
    bool isRunning = false;
    std::weak_ptr<void> asset;
    std::vector<std::weak_ptr<AssetUse>> users; // that wait for it, in the order in which they came
    std::vector<std::shared_ptr<AssetRecord>> needs; // that it waits for itself

    // Goes down through what each record waits for, and counts the record itself as waiting. The
    // walk ends because loadNeeds adds no need that would close a circle.
    bool waitsFor(const AssetRecord& other) const
    {
        return this == &other || std::any_of(needs.begin(), needs.end(), [&](const auto& need) {
            return need->waitsFor(other);
        });
    }
    template <class Tell> void end(Tell&& tell)
    {
        // The state is reset and the users are taken out before anybody is told: a waiter that
        // goes on may load the same address again, which adds to users and may start a new read.
        isRunning = false;
        needs.clear();
        for (const auto& user : std::exchange(users, {}))
            if (const auto waiting = user.lock())
                tell(*waiting);
    }
};

namespace {

constexpr std::chrono::milliseconds TurnTime(2); // of each frame
constexpr size_t MostThreads = 4; // more of them only take memory
constexpr float BuildingStarts = 0.2f; // of the progress of a load: then its file and those it uses are read

const AssetKind& kindOf(const std::type_index& type)
{
    // The coroutine read keeps this reference over its waits, so no kind may be registered while
    // loads run: the list could move.
    for (const AssetKind& kind : AssetKind::all())
        if (kind.type == type)
            return kind;
    throw Error(ErrorKind::Argument, std::string("nothing loads assets of class ") + type.name());
}

/// Below the asset folder; none without such a file.
std::optional<std::string> findFile(const AssetKind& kind, std::string_view address)
{
    // An address includes the folder: "models/wolf" with the place {"models/", ".json"} becomes
    // "models/wolf.json". The first place with such a file wins.
    for (const AssetPlace& place : kind.places) {
        std::string path = std::string(address) + place.ending;
        if (address.starts_with(place.folder) && assetFiles().exists(path))
            return path;
    }
    return {};
}

std::string pathOf(const AssetKind& kind, std::string_view address)
{
    if (auto path = findFile(kind, address))
        return *std::move(path);
    std::string places;
    for (const AssetPlace& place : kind.places)
        places += (places.empty() ? "" : " or ") + place.folder + "*" + place.ending;
    throw Error(ErrorKind::InputOutput, "there is no such file among " + places);
}

struct EndOfLoad {
    AssetUse& use;
    Waiter waiter{};
    bool await_ready() const { return use.state() != AssetState::Running; }
    void await_suspend(std::coroutine_handle<> coroutine) { use.wait(waiter, coroutine); }
    void await_resume() const { }
};

struct NextTurn {
    Waiters& late;
    Waiter waiter{};
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> coroutine) { late.add(waiter, coroutine); }
    void await_resume() const { }
};

} // namespace

// --- one user

AssetUse::AssetUse(std::string_view address, const AssetRequest& request, const CancelToken& token)
    : m_address(address)
    , m_request(request)
{
    if (token.isCancelled())
        cancelled();
    else
        token.listen(*this);
}

void AssetUse::succeed(std::shared_ptr<void> asset)
{
    if (m_state != AssetState::Running)
        return;
    m_part = m_request.part(asset.get());
    if (!m_part) {
        const std::string text = "missing asset: the root of " + m_address + " lacks the wanted component";
        logError(text);
        return fail(std::make_exception_ptr(Error(ErrorKind::MissingAsset, text)));
    }
    m_asset = std::move(asset);
    m_state = AssetState::Loaded;
    m_waiters.resumeAll();
}

void AssetUse::fail(const std::exception_ptr& failure)
{
    if (m_state != AssetState::Running)
        return;
    m_failure = failure;
    m_state = AssetState::Failed;
    m_waiters.resumeAll();
}

void AssetUse::release()
{
    cancelled();
    m_state = AssetState::Empty;
    m_failure = nullptr;
    giveBack();
}

void AssetUse::giveBack()
{
    m_part = nullptr;
    // This may be the last owner, so the asset goes to freeReleased instead of being destroyed
    // amid the caller's work. When there is no Assets, it is dropped at once.
    if (Assets* assets = m_asset ? Assets::currentOrNone() : nullptr)
        assets->freeLater(std::move(m_asset));
    m_asset.reset();
}

void AssetUse::cancelled()
{
    fail(std::make_exception_ptr(Error(ErrorKind::Cancelled, "nobody waits for " + m_address + " any more")));
}

void AssetUse::throwUnlessLoaded() const
{
    if (m_failure)
        std::rethrow_exception(m_failure);
    if (m_state != AssetState::Loaded)
        throw Error(ErrorKind::InvalidState, m_address + " isn't loaded");
}

// --- all of them

Turn::Turn()
    : m_end(Assets::current().reading() == AssetReading::AtNextStep
              ? std::chrono::steady_clock::time_point::max()
              : std::chrono::steady_clock::now() + TurnTime)
{
}

bool Turn::hasTime() const
{
    return std::chrono::steady_clock::now() < m_end;
}

Assets::Assets(AssetReading reading)
    : m_reading(reading)
    , m_queue(std::make_unique<ReadQueue>(reading == AssetReading::OnThreads ? MostThreads : 0))
{
}

Assets::~Assets() = default;

std::vector<Assets::Loaded> Assets::loaded() const
{
    std::vector<Loaded> all;
    for (const auto& [key, record] : m_records)
        if (const auto asset = record->asset.lock())
            all.push_back({record->kind, record->address, asset});
    return all;
}

void Assets::end()
{
    // Without a turn, read stops asking for time, so the late ones go on now instead of lining up
    // again. The queue stops last and cancels the reads that these may still have started.
    m_turn.reset();
    m_late.resumeAll();
    m_queue->stop();
}

std::shared_ptr<AssetUse> loadAsset(
    const AssetRequest& request, std::string_view address, const CancelToken& token)
{
    return Assets::current().load(request, address, token);
}

std::shared_ptr<AssetUse> Assets::load(
    const AssetRequest& request, std::string_view address, const CancelToken& token)
{
    auto use = std::make_shared<AssetUse>(address, request, token);
    if (use->state() != AssetState::Running)
        return use;
    std::shared_ptr<AssetRecord>& record = m_records[{request.kind, std::string(address)}];
    if (!record)
        record = std::make_shared<AssetRecord>(request.kind, std::string(address));
    // This also finds an asset that lies in m_released and isn't freed yet.
    if (auto asset = record->asset.lock()) {
        use->succeed(std::move(asset));
        return use;
    }
    // The user comes first: read can fail before its first wait, for a missing file, and tells
    // those already in the list.
    record->users.push_back(use);
    if (!record->isRunning)
        detach(read(record));
    return use;
}

Task<> Assets::read(std::shared_ptr<AssetRecord> record)
{
    record->isRunning = true;
    std::shared_ptr<void> asset;
    std::exception_ptr failure;
    try {
        const AssetKind& kind = kindOf(record->kind);
        AssetFile file(record->address, pathOf(kind, record->address));
        asset = co_await ReadJob(*m_queue, kind, file);
        co_await loadNeeds(file, *record, {0, kind.build ? BuildingStarts : 1});
        // A loop, because those resumed earlier in the same turn may have used up its time.
        while (m_turn && !m_turn->hasTime())
            co_await NextTurn{m_late};
        if (kind.build) {
            asset = kind.build(asset, file);
            co_await loadNeeds(file, *record, {BuildingStarts, 1});
        }
        if (kind.finish)
            kind.finish(asset.get(), file);
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure) {
        // Put into the record first, so that a user who loads it again on being told gets it at
        // once. That pointer is weak: the local one keeps the asset alive until the users have
        // theirs.
        record->asset = asset;
        record->end([&](AssetUse& user) { user.succeed(asset); });
    } else if (isCancelled(failure)) {
        record->end([&](AssetUse& user) { user.fail(failure); });
    } else {
        logError("missing asset: " + record->address + ": " + describe(failure));
        const auto missing = std::make_exception_ptr(
            Error(ErrorKind::MissingAsset, "missing asset: " + record->address, {failure}));
        record->end([&](AssetUse& user) { user.fail(missing); });
    }
}

// Starts the loads of everything the file has asked for before it waits for the first, so that
// they run side by side. A failed one throws and ends the load that needs it.
Task<> Assets::loadNeeds(AssetFile& file, AssetRecord& record, Vec2 progress)
{
    std::vector<std::pair<AssetFile::Need, std::shared_ptr<AssetUse>>> loads;
    for (const AssetFile::Need& need : file.takeNeeds()) {
        const std::string address = need.type->get(need.reference);
        // The type must be that of an AssetRef: plain addresses have no request to take.
        const AssetRequest request = *need.type->request();
        std::shared_ptr<AssetUse> needed = load(request, address, {});
        const auto& other = m_records.at({request.kind, address});
        if (other->isRunning) {
            // Say A needs B and B needs A: A already has B among its needs when B finds A still
            // running, so B fails here, and A with it. An asset that needs itself is caught too.
            if (other->waitsFor(record))
                throw Error(ErrorKind::InvalidData, "it needs " + address + ", which needs it");
            record.needs.push_back(other);
        }
        loads.emplace_back(need, std::move(needed));
    }
    // Both ends are divided, and their difference is the share of one load: from 0.2 to 1 with 4
    // loads, step is {0.05, 0.25}, and progress goes 0.4, 0.6, 0.8, 1. Without loads step isn't
    // used.
    const Vec2 step = progress / static_cast<float>(loads.size());
    for (const auto& [need, needed] : loads) {
        co_await EndOfLoad{*needed};
        needed->throwUnlessLoaded();
        need.type->hold(need.reference, needed->share());
        progress.x += step.y - step.x;
        for (const auto& user : record.users)
            if (const auto waiting = user.lock())
                waiting->advance(progress.x);
    }
    record.needs.clear();
}

void Assets::finishLoads()
{
    // The new turn comes first, because the late ones check it as they go on. They go before newly
    // read files.
    m_turn.emplace();
    m_late.resumeAll();
    while (m_turn->hasTime() && m_queue->resumeOne()) { }
}

void Assets::freeReleased()
{
    while (!m_released.empty()) // what goes may let go of more
        std::exchange(m_released, {}).clear();
}

bool known(std::string_view address)
{
    return std::any_of(AssetKind::all().begin(), AssetKind::all().end(),
        [&](const AssetKind& kind) { return findFile(kind, address).has_value(); });
}

} // namespace eng
