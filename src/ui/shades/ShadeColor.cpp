/*
 * Only registers the component; its field and getter need no further code.
 */
#include "ui/shades/ShadeColor.h"

REGISTER_COMPONENT(ShadeColor)
