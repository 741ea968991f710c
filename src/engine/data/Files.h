#pragma once

#include "engine/data/Bytes.h"
#include "engine/tasks/Task.h"
#include "engine/types/Single.h"

#include <memory>

namespace eng {

class FileWriter;

/// Files below one folder, for reading from any thread. Names are relative to it, with "/" between their
/// parts; ".." and a leading "/" are refused. Failures are "input/output" errors that name the path.
class Folder {
public:
    explicit Folder(std::string path)
        : m_path(std::move(path))
    {
    }

    const std::string& path() const { return m_path; }
    std::string pathOf(std::string_view name) const; // throws for a name that leads out of the folder

    bool exists(std::string_view name) const;
    std::string readText(std::string_view name) const; // as UTF-8, without its byte-order mark
    Bytes readBytes(std::string_view name) const;
    /// Names of files, sorted. "*" stands for any part of a name, "**" for any folders: "settings/**/*.json".
    std::vector<std::string> list(std::string_view pattern) const;

private:
    std::string m_path;
};

/// The player's own folder, main thread only. It is made when it is missing. All calls see what `writeLater`
/// was given before.
class DataFolder {
public:
    explicit DataFolder(std::string path);
    ~DataFolder(); // when everything is written

    const std::string& path() const { return m_folder.path(); }
    bool exists(std::string_view name) const;
    std::string readText(std::string_view name) const;
    Bytes readBytes(std::string_view name) const;
    std::vector<std::string> list(std::string_view pattern) const;

    void makeFolder(std::string_view name);
    /// Replaces the file in one step: after a crash it is the old or the new one, never half of it.
    void write(std::string_view name, std::string_view data);
    /// The same on a thread, in order of the calls, and finished before the program ends.
    Task<> writeLater(std::string_view name, std::string data);
    void rename(std::string_view from, std::string_view to); // replaces what is there
    bool remove(std::string_view name); // a file or a whole folder; false when there was none
    /// Tries each, and answers what is left.
    std::vector<std::string> removeAll(std::span<const std::string> names);
    int64_t freeBytes() const; // what the disk still takes

    enum class Finish { Ended, All }; // All: waits for every write first
    /// Lets those go on whose writes have ended.
    void deliver(Finish finish);
    /// Writes everything, and then lets nobody wait any longer.
    void end();

private:
    const Folder& settled() const; // once nothing is being written
    std::string changeablePath(std::string_view name) const;

    Folder m_folder;
    std::unique_ptr<FileWriter> m_writer;
};

struct FileOptions {
    std::string assetFolder = "data";
    std::string dataFolder{}; // none: the player's files can't be used
    /// Each write ends in the next frame, however long that takes: two runs then agree frame by frame.
    bool exactWrites = false;
};

/// Where this system keeps a program's data for its user.
std::string userDataFolder(std::string_view program);

/// The two places where the game's files are.
class Files : public Single<Files> {
public:
    explicit Files(const FileOptions& options)
        : m_assets(options.assetFolder)
        , m_data(options.dataFolder)
        , m_finish(options.exactWrites ? DataFolder::Finish::All : DataFolder::Finish::Ended)
    {
    }

    const Folder& assets() const { return m_assets; } // read-only
    DataFolder& data() { return m_data; }
    void advance() { m_data.deliver(m_finish); } // once a frame
    void end() { m_data.end(); } // before what the waiting tasks use is gone

private:
    Folder m_assets;
    DataFolder m_data;
    DataFolder::Finish m_finish;
};

inline const Folder& assetFiles()
{
    return Files::current().assets();
}
inline DataFolder& dataFiles()
{
    return Files::current().data();
}

} // namespace eng
