#include "platform/files/FileWriter.h"

#include "platform/tasks/NamedThread.h"

#include <utility>

FileWriter::FileWriter(DataFolder folder, bool hasThread) : m_folder(std::move(folder))
{
    if (hasThread) m_thread = StartNamedThread("files", [this] { Work(); });
}

FileWriter::~FileWriter()
{
    RetryWrites();
    if (!m_thread.joinable()) return;
    {
        const std::lock_guard lock(m_lock);
        m_isEnding = true;
    }
    m_changed.notify_all();
    m_thread.join();
}

bool FileWriter::Write(std::string_view name, std::string bytes)
{
    if (!DataFolder::IsValidName(name)) return false;
    {
        const std::lock_guard lock(m_lock);
        m_waiting.insert_or_assign(std::string(name), std::move(bytes));
    }
    RetryWrites(); // also makes the first attempt for the new bytes
    return !IsStuck();
}

void FileWriter::RetryWrites()
{
    std::unique_lock lock(m_lock);
    m_isPaused = false;
    if (m_thread.joinable())
        m_changed.notify_all();
    else
        WriteWaiting(lock);
}

bool FileWriter::Delete(std::string_view name)
{
    std::unique_lock lock(m_lock);
    // Waits until this file isn't being written. If that write fails, the file is in `m_waiting` again by then.
    m_changed.wait(lock, [&] { return m_writing != name; });
    const auto waiting = m_waiting.find(name);
    const bool wasWaiting = waiting != m_waiting.end();
    if (wasWaiting) m_waiting.erase(waiting);
    return m_folder.Delete(name) || wasWaiting;
}

bool FileWriter::IsStuck() const
{
    const std::lock_guard lock(m_lock);
    return m_isStuck;
}

bool FileWriter::IsBusy() const
{
    const std::lock_guard lock(m_lock);
    return !m_isStuck && (!m_waiting.empty() || !m_writing.empty());
}

void FileWriter::Work()
{
    std::unique_lock lock(m_lock);
    while (true) {
        m_changed.wait(lock, [this] { return m_isEnding || (!m_waiting.empty() && !m_isPaused); });
        const bool nothingToWrite = m_waiting.empty() || m_isPaused;
        if (nothingToWrite) return; // the wait has ended because the writer is being destroyed
        WriteWaiting(lock);
    }
}

void FileWriter::WriteWaiting(std::unique_lock<std::mutex>& lock)
{
    bool refused = false;
    // After a failure, the files wait until `RetryWrites` sets this to false. If `RetryWrites` is called while a file
    // is being written here, the files are tried again at once.
    m_isPaused = true;
    std::string name; // of the last file that was tried; other threads may change the map during a write
    for (auto next = m_waiting.begin(); next != m_waiting.end(); next = m_waiting.upper_bound(name)) {
        auto file = m_waiting.extract(next);
        m_writing = name = file.key();
        lock.unlock();
        // Without a thread the game itself waits for the write, which must then be quick.
        const auto flush = m_thread.joinable() ? DataFolder::Flush::Now : DataFolder::Flush::Later;
        const bool written = m_folder.Write(name, file.mapped(), flush);
        lock.lock();
        m_writing.clear();
        m_changed.notify_all();
        if (written) continue;
        refused = true;
        m_waiting.insert(std::move(file)); // does nothing if newer bytes for the same file are waiting by now
    }
    m_isStuck = refused;
    m_isPaused = m_isPaused && refused; // stays false if `RetryWrites` was called meanwhile
}
