/*
 * Replaces the label's text with its capitals at each fit.
 */
#include "ui/fitting/texts/ToUpper.h"

#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"

REGISTER_COMPONENT(ToUpper)

void ToUpper::Fit() { text->SetText(ToUpperCase(text->GetText())); }
