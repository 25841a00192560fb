/*
 * Only registers the component; its behaviour comes entirely from `BaseElement`.
 */
#include "helpcentre/SpaceElement.h"

REGISTER_COMPONENT(ZelCenterTool::SpaceElement)
