/*
 * Shows a "1" on a button once IsDue() holds, until the first click on it stores SeenKey() among
 * the preferences.
 */
#include "home/records/FirstVisitBadge.h"

#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(FirstVisitBadge)

void FirstVisitBadge::OnStart()
{
    // IsDue() isn't asked here, since it may come true at a later OnEnable().
    if (!Preferences::Current().Has(SeenKey())) m_buttonClicked->OnClick.Add(this, &FirstVisitBadge::OnClick);
}

void FirstVisitBadge::OnEnable()
{
    if (Preferences::Current().Has(SeenKey()) || !IsDue()) return;
    m_label->SetText("1");
    m_badge->SetActive(true);
    visible = true;
}

void FirstVisitBadge::OnClick()
{
    if (!std::exchange(visible, false)) return; // the badge wasn't shown
    m_badge->SetActive(false);
    Preferences::Current().Set(SeenKey(), "true");
}
