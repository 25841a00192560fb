#pragma once

#include "services/CommerceConfig.h"

class CommerceMethods {
public:
    static CommerceConfig GetConfig();
};
