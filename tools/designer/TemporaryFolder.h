/*
 * Ties a folder in the system's temporary directory to the lifetime of an object.
 */
#pragma once

#include "engine/base/Error.h"

#include <cstdlib>
#include <filesystem>

/// An empty folder of the program's own, gone with it.
class TemporaryFolder {
public:
    TemporaryFolder()
        : m_Path(std::filesystem::temp_directory_path() / "bastionfall-XXXXXX")
    {
        // mkdtemp replaces the X's in place, so m_Path holds the real name from here on.
        if (!mkdtemp(m_Path.data()))
            throw eng::Error(eng::ErrorKind::InputOutput, "can't make " + m_Path);
    }
    // With two owners, the first to go would delete the other's folder.
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(m_Path); }
    const std::string& Path() const { return m_Path; }

private:
    std::string m_Path;
};
