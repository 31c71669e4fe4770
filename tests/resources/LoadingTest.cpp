#include <gmock/gmock.h>

#include "engine/assets/AssetStore.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/UiLabel.h"
#include "resources/Shelf.h"
#include "resources/instances/GBInstanceComponent.h"

using namespace brelm;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

/// Two bundles of templates, which both use a material of a third.
struct PaintedShelf : Shelf {
  static constexpr char kPainted[] = "components: [{MeshRenderer: {material: $red.mat}}]";
  PaintedShelf()
      : Shelf({{"boxes/box.prefab", kPainted},
               {"boxes/lid.prefab", "object: lid"},
               {"balls/ball.prefab", kPainted},
               {"stones/stone.prefab", "object: stone"},
               {"paints/surface.shader", kShader},
               {"paints/red.mat", "shader: $surface.shader"}}) {}

  void request(const std::string& path, const Object* owner = nullptr) {
    loader().LoadResourceAsync(
        path, [this](const Ptr<Object>&, const std::string& name) { heard.push_back(name); },
        [this](EnumResoucesLoadError error, const std::string& name) {
          heard.push_back(concat(name, " failed ", static_cast<int>(error)));
        },
        JobPriority::Normal, owner);
  }
  std::vector<std::string> answers() {
    frames(20);
    return std::exchange(heard, {});
  }
  std::vector<std::string> heard;
};

