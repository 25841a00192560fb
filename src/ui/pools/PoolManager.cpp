/*
 * Hands out copies of scene objects and takes them back for reuse, with one pool per original,
 * found by the original's address. Taking a copy removes it from its pool's list, so clearing a
 * pool destroys just the free copies. A copy in use is judged when it is returned: it remembers
 * its original, and is destroyed if no matching pool is found.
 */
#include "ui/pools/PoolManager.h"

#include "platform/log/Debug.h"

#include <utility>

REGISTER_COMPONENT(PoolManager)

SceneObject& PoolManager::GetFromPool(const SceneObject& original)
{
    Pool& pool = FindOrAddPool(original);
    // Copies destroyed while they were free are dropped here, until a live one turns up or the
    // list is empty.
    while (!pool.m_poolItems.empty()) {
        const Ref<PooledObject> oldest = pool.m_poolItems.front();
        pool.m_poolItems.erase(pool.m_poolItems.begin());
        if (!oldest) continue;
        oldest->GetObject().SetActive(true);
        return oldest->GetObject();
    }
    SceneObject& copy = MakeCopy(original, /*parent=*/nullptr).GetObject();
    copy.SetActive(true);
    return copy;
}

void PoolManager::ReturnToPool(SceneObject& pooledObject)
{
    PooledObject* pooled = pooledObject.GetComponent<PooledObject>();
    if (!pooled) return DebugLog::Log("Trying to pool the unpoolable...");
    Pool* pool = GetPool(pooled);
    if (!pool) return pooledObject.Destroy();
    pooledObject.SetActive(false);
    pooledObject.SetParent(&GetObject());
    pool->m_poolItems.push_back(pooled);
}

void PoolManager::PoolTemplate(const SceneObject& original, int count)
{
    Pool& pool = FindOrAddPool(original);
    // `count` is a total, not an addition: with 3 entries in the list and a count of 5, two copies
    // are made.
    while (static_cast<int>(pool.m_poolItems.size()) < count) {
        PooledObject& copy = MakeCopy(original, &GetObject());
        copy.GetObject().SetActive(false);
        pool.m_poolItems.push_back(copy);
    }
}

PooledObject& PoolManager::MakeCopy(const SceneObject& original, SceneObject* parent)
{
    PooledObject& copy = SceneObject::Instantiate(original, parent).AddComponent<PooledObject>();
    copy.m_baseTemplate = &original;
    return copy;
}

PoolManager::Pool& PoolManager::FindOrAddPool(const SceneObject& original)
{
    // An original without a pool gets an empty entry here, which the check below fills in just as
    // it replaces an outdated one.
    Pool& pool = m_poolDic[&original];
    // The pool may belong to a destroyed object that had the same address.
    if (pool.m_templateBase != &original) pool = {.m_templateBase = &original};
    return pool;
}

PoolManager::Pool* PoolManager::GetPool(const SceneObject& original)
{
    const auto found = m_poolDic.find(&original);
    return found != m_poolDic.end() && found->second.m_templateBase == &original ? &found->second : nullptr;
}

PoolManager::Pool* PoolManager::GetPool(const PooledObject* pooledObject)
{
    if (!pooledObject || !pooledObject->m_baseTemplate) return nullptr;
    Pool* pool = GetPool(*pooledObject->m_baseTemplate);
    // Only `ClearPool` makes the versions differ. `ClearAllPools`, which calls it, also removes the pool.
    return pool && pool->m_version == pooledObject->m_objectVersion ? pool : nullptr;
}

void PoolManager::ClearPool(Pool& pool)
{
    // Copies in use are out of reach here. One with version 0 no longer matches a pool raised to
    // 1, so `ReturnToPool` destroys it.
    ++pool.m_version;
    for (const Ref<PooledObject>& copy : std::exchange(pool.m_poolItems, {}))
        if (copy) copy->GetObject().Destroy();
}

void PoolManager::ClearAllPools()
{
    for (auto& [original, pool] : m_poolDic)
        ClearPool(pool);
    m_poolDic.clear();
    m_poolsWereCleared = true;
}

void PoolManager::OnUpdate()
{
    // The flag is reset first, so a subscriber that calls `ClearAllPools` causes another event at
    // the next update.
    if (std::exchange(m_poolsWereCleared, false)) PoolsWereCleared();
}
