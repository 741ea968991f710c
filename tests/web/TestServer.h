#pragma once

#include "engine/web/Web.h"

#include <atomic>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// A web server for tests, on this machine alone. It answers what the test says, or misbehaves like a real
/// one. Make it before the `TestGame` that shall reach it; while it lives, a frame of that game waits for the
/// answers that are on their way.
///
///     TestServer server;
///     server.On("POST /v1/verify", [](const auto& request) { return TestServer::Response{.Body = "{}"}; });
///     TestGame game;
///     game.Settings<BackendSetting>().m_Hostname = server.Host(); // and m_Port = server.Port()
///     server.SetMood(TestServer::Mood::Silent);
class TestServer {
public:
    struct Request {
        std::string Method, Path, Body;
        std::string Target{}; // the path and what follows it, as they were sent
        std::map<std::string, std::string> Parameters{}, Headers{}; // those of the head in lower case

        std::string Header(const std::string& name) const;
        std::string Parameter(const std::string& name) const;
    };
    struct Response {
        int Status = 200;
        std::string Body{};
        std::vector<eng::WebHeader> Headers{};
    };
    using Handler = std::function<Response(const Request&)>;

    enum class Mood {
        Fine,
        Silent, // takes requests, and answers none until `Wake`
        Half, // breaks off in the middle of its answers
        Garbage, // what it says is no HTTP
        Broken, // status 500 for everything
        Nonsense, // a success whose body is nothing that anybody asked for
        HangsUp,
    };

    TestServer();
    ~TestServer();
    TestServer(const TestServer&) = delete;
    TestServer& operator=(const TestServer&) = delete;

    /// "GET /path"; a path that ends in "*" stands for all that begin so, and the longest one answers. 404
    /// without any, 400 for what it throws. Runs on another thread, one at a time.
    void On(const std::string& methodAndPath, Handler handler);
    void SetMood(Mood mood);
    void Wake(); // answers those who wait, and is fine again
    /// Answers nobody any more: connections are refused, as if there had never been a server.
    void Go();

    const char* Host() const { return "127.0.0.1"; }
    std::string Port() const { return std::to_string(m_Port); }
    std::string Url() const { return "http://127.0.0.1:" + Port(); }
    /// What it was asked so far.
    std::vector<Request> Requests() const;
    size_t Count(const std::string& method, const std::string& pathBegin) const;

    /// How far a game may reach: nowhere without a server.
    static eng::Reach Reach();
    /// Real time for answers that are on their way.
    static void LetAnswersCome();

protected:
    /// No handler runs while it lives: for tests that look at what handlers change. Not from a handler.
    std::unique_lock<std::mutex> HoldHandlers() const { return std::unique_lock(m_Mutex); }

private:
    void Listen(const std::stop_token& stop);
    void Serve(int connection);
    void Answer(int connection, const Request& request);

    mutable std::mutex m_Mutex;
    std::map<std::string, Handler> m_Handlers;
    std::vector<Request> m_Requests;
    std::atomic<Mood> m_Mood = Mood::Fine;
    std::atomic<int> m_Silenced = 0; // requests that wait for nothing
    std::atomic<int> m_Wakes = 0;
    std::atomic<bool> m_IsEnding = false;
    int m_Socket = -1;
    int m_Port = 0;
    struct Connection {
        std::atomic<bool> HasEnded = false;
        std::jthread Thread;
    };
    std::list<Connection> m_Connections; // only the listening thread adds to them, and clears them away
    std::jthread m_Listener;
};