TEST(Bundles, ABundleStaysOpenAsLongAsAnAssetNeedsIt) {
  PaintedShelf shelf;
  EXPECT_TRUE(shelf.loader().LoadResource("Box.prefab"));
  shelf.request("lid.prefab");
  shelf.request("ball.prefab");
  EXPECT_THAT(shelf.answers(), UnorderedElementsAre("lid.prefab", "ball.prefab"));
  EXPECT_EQ(shelf.bundles(), 3);

  ResLoaderManager::UnloadAssetBundleAsset("box.prefab");
  EXPECT_EQ(shelf.bundles(), 3);
  ResLoaderManager::UnloadAssetBundleAsset("lid.prefab");
  EXPECT_EQ(shelf.bundles(), 2);
  ResLoaderManager::UnloadAssetBundleAsset("ball.prefab");
  EXPECT_EQ(shelf.bundles(), 0);
  EXPECT_EQ(shelf.assets(), 0);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(Bundles, WhatACachedAssetNeedsStaysWithIt) {
  Shelf shelf({{"sets/set.prefab", "children: [{template: $box.prefab}]"},
               {"boxes/box.prefab", PaintedShelf::kPainted},
               {"boxes/lid.prefab", "object: lid"},
               {"paints/surface.shader", Shelf::kShader},
               {"paints/red.mat", "shader: $surface.shader"}});
  for (const char* path : {"set.prefab", "lid.prefab"}) EXPECT_TRUE(shelf.loader().LoadResource(path));
  ResLoaderManager::UnloadAssetBundleAsset("set.prefab");
  const Ptr<InstanceObject> box = shelf.prefabs().CreateInstance("box.prefab");
  EXPECT_TRUE(box->m_GameObject->component<Renderer>()->sharedMaterial());
  shelf.prefabs().DestroyInstance(box);
  ResourceMgr::Clear();
  ResLoaderManager::UnloadAssetBundleAsset("lid.prefab");
  EXPECT_EQ(shelf.bundles(), 0);
}

TEST(Bundles, RequestsForOneAssetShareALoadAndAreAnsweredInTheirOrderAndSpelling) {
  PaintedShelf shelf;
  shelf.request("BOX.prefab");
  shelf.request("box.prefab");
  EXPECT_THAT(shelf.answers(), ElementsAre("BOX.prefab", "box.prefab"));
  EXPECT_EQ(shelf.assets(), 1);
}

TEST(Bundles, ALoadAtOnceMayOvertakeOneThatIsUnderWay) {
  for (int frames = 0; frames < 4; ++frames) {
    PaintedShelf shelf;
    shelf.request("box.prefab");
    shelf.frames(frames);
    EXPECT_TRUE(shelf.loader().LoadResource("box.prefab")) << frames;
    EXPECT_THAT(shelf.answers(), ElementsAre("box.prefab")) << frames;
    ResLoaderManager::UnloadAssetBundleAsset("box.prefab");
    EXPECT_EQ(shelf.bundles(), 0) << frames;
  }
}

TEST(Bundles, AMissingCutOrForeignBundleFailsItsAssetAndTheQueueGoesOn) {
  enum Damage { Missing, Cut, Garbage, OfOtherAssets };
  for (const Damage damage : {Missing, Cut, Garbage, OfOtherAssets}) {
    SCOPED_TRACE(damage);
    PaintedShelf shelf;
    const std::string file = shelf.bundleFile("balls"), bytes = FileStore::read(file);
    std::filesystem::remove(file);
    if (damage == Cut) FileStore::write(file, bytes.substr(0, bytes.size() / 2));
    if (damage == Garbage) FileStore::write(file, std::string(bytes.size(), 'x'));
    if (damage == OfOtherAssets) FileStore::write(file, FileStore::read(shelf.bundleFile("boxes")));

    shelf.request("ball.prefab");
    shelf.request("stone.prefab");
    EXPECT_THAT(shelf.answers(), UnorderedElementsAre("ball.prefab failed 4", "stone.prefab"));
    EXPECT_TRUE(shelf.loader().LoadingQueueIsEmpty());
    EXPECT_EQ(shelf.bundles(), 1);
    EXPECT_FALSE(shelf.loader().LoadResource("ball.prefab"));
    TestStage::takeErrors();
  }
}

TEST(Bundles, APathThatTheDatabaseLacksFailsInsideTheCall) {
  PaintedShelf shelf;
  EXPECT_FALSE(shelf.loader().LoadResource("ghost.prefab"));
  shelf.request("ghost.prefab");
  EXPECT_THAT(shelf.heard, ElementsAre("ghost.prefab failed 2"));
}

TEST(Bundles, WhoCancelsHearsNothingAndOthersStillDo) {
  PaintedShelf shelf;
  const auto leaver = make<Object>(), stayer = make<Object>();
  shelf.request("box.prefab", leaver.raw());
  shelf.request("Box.prefab", stayer.raw());
  shelf.request("ball.prefab", leaver.raw());
  shelf.loader().CancelLoadingJob("box.prefab", leaver.raw());
  shelf.loader().CancelLoadingJob("ball.prefab", leaver.raw());
  EXPECT_THAT(shelf.answers(), ElementsAre("Box.prefab"));
  EXPECT_EQ(shelf.assets(), 1);

  shelf.request("ball.prefab");
  EXPECT_THAT(shelf.answers(), ElementsAre("ball.prefab"));
}

TEST(Bundles, ALoadThatIsDroppedAtAnyStepLeavesNothingOpen) {
  PaintedShelf shelf;
  for (int frames = 0; frames < 6; ++frames) {
    shelf.prefabs().LoadPrefabAsync("box.prefab", nullptr);
    shelf.frames(frames);
    ResourceMgr::Clear();
    shelf.frames(10);
    ResourceMgr::Clear();
    EXPECT_EQ(shelf.bundles(), 0) << frames;
  }
}

TEST(Bundles, ACallbackThatThrowsStopsNobodyElse) {
  PaintedShelf shelf;
  shelf.loader().LoadResourceAsync("box.prefab",
                                   [](const Ptr<Object>&, const std::string&) { throw InvalidOperation("clumsy"); });
  shelf.request("box.prefab");
  shelf.request("stone.prefab");
  EXPECT_THAT(shelf.answers(), UnorderedElementsAre("box.prefab", "stone.prefab"));
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre(testing::HasSubstr("clumsy")));
}

