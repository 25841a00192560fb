#include "platform/text/Guid.h"

#include <random>

std::string NewGuid()
{
    static constexpr char Digits[] = "0123456789abcdef";
    std::random_device source;
    std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : guid)
        if (c == 'x')
            c = Digits[source() & 15];
        else if (c == 'y')
            c = Digits[8 | (source() & 3)];
    return guid;
}
