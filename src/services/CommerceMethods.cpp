/*
 * Looks up the commerce settings by key, passing a default-constructed configuration along.
 */
#include "services/CommerceMethods.h"

#include "services/CommonMethods.h"

CommerceConfig CommerceMethods::GetConfig()
{
    return CommonMethods::GetClientProperty("CommerceConfig1", CommerceConfig());
}
