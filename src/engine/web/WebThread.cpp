/*
 * Runs all transfers with curl's multi interface on one thread of its own. Other threads put a
 * Transfer into m_added under the mutex and wake the loop; run() takes the new ones over, steps
 * all of them and sleeps until something happens. The callbacks fill the answer piece by piece,
 * and finish() sets the outcome and then isDone, which hands the answer back. A transfer that was
 * given up is dropped at the next step without an outcome.
 */
#include "engine/web/WebThread.h"

#include "engine/data/Text.h"

#include <curl/curl.h>

namespace eng {

namespace {

constexpr size_t MostBytes = 64 << 20; // of one answer; a server that never ends would fill the memory

// curl calls this once for each header line, status lines included. The line is split at its first
// colon only, so a value such as a URL keeps its own; the blank line at the end has none and is
// skipped.
size_t takeHeader(const char* data, size_t, size_t size, void* target)
{
    const std::string_view line(data, size);
    WebAnswer& answer = static_cast<Transfer*>(target)->answer;
    const size_t colon = line.find(':');
    if (line.starts_with("HTTP/"))
        answer.headers.clear(); // what came before was a redirection's
    else if (colon != line.npos)
        answer.headers.push_back(
            {std::string(trimmed(line.substr(0, colon))), std::string(trimmed(line.substr(colon + 1)))});
    return size;
}

size_t takeBody(const char* data, size_t, size_t size, void* target)
{
    std::string& body = static_cast<Transfer*>(target)->answer.body;
    // The bytes are counted after unpacking. With 67,108,000 of the 67,108,864 there, a piece of
    // 1,000 is refused; curl then reports a write error, which finish() turns into BadData.
    if (body.size() + size > MostBytes)
        return 0; // ends the transfer
    body.append(data, size);
    return size;
}

/// What curl needs for one transfer.
class Easy {
public:
    explicit Easy(std::shared_ptr<Transfer> transfer)
        : m_transfer(std::move(transfer))
        , m_handle(curl_easy_init())
    {
        const WebRequest& request = m_transfer->request;
        std::string url = request.url;
        const char* protocols = "http,https";
        if (url.starts_with("tcp://")) { // this protocol only opens a line, sends a line break, and reads
            url.replace(0, 3, "gopher");
            protocols = "gopher";
        }
        set(CURLOPT_URL, url.c_str());
        set(CURLOPT_PROTOCOLS_STR, protocols);
        set(CURLOPT_REDIR_PROTOCOLS_STR, url.starts_with("https:") ? "https" : "http,https");
        set(CURLOPT_FOLLOWLOCATION, request.redirects > 0 ? 1L : 0L);
        set(CURLOPT_MAXREDIRS, static_cast<long>(request.redirects));
        set(CURLOPT_NOSIGNAL, 1L); // signals would come to any thread
        set(CURLOPT_QUICK_EXIT, 1L); // a name that nobody resolves mustn't hold up the program's end
        set(CURLOPT_ACCEPT_ENCODING, "");
        set(CURLOPT_HEADERFUNCTION, takeHeader);
        set(CURLOPT_HEADERDATA, m_transfer.get());
        set(CURLOPT_WRITEFUNCTION, takeBody);
        set(CURLOPT_WRITEDATA, m_transfer.get());
        set(CURLOPT_PRIVATE, this);
        if (url.find("://127.0.0.1") != url.npos)
            set(CURLOPT_PROXY, "");
        // With NOBODY curl doesn't wait for a body after the head. CUSTOMREQUEST merely replaces
        // the method's word.
        if (request.method == "HEAD")
            set(CURLOPT_NOBODY, 1L);
        else if (request.method != "GET")
            set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        // An empty POST or PUT comes here too. curl doesn't copy the body but reads it from the
        // request, which m_transfer keeps alive; the explicit size lets it contain zero bytes.
        if (!request.body.empty() || request.method == "POST" || request.method == "PUT") {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.data());
            m_headers = curl_slist_append(m_headers, "Expect:"); // no round trip before the body
        }
        for (const WebHeader& header : request.headers)
            m_headers = curl_slist_append(m_headers, (header.name + ": " + header.value).c_str());
        set(CURLOPT_HTTPHEADER, m_headers);
    }
    Easy(const Easy&) = delete;
    Easy& operator=(const Easy&) = delete;
    ~Easy()
    {
        // The handle still refers to the header list, so the list is freed after it.
        curl_easy_cleanup(m_handle);
        curl_slist_free_all(m_headers);
    }

    CURL* handle() const { return m_handle; }
    bool isGivenUp() const { return m_transfer->isGivenUp; }

