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
    RetryWrites();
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
    // Waits until this file isn't being written: if the disk refuses it, it is back among the waiting ones then.
    m_changed.wait(lock, [&] { return m_writing != name; });
    const auto waiting = m_waiting.find(name);
    const bool waited = waiting != m_waiting.end();
    if (waited) m_waiting.erase(waiting);
    return m_folder.Delete(name) || waited;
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
        if (m_waiting.empty() || m_isPaused) return;
        WriteWaiting(lock);
    }
}

void FileWriter::WriteWaiting(std::unique_lock<std::mutex>& lock)
{
    bool refused = false;
    m_isPaused = true; // `RetryWrites` may set it to false while a file is written
    std::string name;
    for (auto next = m_waiting.begin(); next != m_waiting.end(); next = m_waiting.upper_bound(name)) {
        auto file = m_waiting.extract(next);
        m_writing = name = file.key();
        lock.unlock();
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
    m_isPaused = m_isPaused && refused;
}
