#include "web/TestServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>

namespace {

using namespace std::chrono_literals;

TestServer* s_Server = nullptr;

std::string Lower(std::string text)
{
    for (char& c : text)
        c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return text;
}

std::string Decode(const std::string& text)
{
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && i + 2 < text.size()) {
            plain += static_cast<char>(std::stoi(text.substr(i + 1, 2), nullptr, 16));
            i += 2;
        } else {
            plain += text[i] == '+' ? ' ' : text[i];
        }
    }
    return plain;
}

void ReadTarget(const std::string& target, TestServer::Request& request)
{
    const size_t mark = target.find('?');
    request.Path = Decode(target.substr(0, mark));
    for (size_t at = mark; at != std::string::npos;) {
        const size_t end = target.find('&', at + 1);
        const std::string pair = target.substr(at + 1, end == std::string::npos ? end : end - at - 1);
        const size_t sign = pair.find('=');
        request.Parameters[Decode(pair.substr(0, sign))]
            = sign == std::string::npos ? "" : Decode(pair.substr(sign + 1));
        at = end;
    }
}

/// False when the other side hangs up first.
bool Receive(int connection, std::string& text)
{
    char buffer[65536];
    const ssize_t size = recv(connection, buffer, sizeof buffer, 0);
    if (size > 0)
        text.append(buffer, static_cast<size_t>(size));
    return size > 0;
}

bool Read(int connection, TestServer::Request& request)
{
    std::string text;
    size_t end = 0;
    while ((end = text.find("\r\n\r\n")) == std::string::npos) {
        if (!Receive(connection, text))
            return false;
    }
    size_t line = text.find("\r\n");
    const size_t first = text.find(' ');
    const size_t second = text.find(' ', first + 1);
    request.Method = text.substr(0, first);
    request.Target = text.substr(first + 1, second - first - 1);
    ReadTarget(request.Target, request);
    while (line < end) {
        const size_t next = text.find("\r\n", line + 2);
        const size_t colon = text.find(": ", line);
        if (colon < next)
            request.Headers[Lower(text.substr(line + 2, colon - line - 2))]
                = text.substr(colon + 2, next - colon - 2);
        line = next;
    }
    const std::string length = request.Header("content-length");
    const size_t size = length.empty() ? 0 : std::stoul(length);
    while (text.size() < end + 4 + size) {
        if (!Receive(connection, text))
            return false;
    }
    request.Body = text.substr(end + 4, size);
    return true;
}

void Send(int connection, std::string_view text)
{
    while (!text.empty()) {
        const ssize_t size = send(connection, text.data(), text.size(), MSG_NOSIGNAL);
        if (size <= 0)
            return;
        text.remove_prefix(static_cast<size_t>(size));
    }
}

std::string ToText(const TestServer::Response& response, bool hasBody)
{
    std::string text = "HTTP/1.1 " + std::to_string(response.Status) + " Answer\r\nConnection: close\r\n";
    for (const eng::WebHeader& header : response.Headers)
        text += header.name + ": " + header.value + "\r\n";
    text += "Content-Length: " + std::to_string(response.Body.size()) + "\r\n\r\n";
    return hasBody ? text + response.Body : text;
}

} // namespace

std::string TestServer::Request::Header(const std::string& name) const
{
    const auto found = Headers.find(Lower(name));
    return found == Headers.end() ? "" : found->second;
}

std::string TestServer::Request::Parameter(const std::string& name) const
{
    const auto found = Parameters.find(name);
    return found == Parameters.end() ? "" : found->second;
}

