/*
 * Registers the component that links a copy to its template.
 */
#include "ui/pools/PooledObject.h"

REGISTER_COMPONENT(PooledObject)
