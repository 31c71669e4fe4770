/*
 * Checks scene helpers and the prefab pools on a test stage. A prefab pool is a component that
 * clones its Prefab when it has nothing idle, and it switches clones off as they come back and on
 * as they leave. PrefabPoolHelper puts such pools behind string keys, so a caller needs the key
 * alone.
 */
#include <gtest/gtest.h>

#include "core/CoreModule.h"
#include "core/pools/M2Utils/AutoReturnObjectPool.h"
#include "core/pools/M2Utils/PoolManager.h"
#include "core/pools/M2Utils/PrefabPoolHelper.h"
#include "core/text/CommonStringBuilder.h"
#include "core/tools/CMonoData.h"
#include "core/tools/NullUtil.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

using namespace brelm;
using namespace brelm::M2Utils::Pool;

namespace {

struct Arrow : Object {};

struct SceneToolsTest : testing::Test {
  Ptr<ScenePrefabObjectPool> newPool(const Ptr<SceneObject>& prefab) {
    const auto pool = SceneObject::create("pool")->addComponent<ScenePrefabObjectPool>();
    pool->Prefab = prefab;
    return pool;
  }
  TestStage stage;
};

TEST_F(SceneToolsTest, ADestroyedObjectIsNull) {
  const Ptr<SceneObject> object = SceneObject::create("object");
  EXPECT_FALSE(NullUtil::IsNull(object));
  destroyNow(object);
  // The pointer still refers to the object; being destroyed is what makes it count as null.
  EXPECT_TRUE(NullUtil::IsNull(object));
}

TEST_F(SceneToolsTest, PoolSwitchesItsClonesOnAndOff) {
  const auto pool = newPool(SceneObject::create("arrow"));
  const Ptr<SceneObject> arrow = pool->Get();
  EXPECT_TRUE(arrow->activeSelf());
  EXPECT_TRUE(pool->Return(arrow));
  EXPECT_FALSE(arrow->activeSelf());
  pool->PreWarm(2);
  // The returned arrow and 2 warmed clones make 3. The arrow went in first, so it comes out first.
  EXPECT_EQ(pool->Count(), 3);
  EXPECT_EQ(pool->Get(), arrow);
  EXPECT_FALSE(pool->Return(nullptr));
  EXPECT_FALSE(newPool(nullptr)->Get());
}

TEST_F(SceneToolsTest, NewPoolOfAKeyReplacesTheOldOne) {
  const auto first = newPool(SceneObject::create("a")), second = newPool(SceneObject::create("b"));
  PrefabPoolHelper::RegisterPrefabPool("key", first);
  PrefabPoolHelper::RegisterPrefabPool("key", second);
  stage.frame();
  // Nobody cleared this pointer. It tests false because the replaced pool was destroyed by the end
  // of the frame.
  EXPECT_FALSE(first);
  EXPECT_EQ(PrefabPoolHelper::GetPrefabObject("key")->name(), "b(Clone)");
  EXPECT_FALSE(PrefabPoolHelper::GetPrefabObject("other"));
  // The template is asleep, yet what the pool gives out must be active. The asset is stored with
  // its ending and registered without it.
  AssetStore::add("arrow.prefab", make<Template>(SceneObject::createAsleep("arrow")));
  PrefabPoolHelper::RegisterPrefabPool("arrow", "arrow");
  EXPECT_TRUE(PrefabPoolHelper::GetPrefabObject("arrow")->isActive());
  // A missing asset does not fail at registration; it shows as null when an object is asked for.
  PrefabPoolHelper::RegisterPrefabPool("none", "none");
  EXPECT_FALSE(PrefabPoolHelper::GetPrefabObject("none"));
}

TEST_F(SceneToolsTest, SecondLibraryKeepsToItsLimitAndTells) {
  const auto pool = make<ObjectPool<Arrow>>([] { return make<Arrow>(); }, 2);
  int returned = 0;
  pool->onTryReturnObjectToPool = [&](const Ptr<Arrow>&) { ++returned; };
  pool->PreWarm(3);
  EXPECT_EQ(pool->Count(), 2);
  // The callback also hears of the third object, which the limit of 2 turns away.
  EXPECT_EQ(returned, 3);
  M2Utils::Pool::PoolManager::Instance().GetObject<CMonoData>();
  EXPECT_EQ(TestStage::takeLog().back().text,
            "type:brelm::CMonoData not implements `IPoolable` interface, create a normal Pool");
}

TEST_F(SceneToolsTest, FindsPlacesAndComponents) {
  registerCore();
  const auto parent = SceneObject::create("parent");
  Ptr<SceneObject> child;
  for (const bool isActive : {true, false, true}) {
    child = SceneObject::create("child", parent->transform());
    child->setActive(isActive);
  }
  const auto data = child->addComponent<CMonoData>();
  // Siblings that are switched off are not counted: the children are on, off, on, so the third has
  // index 1, not 2. A transform without a parent gives 0.
  EXPECT_EQ(CommonStringBuilder::GetSiblingActiveIndex(child->transform()), 1);
  EXPECT_EQ(CommonStringBuilder::GetSiblingActiveIndex(parent->transform()), 0);
  EXPECT_EQ(CommonStringBuilder::GetComponentInChildren<CMonoData>(parent->transform(), "CMonoData"), data);
  EXPECT_FALSE(CommonStringBuilder::GetComponentInChildren<CMonoData>(parent->transform(), "Other"));
}

}  // namespace
