#include "platform/text/Guid.h"

#include <random>

std::string NewGuid()
{
    static constexpr char Digits[] = "0123456789abcdef";
    std::random_device source;
    // In random ids, the format wants the 4, and a digit from 8 to b in place of the y.
    std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : guid)
        if (c == 'x')
            c = Digits[source() & 15];
        else if (c == 'y')
            c = Digits[8 | (source() & 3)];
    return guid;
}
