#include "services/commerce/CommerceMethods.h"

#include "services/settings/CommonMethods.h"

CommerceConfig CommerceMethods::GetConfig()
{
    return CommonMethods::GetClientProperty("CommerceConfig1", CommerceConfig());
}
