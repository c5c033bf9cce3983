// Ten million messages to three subscribers; expected to take about a second at -O2.

#include <chrono>
#include <cstdio>

#include "common/messaging/MessageRegister.h"

namespace {

using namespace Veskaran::Common;

struct Counter {
    struct Message {
        struct Counted : IMessage<Counted, void(Counter* counter, int amount)> {};
    };

    void OnCounted(Counter*, int amount) { Total += amount; }

    int64_t Total = 0;
    MessageRegister Register;
};

}  // namespace

int main() {
    constexpr int Sends = 10'000'000;
    Counter counters[3];
    for (Counter& counter : counters)
        counter.Register.Add<Counter::Message::Counted>(&counter, &Counter::OnCounted);

    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < Sends; ++i) Counter::Message::Counted::Send(&counters[0], 1);
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;

    std::printf("%d sends to 3 subscribers: %.2f s\n", Sends, taken.count());
    return counters[0].Total == Sends ? 0 : 1;
}
