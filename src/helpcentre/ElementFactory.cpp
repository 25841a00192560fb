/*
 * Registers the factory as a component; its template method stays in the header.
 */
#include "helpcentre/ElementFactory.h"

REGISTER_COMPONENT(ZelCenterTool::ElementFactory)
