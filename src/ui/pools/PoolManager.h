#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"
#include "ui/pools/PooledObject.h"

#include <unordered_map>
#include <vector>

// Keeps copies of templates ready, so that long lists needn't make new ones each time they are shown. A template is a
// loaded one, `Template::Get("card_row")`, or any object of the scene.
class PoolManager : public Singleton<PoolManager> {
public:
    struct Pool {
        int m_version = 0; // one higher after each clearing
        Ref<const SceneObject> m_templateBase;
        std::vector<Ref<PooledObject>> m_poolItems; // free copies, the oldest first
    };

    // On the first frame after `ClearAllPools`.
    Event<> PoolsWereCleared;

    // An active copy, new if none is free. The caller gives it its parent.
    SceneObject& GetFromPool(const SceneObject& original);
    // For the next `GetFromPool`. Destroyed if its pool was cleared for good meanwhile.
    void ReturnToPool(SceneObject& pooledObject);
    // Makes copies until that many are free.
    void PoolTemplate(const SceneObject& original, int count);
    // Null if there is none.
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
