/*
 * Names the new thread from inside, before its work starts, because `pthread_self` means the
 * thread that calls it.
 */
#include "platform/tasks/NamedThread.h"

#include <pthread.h>

std::thread StartNamedThread(std::string name, std::function<void()> work)
{
    return std::thread([name = std::move(name), work = std::move(work)] {
        constexpr size_t LongestName = 15; // the system refuses more
        pthread_setname_np(pthread_self(), name.substr(0, LongestName).c_str());
        work();
    });
}