    void finish(CURLcode result) const
    {
        WebAnswer& answer = m_transfer->answer;
        long status = 0;
        curl_easy_getinfo(m_handle, CURLINFO_RESPONSE_CODE, &status);
        answer.status = static_cast<int>(status);
        // curl's result counts before the status: a 404 that arrived whole is CURLE_OK and becomes
        // a Refusal, while one broken off halfway is NoAnswer.
        if (result == CURLE_WRITE_ERROR || result == CURLE_BAD_CONTENT_ENCODING)
            answer.outcome = WebAnswer::Outcome::BadData;
        else if (result != CURLE_OK)
            answer.outcome = WebAnswer::Outcome::NoAnswer;
        else
            answer.outcome = status >= 400 ? WebAnswer::Outcome::Refusal : WebAnswer::Outcome::Success;
        if (result != CURLE_OK)
            answer.error = curl_easy_strerror(result);
        else if (status >= 400)
            answer.error = "HTTP status " + std::to_string(status);
        // This has to stay last: as soon as the main thread sees it, it may move the answer away.
        m_transfer->isDone = true;
    }

private:
    template <class Value> void set(CURLoption option, Value value)
    {
        curl_easy_setopt(m_handle, option, value);
    }

    std::shared_ptr<Transfer> m_transfer;
    CURL* m_handle;
    curl_slist* m_headers = nullptr;
};

} // namespace

class WebThread::Multi {
public:
    Multi()
    {
        // A static local runs the global setup once in the process, before the first handle is
        // made.
        static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
        static_cast<void>(started);
        m_handle = curl_multi_init();
    }
    ~Multi()
    {
        // curl wants the easy handles out of the multi handle before that is cleaned up.
        while (!m_running.empty())
            remove(m_running.size() - 1);
        curl_multi_cleanup(m_handle);
    }

    void add(std::shared_ptr<Transfer> transfer)
    {
        m_running.push_back(std::make_unique<Easy>(std::move(transfer)));
        curl_multi_add_handle(m_handle, m_running.back()->handle());
    }
    void step()
    {
        // Backwards, so that a removal doesn't shift those still to be looked at.
        for (size_t i = m_running.size(); i-- > 0;) {
            if (m_running[i]->isGivenUp())
                remove(i);
        }
        int count = 0;
        curl_multi_perform(m_handle, &count);
        while (const CURLMsg* message = curl_multi_info_read(m_handle, &count)) {
            // Copied first, because the message doesn't outlive the removal of its handle.
            const CURLcode result = message->data.result;
            for (size_t i = 0; i < m_running.size(); ++i) {
                if (m_running[i]->handle() == message->easy_handle) {
                    m_running[i]->finish(result);
                    remove(i);
                    break;
                }
            }
        }
    }
    // Returns on network activity, on a wake, or after ten seconds at the latest. A wake that
    // comes before the poll isn't lost: it ends the next one at once.
    void wait() { curl_multi_poll(m_handle, nullptr, 0, 10'000, nullptr); }
    void wake() { curl_multi_wakeup(m_handle); }

private:
    void remove(size_t index)
    {
        // The handle has to leave the multi handle before erase destroys its Easy.
        curl_multi_remove_handle(m_handle, m_running[index]->handle());
        m_running.erase(m_running.begin() + static_cast<std::ptrdiff_t>(index));
    }

    CURLM* m_handle = nullptr;
    std::vector<std::unique_ptr<Easy>> m_running;
};

// The thread uses m_multi at once, so it is declared, and thus made, after it.
WebThread::WebThread()
    : m_multi(std::make_unique<Multi>())
    , m_thread([this](const std::stop_token& stop) { run(stop); })
{
}

WebThread::~WebThread()
{
    m_thread.request_stop();
    // Without the wake, the join could wait until the poll runs out. The stop request comes first
    // so that the woken loop sees it.
    m_multi->wake();
    m_thread.join();
}

void WebThread::add(std::shared_ptr<Transfer> transfer)
{
    {
        const std::lock_guard lock(m_mutex);
        m_added.push_back(std::move(transfer));
    }
    m_multi->wake();
}

void WebThread::wake()
{
    m_multi->wake();
}

void WebThread::run(const std::stop_token& stop)
{
    while (!stop.stop_requested()) {
        std::vector<std::shared_ptr<Transfer>> added;
        {
            const std::lock_guard lock(m_mutex);
            // The swap keeps the lock short; curl works without it, and add() never waits for a
            // transfer.
            added.swap(m_added);
        }
        for (std::shared_ptr<Transfer>& transfer : added)
            m_multi->add(std::move(transfer));
        m_multi->step();
        m_multi->wait();
    }
}

} // namespace eng
