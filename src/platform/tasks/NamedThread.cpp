#include "platform/tasks/NamedThread.h"

#include <pthread.h>

std::thread StartNamedThread(std::string name, std::function<void()> work)
{
    return std::thread([name = std::move(name), work = std::move(work)] {
        pthread_setname_np(pthread_self(), name.substr(0, 15).c_str());
        work();
    });
}
