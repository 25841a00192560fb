#pragma once

#include "platform/files/DataFolder.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

// Writes the files of a folder on a thread of its own, so that no frame waits until they are safe on the disk. What the
// disk doesn't take, because it is full or locked, is kept and tried again.
class FileWriter {
public:
    // Without a thread `Write` does the work itself, and doesn't wait for the disk.
    FileWriter(DataFolder folder, bool hasThread);
    // Waits until everything is written, except for what the disk still refuses.
    ~FileWriter();
    FileWriter(const FileWriter&) = delete;
    FileWriter& operator=(const FileWriter&) = delete;

    // Replaces what still waits to be written to the same file. False if that can't be the name of a file, and while
    // the disk refuses to write.
    bool Write(std::string_view name, std::string bytes);
    // Deletes the file at once. True if there was one.
    bool Delete(std::string_view name);

    // Whether the disk refuses something.
    bool IsStuck() const;
    // Whether something will be written soon.
    bool IsBusy() const;
    void TryAgain();

private:
    void Work();
    // Tries to write every file that waits, once.
    void WriteWaiting(std::unique_lock<std::mutex>& lock);

    const DataFolder m_folder;
    mutable std::mutex m_lock;
    std::condition_variable m_changed;
    std::map<std::string, std::string, std::less<>> m_waiting; // bytes by name
    std::string m_current;                                     // the file under way
    bool m_isStuck = false;
    bool m_rests = false; // until there is a reason to try again
    bool m_ends = false;
    std::thread m_thread;
};
