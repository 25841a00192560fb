/*
 * Yields an action's number, either fixed or drawn anew from its authored range.
 */
#include "services/bots/AIScript.h"

#include "platform/objects/Random.h"

float AIAction::GetFloatValue() const
{
    return m_floatValueType == AIScript::FloatValueType::RandomBetweenTwoConstants
               ? Random::Range(m_floatRangeMin, m_floatRangeMax)
               : m_floatValue;
}
