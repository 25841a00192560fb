#pragma once

#include <atomic>
#include <cstdint>

namespace OstrelRTP {

// What a connection knows of its server's clock, in milliseconds. One thread writes, any may read.
class ServerClock {
public:
    // The last round trip that took any time.
    int64_t GetLatency() const { return m_latency; }
    // By how much the server's tick is ahead of the local one.
    int64_t GetOffset() const { return m_offset; }

    // An answer has come at local tick `now` to what was sent at `sentAt`. The server is taken to have read its clock
    // half-way.
    void Update(int64_t sentAt, int64_t serverTick, int64_t now)
    {
        const int64_t roundTrip = now - sentAt;
        if (roundTrip > 0) m_latency = roundTrip;
        m_offset = serverTick + (roundTrip > 0 ? roundTrip / 2 : 0) - now;
    }

private:
    std::atomic<int64_t> m_latency = 0;
    std::atomic<int64_t> m_offset = 0;
};

} // namespace OstrelRTP
