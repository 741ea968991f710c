#pragma once

#include "engine/data/Json.h"
#include "engine/types/Single.h"

namespace eng {

class DataFolder;

/// Small values that belong to the device, not to the saved game. Kept in one file, also written at the end
/// of the program. A damaged file is set aside, and the game starts with none.
class Preferences : public Single<Preferences> {
public:
    explicit Preferences(DataFolder& folder);
    ~Preferences();

    bool has(std::string_view name) const { return m_values.find(name) != nullptr; }
    int64_t integer(std::string_view name, int64_t fallback = 0) const;
    std::string text(std::string_view name, std::string_view fallback = {}) const;
    void set(std::string_view name, std::integral auto value) { put(name, value); }
    void set(std::string_view name, std::string_view value) { put(name, value); }
    void remove(std::string_view name);
    void removeAll();
    void save(); // a full disk ends nothing: it is reported, and the next save tries again

private:
    void put(std::string_view name, Json value);

    DataFolder& m_folder;
    Json m_values = Json::object();
    bool m_changed = false;
};

} // namespace eng
