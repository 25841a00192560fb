#pragma once

#include "platform/files/DataFolder.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

// Writes the files of a folder on a thread of its own, so that no frame waits until they are safe on the disk. Files
// that can't be written, because the disk is full or locked, are kept in memory until `RetryWrites` or the next
// `Write`.
class FileWriter {
public:
    // Without a thread, `Write` itself writes the file, with `DataFolder::Flush::Later`.
    FileWriter(DataFolder folder, bool hasThread);
    // Tries once more to write all waiting files, and waits for that.
    ~FileWriter();
    FileWriter(const FileWriter&) = delete;
    FileWriter& operator=(const FileWriter&) = delete;

    // Replaces older bytes that are still waiting for the same file. Returns false if the name is invalid, or while
    // files can't be written; their bytes are kept for later.
    bool Write(std::string_view name, std::string bytes);
    // Deletes the file at once. True if there was one.
    bool Delete(std::string_view name);

    // Whether the last attempt to write has failed for some file.
    bool IsStuck() const;
    // Whether a file is being written, or will be without a call of `RetryWrites`.
    bool IsBusy() const;
    // Tries again to write all waiting files.
    void RetryWrites();

private:
    void Work();
    // Tries once to write every waiting file.
    void WriteWaiting(std::unique_lock<std::mutex>& lock);

    const DataFolder m_folder;
    mutable std::mutex m_lock;
    std::condition_variable m_changed;
    std::map<std::string, std::string, std::less<>> m_waiting; // bytes to write, by the file's name
    std::string m_writing; // the name of the file that is being written; empty if there is none
    bool m_isStuck = false;
    bool m_isPaused = false; // after a failure, until `RetryWrites`
    bool m_isEnding = false;
    std::thread m_thread;
};
