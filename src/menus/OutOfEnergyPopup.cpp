#include "menus/OutOfEnergyPopup.h"

#include "platform/drawing/TextMesh.h"
#include "ui/navigation/ViewController.h"

REGISTER_COMPONENT(OutOfEnergyPopup)
