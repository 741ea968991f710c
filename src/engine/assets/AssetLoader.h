#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/data/Bytes.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace eng {

/// A file of the asset folder on its way to an asset.
class AssetFile {
public:
    AssetFile(std::string address, std::string path)
        : m_address(std::move(address))
        , m_path(std::move(path))
    {
    }

    const std::string& address() const { return m_address; }
    const std::string& path() const { return m_path; } // below the asset folder
    std::string text() const; // these two throw when the file can't be read
    Bytes bytes() const;

    /// The asset isn't complete without this other one: it is loaded too and put into the reference before
    /// anybody gets the asset. The reference must stay where it is, so make the asset first and keep
    /// references in it. An empty reference is fine.
    template <class T> void need(AssetRef<T>& reference)
    {
        need(static_cast<const AssetAddressValue&>(describeValue(&reference)), &reference);
    }
    void need(const AssetAddressValue& type, void* reference);

    struct Need {
        const AssetAddressValue* type;
        void* reference;
    };
    std::vector<Need> takeNeeds() { return std::exchange(m_needs, {}); }

private:
    std::string m_address, m_path;
    std::vector<Need> m_needs;
};

/// Where the assets of a kind lie: {"models/", ".json"}.
struct AssetPlace {
    std::string folder, ending;
};

/// How one kind of asset comes from its files.
struct AssetKind {
    std::type_index type;
    std::vector<AssetPlace> places;
    std::function<std::shared_ptr<void>(AssetFile&)> read; // on any thread
    /// Makes the asset of what `read` answered and `need` has loaded, for kinds that need the main thread;
    /// may be none. It may call `need` again.
    std::function<std::shared_ptr<void>(const std::shared_ptr<void>&, AssetFile&)> build;
    std::function<void(void* asset, AssetFile&)> finish; // may be none

    static std::vector<AssetKind>& all();
};

/// Registers a kind of asset. One static object for each class T, in the source file of T:
///
///     const AssetLoader<Mesh> Loader({{"models/", ".json"}}, [](AssetFile& file) {
///         return std::make_shared<Mesh>(parseMesh(file.text()));
///     });
///
/// From then on load<Mesh>("models/wolf") and fields AssetRef<Mesh> work, and the checker reads every such
/// file. What these functions throw becomes the reason of the failed load; name the line where you can.
template <class T> class AssetLoader {
public:
    /// `read` runs on any thread: it may use the file, but no scene, no handle, nothing of the graphics card.
    /// `finish` follows on the main thread, where all loads together take 2 ms a frame.
    AssetLoader(std::vector<AssetPlace> places, std::shared_ptr<T> (*read)(AssetFile& file),
        void (*finish)(T& asset, AssetFile& file) = nullptr)
    {
        AssetKind kind{typeid(T), std::move(places), read, {}, {}};
        if (finish)
            kind.finish = [finish](void* asset, AssetFile& file) { finish(*static_cast<T*>(asset), file); };
        AssetKind::all().push_back(std::move(kind));
    }
};

} // namespace eng
