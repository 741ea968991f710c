#pragma once

#include "engine/data/Files.h"

#include <cstdlib>
#include <filesystem>

/// A folder of its own for one test, gone with it.
struct TempFolder {
    const std::string path = make();

    TempFolder() = default;
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;
    ~TempFolder() { std::filesystem::remove_all(path); }

private:
    static std::string make()
    {
        std::string name = (std::filesystem::temp_directory_path() / "bastionfall-XXXXXX").string();
        return ::mkdtemp(name.data());
    }
};
