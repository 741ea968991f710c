#pragma once

#include "engine/base/Error.h"

#include <cstdlib>
#include <filesystem>

/// A folder of the test's own, gone with it.
class TestFolder {
public:
    TestFolder()
        : m_Path(std::filesystem::temp_directory_path() / "bastionfall-test-XXXXXX")
    {
        if (!mkdtemp(m_Path.data()))
            throw eng::Error(eng::ErrorKind::InputOutput, "can't make " + m_Path);
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;
    ~TestFolder() { std::filesystem::remove_all(m_Path); }
    const std::string& Path() const { return m_Path; }

private:
    std::string m_Path;
};
