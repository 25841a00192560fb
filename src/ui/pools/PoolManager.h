#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"
#include "ui/pools/PooledObject.h"

#include <unordered_map>
#include <vector>

// Keeps copies of templates ready, so that long lists needn't make new ones each time they are shown. The original of
// the copies is a loaded template, `Template::Get("card_row")`, or any object of the scene.
class PoolManager : public Singleton<PoolManager> {
public:
    struct Pool {
        int m_version = 0; // one higher each time the pool is cleared
        Ref<const SceneObject> m_templateBase;
        std::vector<Ref<PooledObject>> m_poolItems; // free copies, the oldest first
    };

    // Raised in the first frame after `ClearAllPools`.
    Event<> PoolsWereCleared;

    // Returns an active copy, a new one if none is free. The caller has to set its parent.
    SceneObject& GetFromPool(const SceneObject& original);
    // Keeps the copy for a later `GetFromPool`, or destroys the copy if there is no pool for it any more.
    void ReturnToPool(SceneObject& pooledObject);
    // Makes copies until that many are free.
    void PoolTemplate(const SceneObject& original, int count);
    // Both return null if there is no pool, the second also if the copy doesn't belong to the pool any more.
    Pool* GetPool(const SceneObject& original);
    Pool* GetPool(const PooledObject* pooledObject);
    void ClearPool(Pool& pool);
    void ClearAllPools();

protected:
    void OnUpdate() override;

private:
    Pool& FindOrAddPool(const SceneObject& original);
    PooledObject& MakeCopy(const SceneObject& original, SceneObject* parent);

    std::unordered_map<const SceneObject*, Pool> m_poolDic;
    bool m_poolsWereCleared = false;
    PUBLISH(PoolManager, Singleton<PoolManager>)
};
