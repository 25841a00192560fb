#include "platform/drawing/SortingGroup.h"
