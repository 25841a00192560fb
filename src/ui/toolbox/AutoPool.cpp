/*
 * Registers itself with `SystemLoader` under its object's name, then fills the pool step by step
 * once `StartLoad` is called.
 */
#include "ui/toolbox/AutoPool.h"

#include "ui/pools/PoolManager.h"
#include "ui/pools/SystemLoader.h"

REGISTER_COMPONENT(AutoPool)

void AutoPool::OnWake() { SystemLoader::Instance()->RegisterLoadable(*this, GetObject().GetName()); }

Sequence AutoPool::DoTemplates()
{
    // Each call fills the pool up to `count` copies.
    for (int count = 0; count < m_numberToPool; count += m_ratePerFrame) {
        PoolManager::Instance()->PoolTemplate(*m_templateToPool, count);
        co_await NextFrame();
    }
    // For 20 copies at 8 a frame, the loop asks for 0, 8 and 16; this call reaches 20.
    PoolManager::Instance()->PoolTemplate(*m_templateToPool, m_numberToPool);
    co_await NextFrame();
    m_loaded = true;
}
