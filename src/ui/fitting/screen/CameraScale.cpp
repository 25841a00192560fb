#include "ui/fitting/screen/CameraScale.h"
