/*
 * Hands links to the desktop's opener and makes text fit to stand in one. OpenOnDesktop checks the
 * scheme before it starts a process; ToLinkText is independent of it and works byte by byte.
 */
#include "platform/DesktopLink.h"

#include "engine/base/Log.h"

#include <spawn.h>
#include <sys/wait.h>
#include <thread>

extern char** environ;

namespace Corvane {

bool OpenOnDesktop(const std::string& link)
{
    if (!link.starts_with("https://") && !link.starts_with("mailto:")) {
        eng::logError("only web pages and mails are opened, not " + link.substr(0, link.find(':')));
        return false;
    }
    // No shell reads the link: it goes to the program as it stands.
    std::string program = "xdg-open", argument = link;
    char* const arguments[] = {program.data(), argument.data(), nullptr};
    pid_t opener = 0;
    // The error comes back as the result, not in errno. Success means only that the opener
    // started, not that it showed the link.
    if (const int error = posix_spawnp(&opener, program.c_str(), nullptr, nullptr, arguments, environ)) {
        eng::logWarning("the desktop opens no links: " + std::string(std::strerror(error)));
        return false;
    }
    std::thread([opener] { waitpid(opener, nullptr, 0); }).detach(); // else it would stay as a zombie
    return true;
}

std::string ToLinkText(std::string_view text)
{
    constexpr std::string_view Digits = "0123456789ABCDEF";
    std::string safe;
    for (const char letter : text) {
        const auto byte = static_cast<unsigned char>(letter);
        // Bytes from 128 on are escaped one at a time, so "é" in UTF-8 (C3 A9) becomes "%C3%A9".
        if (byte < 128
            && (std::isalnum(byte) || std::string_view("-._~").find(letter) != std::string_view::npos))
            safe += letter;
        else
            safe += {'%', Digits[byte >> 4], Digits[byte & 15]};
    }
    return safe;
}

} // namespace Corvane
