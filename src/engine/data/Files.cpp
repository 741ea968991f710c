/*
 * Reads, lists and changes files below a root folder. `Folder` checks names in `pathOf` and does
 * the reading; `DataFolder` adds the changes and passes `writeLater` on to its `FileWriter`. Reads
 * and direct changes of files call `settled` first, which waits for the queue, so they find the
 * results of earlier writes. Tasks that wait for a write go on when `deliver` is called, and `end`
 * writes what is left before it drops the remaining waits.
 */
#include "engine/data/Files.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Text.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace eng {

namespace {

namespace fs = std::filesystem;

template <class Data> Data readFile(const std::string& path)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        throwFileError("read", path, errno);
    // Closes the file on each way out, exceptions included. The pointer is to the local variable,
    // so nothing is freed.
    const std::unique_ptr<const int, void (*)(const int*)> closed(
        &file, [](const int* open) { close(*open); });
    struct stat facts{};
    fstat(file, &facts);
    constexpr size_t More = 64; // it may have grown, and system files tell no size
    // Thanks to the spare room, a file of 100 bytes usually needs no second buffer: one read fills
    // 100 of 164 bytes, the next gives 0 and ends the loop.
    Data data(static_cast<size_t>(facts.st_size) + More, 0);
    size_t size = 0;
    while (true) {
        // Without free room `read` would be asked for 0 bytes, and its answer 0 would look like
        // the end of the file.
        if (size == data.size())
            data.resize(size + More);
        const ssize_t count = read(file, data.data() + size, data.size() - size);
        if (count < 0 && errno != EINTR)
            throwFileError("read", path, errno);
        if (count == 0)
            break;
        size += static_cast<size_t>(std::max<ssize_t>(count, 0));
    }
    data.resize(size);
    return data;
}

// Decides by the byte-order mark alone; text without one is returned unchanged.
std::string asUtf8(std::string data)
{
    if (data.starts_with("\xEF\xBB\xBF"))
        return data.substr(3);
    const bool isReversed = data.starts_with("\xFE\xFF");
    if (!isReversed && !data.starts_with("\xFF\xFE"))
        return data;
    // Swaps the bytes of each pair, the mark's too, so both byte orders go on alike. An odd last
    // byte stays where it is.
    for (size_t i = 0; isReversed && i + 1 < data.size(); i += 2)
        std::swap(data[i], data[i + 1]);
    return fromUtf16Bytes(bytesOf(data).subspan(2));
}

// Tries each possible length for the first star, also none, and matches the rest by calling
// itself. "ab.json" fits "a*.json": the rest "b.json" fails against ".json", then ".json" fits.
bool fits(std::string_view name, std::string_view pattern)
{
    const size_t star = pattern.find('*');
    if (star == std::string_view::npos)
        return name == pattern;
    if (!name.starts_with(pattern.substr(0, star)))
        return false;
    for (size_t start = star; start <= name.size(); ++start)
        if (fits(name.substr(start), pattern.substr(star + 1)))
            return true;
    return false;
}

/// Adds the files below `folder` that fit; `place` is its name within the root, with a "/" at the end.
void findFiles(const fs::path& folder, const std::string& place, std::string_view pattern,
    std::vector<std::string>& found)
{
    const size_t slash = pattern.find('/');
    const std::string_view part = pattern.substr(0, slash);
    const std::string_view rest
        = slash == std::string_view::npos ? std::string_view() : pattern.substr(slash + 1);
    const bool isDeep = part == "**";
    if (isDeep)
        findFiles(folder, place, rest, found);
    std::error_code missing;
    // A folder that can't be opened counts as empty instead of throwing.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, missing)) {
        const std::string name = entry.path().filename().string();
        // Folders are only walked through and never listed themselves; files count only at the
        // last part of the pattern.
        const bool isFolder = entry.is_directory(missing);
        if (isDeep && isFolder)
            findFiles(entry, place + name + '/', pattern, found);
        else if (!isDeep && isFolder && slash != std::string_view::npos && fits(name, part))
            findFiles(entry, place + name + '/', rest, found);
        else if (!isFolder && slash == std::string_view::npos && fits(name, part))
            found.push_back(place + name);
    }
}

} // namespace

std::string Folder::pathOf(std::string_view name) const
{
    if (m_path.empty())
        throw Error(ErrorKind::InvalidState, "no folder was chosen for \"" + std::string(name) + "\"");
    // With a slash at both ends, one search finds ".." at the start, in the middle and at the end,
    // while a name like "a..b" passes.
    const std::string parts = '/' + std::string(name) + '/';
    // A zero character would end the path early in system calls, which would then use another name
    // than the one checked here.
    if (name.starts_with('/') || parts.find("/../") != std::string::npos
        || name.find('\0') != std::string_view::npos)
        throw Error(ErrorKind::Argument, "\"" + std::string(name) + "\" leads out of " + m_path);
    return m_path + '/' + std::string(name);
}

