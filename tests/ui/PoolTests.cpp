/*
 * Checks how copies of a template are handed out, taken back, cleared and made in advance. Copies
 * leave the free list with GetFromPool and come back with ReturnToPool, and comparing addresses
 * shows whether a copy was used again. The last test steps the world to watch AutoPool fill the
 * same PoolManager, while SystemLoader waits for it.
 */
#include "platform/log/Log.h"
#include "platform/objects/World.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/pools/PoolManager.h"
#include "ui/pools/SystemLoader.h"
#include "ui/toolbox/AutoPool.h"

namespace {

struct PoolTest : testing::Test {
    AuthoredFiles files{{"templates/row.json", R"({"children": [{"name": "text"}]})"},
                        {"templates/systems.json", R"({"components": [{"type": "SystemLoader"},
                            {"type": "AutoPool", "m_templateToPool": "template:row", "m_numberToPool": 20}]})"}};
    World world;
    PoolManager& pools = SceneObject::Create("pools").AddComponent<PoolManager>();

    size_t CountFreeCopies(const SceneObject& row)
    {
        // A template may have no pool yet, which counts as no free copies.
        const PoolManager::Pool* pool = pools.GetPool(row);
        return pool ? pool->m_poolItems.size() : 0;
    }
};

} // namespace

TEST_F(PoolTest, CopiesAreUsedAgainTheOldestFirst)
{
    const SceneObject& row = Template::Get("row");
    SceneObject& a = pools.GetFromPool(row);
    SceneObject& b = pools.GetFromPool(row);
    EXPECT_TRUE(a.IsActive());
    pools.ReturnToPool(a);
    pools.ReturnToPool(b);
    EXPECT_FALSE(a.IsActive());
    // The free copies form a queue: `a` came back first, so it goes out first.
    EXPECT_EQ(&pools.GetFromPool(row), &a);
    EXPECT_EQ(&pools.GetFromPool(row), &b);

    Log::Capture log;
    pools.ReturnToPool(pools.GetObject()); // comes from no pool
    EXPECT_TRUE(log.Contains("Trying to pool the unpoolable..."));
}

TEST_F(PoolTest, ClearingForgetsCopiesInUse)
{
    const SceneObject& row = Template::Get("row");
    // One of the three copies is taken next, so two are free when the pools are cleared.
    pools.PoolTemplate(row, 3);
    const Ref<SceneObject> used = pools.GetFromPool(row);
    int cleared = 0;
    pools.PoolsWereCleared.Add(&pools, [&] { ++cleared; });
    pools.ClearAllPools();
    // The event is raised in a later frame, not within the call.
    EXPECT_EQ(cleared, 0);
    world.Run(0.1);
    EXPECT_EQ(cleared, 1);
    EXPECT_EQ(pools.GetObject().GetChildCount(), 1u) << "free copies are left, or the copy in use is gone";
    pools.ReturnToPool(*used);
    EXPECT_FALSE(used) << "the cleared pool has taken a copy back";
}

TEST_F(PoolTest, FillsAFewCopiesAFrameWhileTheGameStarts)
{
    SceneObject& systems = AuthoredFiles::Make("systems");
    const AutoPool& pool = *systems.GetComponent<AutoPool>();
    const SystemLoader& loader = *systems.GetComponent<SystemLoader>();
    std::vector<size_t> counts;
    // The limit of ten frames ends the loop even if the pool never reports that it is loaded.
    while (!pool.IsLoaded() && counts.size() < 10) {
        world.Step();
        counts.push_back(CountFreeCopies(Template::Get("row")));
    }
    // The second 20 is there because the pool reports that it is loaded one frame after it is
    // full.
    EXPECT_EQ(counts, (std::vector<size_t>{0, 8, 16, 20, 20})) << "there aren't 8 more in each frame, up to 20";
    EXPECT_TRUE(world.RunUntil([&] { return loader.IsInitialised(); }, 1));
}