TEST(Instances, ARecycledOneIsLentAgainAndItsTemplateGoesSomeTimeAfterTheLast) {
  PaintedShelf shelf;
  const Ptr<InstanceObject> box = shelf.prefabs().CreateInstance("box.prefab");
  const Ptr<SceneObject> object = box->m_GameObject;
  shelf.prefabs().RecycleInstance(box);
  shelf.prefabs().RecycleInstance(box);
  EXPECT_EQ(shelf.prefabs().CreateInstance("box.prefab")->m_GameObject, object);
  const Ptr<InstanceObject> second = shelf.prefabs().CreateInstance("box.prefab");
  EXPECT_NE(second->m_GameObject, object);

  shelf.prefabs().DestroyInstance(box);
  shelf.prefabs().DestroyInstance(second);
  shelf.frames(1000);
  EXPECT_EQ(shelf.assets(), 1);
  shelf.frames(1000);
  EXPECT_EQ(shelf.bundles(), 0);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(Instances, LettersOfAnyCaseNameTheSameTemplate) {
  PaintedShelf shelf;
  const Ptr<InstanceObject> box = shelf.prefabs().CreateInstance("box.prefab");
  shelf.prefabs().DestroyInstance(shelf.prefabs().CreateInstance("BOX.prefab"));
  ResourceMgr::ClearNoUse();
  EXPECT_TRUE(box->m_GameObject->component<Renderer>()->sharedMaterial());
  EXPECT_TRUE(shelf.prefabs().CreateInstance("Box.prefab"));
}

/// All that a tree's objects and components say of themselves, but for their numbers.
std::string describe(const SceneObject& top) {
  std::string all;
  const std::function<std::string(const Value&)> say = [&](const Value& value) -> std::string {
    Object* object = value.objectOrNull();
    if (!object)
      return value.kind() == Value::Kind::Text ? value.text() : value.isNumber() ? concat(value.number()) : "";
    if (const auto* component = dynamic_cast<const Component*>(object)) return component->object()->name();
    if (const auto* asset = dynamic_cast<const Asset*>(object)) return concat(asset->name(), asset->path());
    std::string parts;
    if (const auto* list = dynamic_cast<const ValueList*>(object))
      for (const Value& item : list->items) parts += say(item) + ",";
    if (const TypeInfo* type = dynamic_cast<const Box*>(object) ? TypeRegistry::of(*object) : nullptr)
      for (const FieldInfo* field : type->fields()) parts += say(field->get(*object)) + " ";
    return parts;
  };
  for (const Ptr<Transform>& place : top.componentsInChildren<Transform>(true)) {
    const SceneObject& object = *place->object();
    all += concat("\n", object.name(), " ", object.tag(), " ", object.layer(), " ", object.isActive());
    for (const Ptr<Component>& component : object.components<Component>()) {
      if (as<GBInstanceComponent>(component)) continue;
      all += concat("\n  ", component->componentClass().name(), " ", component->enabled());
      for (const FieldInfo* field : TypeRegistry::nearest(*component)->fields())
        if (field->set) all += concat(" ", field->name, "=", say(field->get(*component)));
    }
  }
  return all;
}

TEST(Instances, WhatItsUsersLeaveOnOneIsGoneForTheNext) {
  Shelf shelf({{"boxes/box.prefab", R"(components: [{BoxCollider: {size: [1, 2, 3]}}]
children:
  - {object: lid, components: [{MeshRenderer: {material: $red.mat}}, {Light: {range: 4}}]}
  - {object: label, layer: 5, active: false, components: [{UiLabel: {text: box, color: [1, 0, 0, 1]}}]})"},
               {"boxes/lamp.prefab", "object: lamp"},
               {"paints/surface.shader", Shelf::kShader},
               {"paints/red.mat", "shader: $surface.shader"}});
  const Ptr<InstanceObject> box = shelf.prefabs().CreateInstance("box.prefab");
  const Ptr<SceneObject> object = box->m_GameObject;
  const std::string fresh = describe(*object);

  const Ptr<Transform> lid = object->transform()->find("lid"), label = object->transform()->find("label");
  label->object()->setActive(true);
  label->object()->component<UiLabel>()->setText("mine");
  label->object()->component<UiLabel>()->setColor(Color::white);
  label->setParent(lid);
  label->setLocalScale({2, 2, 2});
  lid->object()->setName("hat");
  lid->object()->setTag("Fx");
  lid->object()->setLayer(9);
  lid->object()->component<Light>()->setEnabled(false);
  lid->object()->component<Renderer>()->material()->setColor(Color::black);
  lid->object()->component<Renderer>()->shadowMode = Renderer::ShadowMode::Off;
  lid->object()->addComponent<Light>();
  object->component<BoxCollider>()->size = Vector3::one;
  object->transform()->setPosition({7, 7, 7});
  const Ptr<SceneObject> node = SceneObject::create("node", object->transform());
  const Ptr<InstanceObject> lamp =
      shelf.prefabs().CreateInstance("lamp.prefab", RessStorgeType::RST_Never, node->transform());
  const Ptr<SceneObject> copy = lamp->m_GameObject->clone(object->transform());
  const LifePtr<SceneObject> loan = object;
  shelf.prefabs().RecycleInstance(box);
  EXPECT_FALSE(loan);
  EXPECT_FALSE(node);
  EXPECT_FALSE(copy);
  EXPECT_TRUE(lamp->m_GameObject->isActive()) << "it is somebody else's";

  EXPECT_EQ(shelf.prefabs().CreateInstance("box.prefab")->m_GameObject, object);
  EXPECT_EQ(describe(*object), fresh);

  // One that has lost a part is not lent any more.
  destroyNow(lid->object());
  shelf.prefabs().RecycleInstance(box);
  EXPECT_NE(shelf.prefabs().CreateInstance("box.prefab")->m_GameObject, object);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(Instances, WhatAPlaceholderHasBroughtGoesBackWithItsHost) {
  Shelf shelf({{"boxes/box.prefab", "children: [{object: top, components: [{PrefabRef: {resourcePath: lid.prefab}}]}]"},
               {"boxes/lid.prefab", "object: lid"}});
  make<ResourceMgr>()->Init();
  const Ptr<InstanceObject> box = shelf.prefabs().CreateInstance("box.prefab");
  shelf.frames(1);
  const Ptr<SceneObject> lid = box->m_GameObject->transform()->find("top")->object();
  shelf.prefabs().RecycleInstance(box);
  EXPECT_FALSE(lid->isActive());
  EXPECT_EQ(shelf.prefabs().CreateInstance("lid.prefab")->m_GameObject, lid);
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(Instances, OneThatWasDestroyedInsideAnotherIsNotLentAgain) {
  PaintedShelf shelf;
  const Ptr<InstanceObject> box = shelf.prefabs().CreateInstance("box.prefab");
  const Ptr<InstanceObject> lid =
      shelf.prefabs().CreateInstance("lid.prefab", RessStorgeType::RST_Never, box->m_GameObject->transform());
  shelf.prefabs().DestroyInstance(box);
  shelf.prefabs().RecycleInstance(lid);
  EXPECT_NE(shelf.prefabs().CreateInstance("lid.prefab"), lid);
}

TEST(Instances, ResidencyDecidesWhatOutlivesAChangeOfScenes) {
  using enum RessStorgeType;
  PaintedShelf shelf;
  const auto make = [&](const char* path, RessStorgeType residency) {
    return shelf.prefabs().CreateInstance(path, residency)->m_GameObject;
  };
  const auto never = make("box.prefab", RST_Never), scene = make("lid.prefab", RST_ChangeScene),
             used = make("ball.prefab", RST_Use), always = make("stone.prefab", RST_Always);
  shelf.prefabs().Clear();
  shelf.frames(1);
  EXPECT_FALSE(never);
  EXPECT_FALSE(scene);
  EXPECT_TRUE(used);
  EXPECT_TRUE(always);
  EXPECT_EQ(shelf.assets(), 2);
}

TEST(Instances, ARequestThatIsCancelledDuringTheLoadHearsNothing) {
  PaintedShelf shelf;
  int arrived = 0;
  const auto count = [&](const Ptr<InstanceObject>&, const Ptr<Object>&) { ++arrived; };
  AssetStore::holdBack("box.prefab");
  const uint32_t first = shelf.prefabs().CreateInstanceAsync("box.prefab", count);
  shelf.prefabs().CreateInstanceAsync("box.prefab", count);
  shelf.frames(10);
  EXPECT_EQ(arrived, 0);
  shelf.prefabs().CancelAsyncInstanceCallBack(first);
  AssetStore::letGo("box.prefab");
  shelf.frames(10);
  EXPECT_EQ(arrived, 1);
}

TEST(Instances, PrewarmingMakesOnlyWhatThePoolLacks) {
  PaintedShelf shelf;
  int made = 0, reports = 0;
  for (const auto& [num, atOnce] : {std::pair(3, false), std::pair(5, true), std::pair(2, true)}) {
    shelf.prefabs().PreWarmInstance(
        "box.prefab", num, atOnce, [&](const Ptr<InstanceObject>&) { ++made; }, [&](const std::string&) { ++reports; });
    shelf.frames(20);
  }
  EXPECT_EQ(made, 5);
  EXPECT_EQ(reports, 3);
  EXPECT_EQ(shelf.prefabs().GetInstanceNum("box.prefab"), 5);
}

}  // namespace
