/*
 * Only registers the component; its behaviour is defined in the header.
 */
#include "matchscreen/widgets/SubmitButton.h"

REGISTER_COMPONENT(SubmitButton)
