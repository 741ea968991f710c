#pragma once

#include "engine/data/Bytes.h"
#include "engine/tasks/Task.h"
#include "engine/types/Single.h"

#include <memory>

namespace eng {

class FileWriter;

/// Files below one folder. Names are relative to it, with "/" between their parts; ".." and a leading "/" are
/// refused. Failures are "input/output" errors that name the path. Reading works from any thread.
class Folder {
public:
    explicit Folder(std::string path);

    const std::string& path() const { return m_path; }
    std::string pathOf(std::string_view name) const; // throws for a name that leads out of the folder

    bool exists(std::string_view name) const;
    std::string readText(std::string_view name) const; // UTF-8; a byte-order mark is recognised and left out
    Bytes readBytes(std::string_view name) const;
    /// Names of files, sorted: "*" stands for any part of a name, "**" for any folders ("settings/**/*.json").
    std::vector<std::string> list(std::string_view pattern) const;

private:
    std::string m_path;
};

/// The player's own folder, main thread only. It is made when it is missing.
class DataFolder : public Folder {
public:
    explicit DataFolder(std::string path);
    ~DataFolder(); // when everything is written

    // These see what `writeLater` was given before.
    bool exists(std::string_view name) const;
    std::string readText(std::string_view name) const;
    Bytes readBytes(std::string_view name) const;
    std::vector<std::string> list(std::string_view pattern) const;

    void makeFolder(std::string_view name);
    /// Replaces the file in one step: after a crash it is the old or the new one, never half of it.
    void write(std::string_view name, std::string_view data);
    /// The same on a thread, in order of the calls. What was asked for is on the disk before the program ends.
    Task<> writeLater(std::string name, std::string data);
    bool remove(std::string_view name); // a file or a whole folder; false when there was none
    std::vector<std::string> removeAll(std::span<const std::string> names); // tries each; answers what is left
    int64_t freeBytes() const; // what the disk still takes

    /// Lets those go on whose writes have ended; with `All`, waits for all writes first.
    enum class Finish { Ended, All };
    void deliver(Finish finish);

private:
    std::string removablePath(std::string_view name) const;
    std::unique_ptr<FileWriter> m_writer;
};

struct FileOptions {
    std::string assetFolder = "data";
    std::string dataFolder; // none: "bastionfall" where this system keeps programs' data
    /// Writes end in the next frame, however long that takes: two runs then agree frame by frame.
    bool exactWrites = false;
};

/// The two places where the game's files are.
class Files : public Single<Files> {
public:
    explicit Files(const FileOptions& options);

    const Folder& assets() const { return m_assets; } // read-only
    DataFolder& data() { return m_data; }
    /// Once a frame.
    void advance() { m_data.deliver(m_exactWrites ? DataFolder::Finish::All : DataFolder::Finish::Ended); }

private:
    Folder m_assets;
    DataFolder m_data;
    bool m_exactWrites;
};

inline const Folder& assetFiles() { return Files::current().assets(); }
inline DataFolder& dataFiles() { return Files::current().data(); }

} // namespace eng
