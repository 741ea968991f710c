#include "engine/app/FolderClaim.h"

#include <array>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace eng {

namespace {

/// The socket in the folder, by a path that is short enough for the system wherever the folder is.
sockaddr_un addressIn(int folder)
{
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    std::snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/running", folder);
    return address;
}

} // namespace

FolderClaim::FolderClaim(const std::string& folder)
{
    std::error_code failure; // whoever writes there will tell it
    std::filesystem::create_directories(folder, failure);
    m_folder = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    m_socket = socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
}

FolderClaim::~FolderClaim()
{
    close(m_socket);
    close(m_folder);
}

bool FolderClaim::take(double patience)
{
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(patience);
    // Some file systems know no locks: there the program runs without.
    while (flock(m_folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (Clock::now() >= end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    const sockaddr_un address = addressIn(m_folder);
    unlink(address.sun_path); // of the copy before
    if (bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
        std::perror("other copies of the program can't be heard");
    return true;
}

bool FolderClaim::tell(const std::string& text) const
{
    const sockaddr_un address = addressIn(m_folder);
    return sendto(m_socket, text.data(), text.size(), 0, reinterpret_cast<const sockaddr*>(&address),
               sizeof address)
        >= 0;
}

std::vector<std::string> FolderClaim::heard() const
{
    std::vector<std::string> texts;
    std::array<char, 4096> text;
    for (ssize_t size = 0; (size = recv(m_socket, text.data(), text.size(), 0)) >= 0;)
        texts.emplace_back(text.data(), static_cast<size_t>(size));
    return texts;
}

void FolderClaim::stopListening()
{
    unlink(addressIn(m_folder).sun_path);
}

} // namespace eng