bool Folder::exists(std::string_view name) const
{
    // True for folders too.
    return access(pathOf(name).c_str(), F_OK) == 0;
}

std::string Folder::readText(std::string_view name) const
{
    return asUtf8(readFile<std::string>(pathOf(name)));
}

Bytes Folder::readBytes(std::string_view name) const
{
    return readFile<Bytes>(pathOf(name));
}

std::vector<std::string> Folder::list(std::string_view pattern) const
{
    std::vector<std::string> found;
    pathOf(pattern); // refuses what leads out
    findFiles(m_path, "", pattern, found);
    // The file system gives its entries in no certain order.
    std::sort(found.begin(), found.end());
    return found;
}

DataFolder::DataFolder(std::string path)
    : m_folder(std::move(path))
    , m_writer(std::make_unique<FileWriter>())
{
    // Without a path nothing is made, and later calls throw in `pathOf`.
    if (!m_folder.path().empty())
        makeFolder("");
}

// Defined here because destroying the `unique_ptr` needs the complete `FileWriter`, which the
// header only declares.
DataFolder::~DataFolder() = default;

const Folder& DataFolder::settled() const
{
    m_writer->finish();
    return m_folder;
}

bool DataFolder::exists(std::string_view name) const
{
    return settled().exists(name);
}

std::string DataFolder::readText(std::string_view name) const
{
    return settled().readText(name);
}

Bytes DataFolder::readBytes(std::string_view name) const
{
    return settled().readBytes(name);
}

std::vector<std::string> DataFolder::list(std::string_view pattern) const
{
    return settled().list(pattern);
}

void DataFolder::makeFolder(std::string_view name)
{
    const std::string path = m_folder.pathOf(name);
    std::error_code error;
    // Makes missing parents as well; a folder that exists is no error.
    fs::create_directories(path, error);
    if (error)
        throwFileError("make", path, error.value());
}

std::string DataFolder::changeablePath(std::string_view name) const
{
    // Names such as "", "." or "a/.." mean the root itself, which `remove` would delete with all
    // its content. The normal form serves just for this check.
    const fs::path plain = fs::path(name).lexically_normal();
    if (plain.empty() || plain == ".")
        throw Error(ErrorKind::Argument, "the whole data folder was named");
    return m_folder.pathOf(name);
}

void DataFolder::write(std::string_view name, std::string_view data)
{
    // An older queued write of the same file would otherwise finish later and replace the newer
    // data; both also use the same ".new" file.
    settled();
    replaceFile(changeablePath(name), data);
}

Task<> DataFolder::writeLater(std::string_view name, std::string data)
{
    // A bad name throws here in the call, not later in the task.
    return m_writer->add(changeablePath(name), std::move(data));
}

void DataFolder::rename(std::string_view from, std::string_view to)
{
    settled();
    const std::string path = changeablePath(from);
    if (std::rename(path.c_str(), changeablePath(to).c_str()) != 0)
        throwFileError("rename", path, errno);
}

bool DataFolder::remove(std::string_view name)
{
    settled();
    const std::string path = changeablePath(name);
    std::error_code error;
    // Counts a missing path as 0 without an error, which gives false below.
    const auto count = fs::remove_all(path, error);
    if (error)
        throwFileError("remove", path, error.value());
    return count > 0;
}

std::vector<std::string> DataFolder::removeAll(std::span<const std::string> names)
{
    std::vector<std::string> left;
    for (const std::string& name : names) {
        // One failure is logged and doesn't keep the others from being removed.
        try {
            remove(name);
        } catch (const Error& error) {
            logError(error.what());
            left.push_back(name);
        }
    }
    return left;
}

int64_t DataFolder::freeBytes() const
{
    std::error_code error;
    const fs::space_info space = fs::space(m_folder.pathOf(""), error);
    if (error)
        throwFileError("measure", m_folder.path(), error.value());
    // `available` is what a process without special rights can use, which may be less than `free`.
    return static_cast<int64_t>(space.available);
}

void DataFolder::deliver(Finish finish)
{
    // Without this wait, only writes that have already ended are delivered, and the frame isn't
    // held up by the disk.
    if (finish == Finish::All)
        m_writer->finish();
    m_writer->deliver();
}

void DataFolder::end()
{
    // First lets waiters go on with their results. One of them may queue another write: its wait
    // is then dropped, but its data still gets written.
    deliver(Finish::All);
    m_writer->cancelWaits();
}

std::string userDataFolder(std::string_view program)
{
    const char* chosen = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    // An empty variable counts as unset. With HOME "/home/player" and the program "game" the
    // result is "/home/player/.local/share/game"; without HOME it is relative to the working
    // folder.
    const std::string base = chosen && *chosen ? chosen : std::string(home ? home : ".") + "/.local/share";
    return base + '/' + std::string(program);
}

} // namespace eng
