#pragma once

#include "engine/assets/Asset.h"
#include "engine/tasks/Task.h"
#include "engine/types/Single.h"

#include <filesystem>
#include <memory>

namespace eng {

class AssetLoading;

enum class AssetReading {
    AtNextStep, // every load ends in the next frame, so that two runs agree: for tests
    OnThreads,
};

/// All loaded assets. The engine owns it and calls it in the frame's order.
class Assets : public Single<Assets> {
public:
    Assets(std::filesystem::path folder, AssetReading reading);
    ~Assets();

    const std::filesystem::path& folder() const { return m_folder; }
    bool known(std::string_view address) const;
    std::shared_ptr<AssetUse> load(
        const AssetRequest& request, std::string_view address, const CancelToken& token);

    // --- the frame's steps
    void finishLoads();
    void freeReleased();

private:
    std::filesystem::path m_folder;
    std::unique_ptr<AssetLoading> m_loading;
};

/// Is there a file at this address? Answers without loading it.
bool known(std::string_view address);
inline bool known(const AssetAddress& address)
{
    return known(address.text());
}

/// The text of a file below the asset folder, with its ending; none without such a file.
std::optional<std::string> text(std::string_view path);

/// Forgets what nobody uses any more. Spread over frames.
Task<> freeUnused();

} // namespace eng
