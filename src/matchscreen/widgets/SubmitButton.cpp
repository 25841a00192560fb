#include "matchscreen/widgets/SubmitButton.h"
