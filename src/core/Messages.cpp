/*
 * Keeps one table for the whole program, from channel identity to signal; each channel points at
 * its place there, which subscribing fills and publishing reads.
 */
#include "core/Messages.h"

#include <unordered_map>

namespace Corvane {

namespace {

using Registry = std::unordered_map<std::string, std::shared_ptr<BaseSignal>>;

Registry& AllSignals()
{
    static Registry signals; // grows only: the places never move
    return signals;
}

} // namespace

Channel::Channel(std::string_view channelName, int lineNumber)
    : m_ChannelName(channelName)
    , m_Signals(&AllSignals()[m_ChannelName + std::to_string(lineNumber)])
{
}

void Messages::Clear()
{
    // Empties the places but keeps them, since living channels still point there.
    for (auto& [id, signal] : AllSignals())
        signal.reset();
}

} // namespace Corvane
