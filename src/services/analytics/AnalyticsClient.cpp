/*
 * Queues events as lines of JSON and posts them in batches from a background thread. Initialize
 * puts the last run's leftovers into the queue before it starts the thread, Track appends to the
 * back, and Send takes lines off the front once the server has settled them. FlushQueue ends the
 * thread and writes what remains to the file that the next Initialize reads. The queue and both
 * flags are shared under one lock, and one condition variable announces their changes.
 */
#include "services/analytics/AnalyticsClient.h"

#include <fstream>
#include <sstream>

#include "common/saving/JsonText.h"
#include "services/playfab/UtcTime.h"
#include "services/web/WebRequest.h"
#include "vantle/core/Clock.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::Analytics {

namespace {

struct TrackedEvent {
    std::string event, token, distinct_id;
    int64_t time = 0;
    Parameters properties;

    SAVED_RECORD(TrackedEvent)
};

SAVED_MEMBERS(TrackedEvent, event, token, distinct_id, time, properties)

}  // namespace

void AnalyticsClient::Initialize(std::string token, const std::filesystem::path& storageDirectory) {
    _token = std::move(token);
    _unsentFile = storageDirectory / "analytics-unsent.jsonl";
    std::istringstream unsent(Vantle::ReadFile(_unsentFile).value_or(""));
    // The properties come last in an event, so a whole line closes two braces, and a line cut
    // short is normally left out. The strict size limit leaves room for the newline put back:
    // 61439 bytes become 61440, which just fits a batch.
    for (std::string line; _queue.size() < MaxQueuedEvents && std::getline(unsent, line);)
        if (line.ends_with("}}") && line.size() < MaxBatchSize) _queue.push_back(line + "\n");
    std::error_code ignored;
    // FlushQueue doesn't touch the file when the queue is empty, so a file left here would be sent
    // again in the next run.
    std::filesystem::remove(_unsentFile, ignored);
    _sender = std::jthread([this](std::stop_token stop) { Send(stop); });
}

void AnalyticsClient::Track(const std::string& eventName, const Parameters& properties) {
    const TrackedEvent event{eventName, _token, _distinctId, VantleCommon::UtcTime::Now().Seconds,
                             properties};
    std::string line = Common::ToJson(event) + "\n";
    const std::lock_guard lock(_lock);
    // A line longer than a batch must not get in: Send could never take it, and it would block
    // those behind it.
    if (line.size() <= MaxBatchSize && _queue.size() < MaxQueuedEvents) _queue.push_back(std::move(line));
    _changed.notify_all();
}

// A clock that runs by frames waits for the server's answer, so that what arrives doesn't depend on the
// machine's speed.
void AnalyticsClient::FlushQueue() {
    if (!_sender.joinable()) return;
    {
        const auto isSettled = [this] { return _queue.empty() || _hasGivenUp; };
        std::unique_lock lock(_lock);
        _isFlushing = true;
        _changed.notify_all();
        if (Vantle::Clock::CaptureFrameRate() > 0)
            _changed.wait(lock, isSettled);
        else
            _changed.wait_for(lock, FlushTime, isSettled);
    }
    // Assigning an empty jthread asks the old one to stop and joins it, so the queue can be read
    // below without the lock.
    _sender = {};
    if (_queue.empty()) return;
    std::ofstream unsent(_unsentFile);
    for (const std::string& line : _queue) unsent << line;
}

void AnalyticsClient::Send(std::stop_token stop) {
    std::unique_lock lock(_lock);
    // Sleeps without holding the lock. It ends early at a stop, and once flushing has begun it
    // doesn't sleep at all.
    const auto rest = [&](std::chrono::seconds time) {
        _changed.wait_for(lock, stop, time, [this] { return _isFlushing; });
    };
    while (!_hasGivenUp && _changed.wait(lock, stop, [this] { return !_queue.empty(); })) {
        rest(GatheringTime);
        // The lines stay in the queue, for FlushQueue to store.
        if (stop.stop_requested()) return;
        std::string batch;
        size_t count = 0;
        // Takes whole lines while they fit. Of lines with 30000, 30000 and 2000 bytes it takes
        // two, since 62000 is over 61440.
        while (count < _queue.size() && batch.size() + _queue[count].size() <= MaxBatchSize)
            batch += _queue[count++];
        // Track needn't wait for the network. It only appends, so the first lines of the queue are
        // still this batch when the lock is taken again.
        lock.unlock();
        const bool isSettled = Post(batch, stop);
        lock.lock();
        if (isSettled) _queue.erase(_queue.begin(), _queue.begin() + ptrdiff_t(count));
        // A failure during the flush ends the loop and wakes FlushQueue early. Before that, the
        // same lines are tried again after the rest.
        _hasGivenUp = !isSettled && _isFlushing;
        _changed.notify_all();
        if (!isSettled) rest(RetryTime);
    }
}

bool AnalyticsClient::Post(const std::string& batch, const std::stop_token& stop) const {
    VantleCommon::WebRequest request({_url, batch, {{"Content-Type", "application/x-ndjson"}}, 20});
    while (!request.IsDone() && !stop.stop_requested())
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    return request.ResponseCode() == 200 || request.ResponseCode() == 400;  // which would stay malformed
}

}  // namespace Veskaran::Analytics
