#pragma once

#include <atomic>
#include <cstdint>

namespace OstrelRTP {

// What a connection knows of its server's clock, in milliseconds. One thread writes, any may read.
class ServerClock {
public:
    // Returns the time of the last round trip that wasn't 0.
    int64_t GetLatency() const { return m_latency; }
    // Returns by how much the server's clock is ahead of the local one.
    int64_t GetOffset() const { return m_offset; }

    // Called when the server answers with the time of its clock. `sentAt` and `now` are the local times of the request
    // and of the answer; the server is assumed to have read its clock half-way between them.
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
