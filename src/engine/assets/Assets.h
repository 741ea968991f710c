#pragma once

#include "engine/assets/Asset.h"
#include "engine/tasks/Task.h"
#include "engine/types/Single.h"

#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace eng {

class AssetFile;
class ReadQueue;
struct AssetRecord;

enum class AssetReading {
    AtNextStep, // every load ends in the next frame, so that two runs agree: for tests
    OnThreads,
};

/// What loads and copies may take of one frame, 2 ms. Under a test's clock it never ends, so that runs agree.
class Turn {
public:
    Turn();
    bool hasTime() const;

private:
    std::chrono::steady_clock::time_point m_end;
};

/// All loaded assets, and those on their way. The engine owns it and calls it in the frame's order.
class Assets : public Single<Assets> {
public:
    explicit Assets(AssetReading reading);
    ~Assets();

    std::shared_ptr<AssetUse> load(
        const AssetRequest& request, std::string_view address, const CancelToken& token);

    /// Step 2 of the frame: who waits for an asset goes on. It ends after 2 ms, the rest follows in the next
    /// frame.
    void finishLoads();
    /// Step 8: what nobody uses any more goes.
    void freeReleased();
    void freeLater(std::shared_ptr<void> released) { m_released.push_back(std::move(released)); }
    AssetReading reading() const { return m_reading; }
    /// What is in memory now, by kind and address: for developers' reports.
    struct Loaded {
        std::type_index kind;
        std::string address;
        std::shared_ptr<const void> asset;
    };
    std::vector<Loaded> loaded() const;
    /// Whoever still waits is cancelled: before what the waiting tasks use is gone.
    void end();

private:
    Task<> read(std::shared_ptr<AssetRecord> record);
    Task<> loadNeeds(AssetFile& file, AssetRecord& record, Vec2 progress); // from, to

    AssetReading m_reading;
    std::optional<Turn> m_turn; // of this frame
    Waiters m_late; // assets that wait for the next turn to be built
    std::vector<std::shared_ptr<void>> m_released;
    std::unique_ptr<ReadQueue> m_queue;
    std::map<std::pair<std::type_index, std::string>, std::shared_ptr<AssetRecord>, std::less<>> m_records;
};

/// Is there a file at this address? Answers without loading it.
bool known(std::string_view address);
inline bool known(const AssetAddress& address)
{
    return known(address.text());
}

} // namespace eng