TestServer::TestServer()
    : m_Socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(m_Socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(m_Socket, 64) != 0
        || getsockname(m_Socket, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw eng::Error(eng::ErrorKind::InputOutput, "no port is free for the test server");
    m_Port = ntohs(address.sin_port);
    m_Listener = std::jthread([this](const std::stop_token& stop) { Listen(stop); });
    s_Server = this;
}

TestServer::~TestServer()
{
    s_Server = nullptr;
    Go();
}

void TestServer::Go()
{
    m_IsEnding = true;
    if (m_Listener.joinable()) {
        m_Listener.request_stop();
        m_Listener.join();
        m_Connections.clear();
        close(m_Socket);
    }
}

void TestServer::On(const std::string& methodAndPath, Handler handler)
{
    const std::lock_guard lock(m_Mutex);
    m_Handlers[methodAndPath] = std::move(handler);
}

void TestServer::SetMood(Mood mood)
{
    // Those who have given up are forgotten first, or new requests would pass for them.
    const auto isUpToDate = [this] {
        const eng::Web* web = eng::Web::currentOrNone();
        return m_Silenced <= (web ? static_cast<int>(web->running()) : 0);
    };
    for (int i = 0; i < 1000 && !isUpToDate(); ++i)
        std::this_thread::sleep_for(1ms);
    m_Mood = mood;
}

void TestServer::Wake()
{
    m_Mood = Mood::Fine;
    ++m_Wakes;
}

std::vector<TestServer::Request> TestServer::Requests() const
{
    const std::lock_guard lock(m_Mutex);
    return m_Requests;
}

size_t TestServer::Count(const std::string& method, const std::string& pathBegin) const
{
    const std::lock_guard lock(m_Mutex);
    return static_cast<size_t>(std::ranges::count_if(m_Requests, [&](const Request& request) {
        return request.Method == method && request.Path.starts_with(pathBegin);
    }));
}

eng::Reach TestServer::Reach()
{
    return s_Server ? eng::Reach::ThisMachine : eng::Reach::Nowhere;
}

void TestServer::LetAnswersCome()
{
    const auto end = std::chrono::steady_clock::now() + 10s;
    while (s_Server && static_cast<int>(eng::Web::current().running()) > s_Server->m_Silenced
        && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(50us);
}

void TestServer::Listen(const std::stop_token& stop)
{
    while (!stop.stop_requested()) {
        pollfd waiting{m_Socket, POLLIN, 0};
        if (poll(&waiting, 1, 10) <= 0)
            continue;
        const int connection = accept4(m_Socket, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection < 0)
            continue;
        std::erase_if(m_Connections, [](const Connection& one) { return one.HasEnded.load(); });
        Connection& made = m_Connections.emplace_back();
        made.Thread = std::jthread([this, connection, &made] {
            Serve(connection);
            close(connection);
            made.HasEnded = true;
        });
    }
}

void TestServer::Serve(int connection)
{
    Request request;
    try {
        if (!Read(connection, request))
            return;
    } catch (const std::exception& error) { // numbers that are none
        return Send(connection, ToText({400, error.what()}, true));
    }
    {
        constexpr size_t MostKept = 20'000; // a cloud may run for days
        const std::lock_guard lock(m_Mutex);
        if (m_Requests.size() == MostKept)
            m_Requests.erase(m_Requests.begin(), m_Requests.begin() + MostKept / 2);
        m_Requests.push_back(request);
    }
    if (m_Mood == Mood::Silent) {
        const int wakes = m_Wakes;
        ++m_Silenced;
        pollfd line{connection, POLLIN | POLLRDHUP, 0};
        while (m_Wakes == wakes && !m_IsEnding && poll(&line, 1, 1) == 0) { }
        --m_Silenced;
        if (m_Wakes == wakes)
            return;
    }
    Answer(connection, request);
}

void TestServer::Answer(int connection, const Request& request)
{
    const Mood mood = m_Mood;
    if (mood == Mood::HangsUp)
        return;
    if (mood == Mood::Garbage)
        return Send(connection, "\x01\x02 what? \xff\xfe\r\n\r\n\r\n");
    Response response{404};
    if (mood == Mood::Broken) {
        response = {500, "the server is on fire"};
    } else if (mood == Mood::Nonsense) {
        response = {200, "<html><body>Welcome to the hotel's network!</body></html>"};
    } else {
        const std::lock_guard lock(m_Mutex);
        const std::string wanted = request.Method + " " + request.Path;
        const std::pair<const std::string, Handler>* best = nullptr;
        for (const auto& candidate : m_Handlers) {
            const std::string& path = candidate.first;
            const bool fits
                = path.ends_with("*") ? wanted.starts_with(path.substr(0, path.size() - 1)) : wanted == path;
            if (fits && (!best || path.size() > best->first.size()))
                best = &candidate;
        }
        try {
            if (best)
                response = best->second(request);
        } catch (const std::exception& error) {
            response = {400, error.what()};
        }
    }
    const std::string text = ToText(response, request.Method != "HEAD");
    Send(connection,
        mood == Mood::Half ? std::string_view(text).substr(0, text.size() - response.Body.size() / 2 - 1)
                           : text);
}
