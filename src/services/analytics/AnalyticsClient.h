#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <mutex>
#include <thread>

#include "services/analytics/Parameters.h"

namespace Veskaran::Analytics {

// Posts events to the project's server from a thread of its own, as lines of JSON:
//     {"event": "Turn", "token": …, "distinct_id": …, "time": …, "properties": {…}}
// Events that the server doesn't take are tried again later, and in the next run.
class AnalyticsClient {
public:
    static constexpr size_t MaxBatchSize = 60 << 10;  // in bytes; a longer event is dropped
    static constexpr size_t MaxQueuedEvents = 5000;

    explicit AnalyticsClient(std::string url) : _url(std::move(url)) {}

    void Initialize(std::string token, const std::filesystem::path& storageDirectory);
    void Identify(std::string uniqueId) { _distinctId = std::move(uniqueId); }
    void Track(const std::string& eventName, const Parameters& properties);
    // The end: waits a moment for the server, and stores what is left.
    void FlushQueue();

private:
    static constexpr std::chrono::seconds GatheringTime{2}, RetryTime{30}, FlushTime{2};

    void Send(std::stop_token stop);
    // False when it is worth another try.
    bool Post(const std::string& batch, const std::stop_token& stop) const;

    std::string _url, _token, _distinctId;
    std::filesystem::path _unsentFile;

    std::mutex _lock;  // of the next three
    std::deque<std::string> _queue;
    bool _isFlushing = false;
    bool _hasGivenUp = false;
    std::condition_variable_any _changed;
    std::jthread _sender;
};

}  // namespace Veskaran::Analytics
