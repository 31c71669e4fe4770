#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <set>

#include "client/Player.h"
#include "engine/render/DrawLog.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/TreeCopy.h"
#include "engine/ui/controls/UiCallbacks.h"
#include "resources/bundles/AssetBundleManager.h"
#include "resources/instances/PrefabLoaderManager.h"

namespace brelm {
namespace {

using engine::Box;
using engine::Component;
using engine::ComponentClass;
using engine::FieldInfo;
using engine::TreeCopy;
using engine::TypeInfo;
using engine::TypeRegistry;
using engine::UiCallbacks;
using engine::ValueList;

/// What scenes bring once, or what begins the whole game.
const std::set<std::string> kOnlyInScenes{"Transform", "GameStart", "GameRoot"};

std::string numbers(const Vector3& three) { return concat(" ", three.x, " ", three.y, " ", three.z); }
std::string numbers(const Vector4& four) { return numbers(four.xyz()) + concat(" ", four.w); }

/// All that can be told of an instance, as lines that are the same for two instances in the same state: what its tree
/// looks like, what the components hold, and what is drawn of it.
struct Description {
  explicit Description(const SceneObject& root) : root(root) {
    tell(*root.transform(), "");
    for (const DrawEntry& draw : DrawLog::entries()) {
      if (!draw.renderer || !draw.renderer->transform()->isChildOf(root.transform())) continue;
      add("draw " + placeOf(*draw.renderer->transform()),
          concat(text(draw.mesh, 0), " ", text(draw.material, 0), " ", draw.shader ? draw.shader->name() : "", " ",
                 draw.pass, " ", draw.queue, " on ", draw.view->target ? "a texture" : "the screen"));
    }
  }

  void add(const std::string& what, const std::string& value) { lines[what] += value + ";"; }

  std::string placeOf(const Transform& node) const {
    return &node == root.transform().raw() ? "" : placeOf(*node.parent()) + "/" + node.object()->name();
  }

  void tell(const Transform& node, const std::string& place) {
    const SceneObject& object = *node.object();
    add(place, concat(object.activeSelf(), " ", object.tag(), " ", object.layer(), " ", object.scene()->name()));
    if (!place.empty()) {
      add(place + " place",
          numbers(node.localPosition()) + numbers(node.localEulerAngles()) + numbers(node.localScale()));
      add(place + " number", concat(node.siblingIndex()));
    }
    for (const auto& component : object.components<Component>()) {
      const TypeInfo* type = TypeRegistry::nearest(*component);
      const std::string name = concat(place, " ", readableName(typeid(*component).name()));
      if (name.ends_with("GBInstanceComponent") || component.raw() == &node) continue;
      add(name, concat(component->enabled()));
      for (const FieldInfo* field : type ? type->fields() : std::vector<const FieldInfo*>())
        add(name + "." + field->name, text(field->get(*component), 0));
    }
    for (const auto& child : node.children()) {
      if (child) tell(*child, place + "/" + child->object()->name());
    }
  }

  std::string text(const Value& value, int depth) const {
    if (value.isNone()) return "none";
    if (value.kind() == Value::Kind::Text) return value.text();
    if (value.kind() == Value::Kind::Bool) return value.boolean() ? "true" : "false";
    if (value.isNumber()) return concat(value.number());
    const Ptr<Object> object = value.object();
    if (!object) return "none";
    std::string told = readableName(typeid(*object).name());
    const auto tellNode = [&](const Ptr<Transform>& node) {
      return node && node->isChildOf(root.transform()) ? told + placeOf(*node) : told + " elsewhere";
    };
    if (const auto* node = dynamic_cast<const SceneObject*>(object.raw())) return tellNode(node->transform());
    if (const auto* component = dynamic_cast<const Component*>(object.raw())) return tellNode(component->transform());
    if (const auto* callbacks = dynamic_cast<const UiCallbacks*>(object.raw()))
      return concat(callbacks->count(), " hear");
    if (const auto* list = dynamic_cast<const ValueList*>(object.raw())) {
      for (const Value& item : list->items) told += "," + text(item, depth);
      return told;
    }
    if (const auto* mesh = dynamic_cast<const Mesh*>(object.raw())) return concat(told, mesh->vertexCount());
    if (const auto* material = dynamic_cast<const Material*>(object.raw())) {
      told += concat(" ", material->shader() ? material->shader()->name() : "", " ", material->queue());
      for (const std::string& keyword : material->keywords()) told += " " + keyword;
      for (const auto& entry : material->entries()) {
        if (const auto* number = std::get_if<float>(&entry.content)) told += concat(" ", *number);
        if (const auto* four = std::get_if<Vector4>(&entry.content)) told += numbers(*four);
      }
      return told;
    }
    const TypeInfo* type = TypeRegistry::of(*object);
    if (!type || depth > 2) return told;
    for (const FieldInfo* field : type->fields()) told += "," + text(field->get(*object), depth + 1);
    return told;
  }

  std::string of(const std::string& what) const {
    const auto found = lines.find(what);
    return found == lines.end() ? "nothing" : found->second.substr(0, 300);
  }

  const SceneObject& root;
  std::map<std::string, std::string> lines;
};

/// What a careless user leaves behind.
void spoil(const SceneObject& root) {
  for (const auto& node : root.componentsInChildren<Transform>(true)) {
    for (const auto& component : node->object()->components<Component>()) {
      const TypeInfo* type = TypeRegistry::nearest(*component);
      if (component == node || !type || type->name().ends_with("GBInstanceComponent")) continue;
      for (const FieldInfo* field : type->fields()) {
        engine::guard([&] {
          const Value value = field->get(*component);
          if (auto* callbacks = dynamic_cast<UiCallbacks*>(value.objectOrNull())) callbacks->add([] {});
          if (!field->set) return;
          if (value.kind() == Value::Kind::Bool) field->set(*component, !value.boolean());
          if (value.kind() == Value::Kind::Number) field->set(*component, value.number() * 0.5 + 0.25);
          if (value.kind() == Value::Kind::Text) field->set(*component, "spoilt");
          if (value.kind() == Value::Kind::Object && !dynamic_cast<Box*>(value.objectOrNull()))
            field->set(*component, Value());
        });
      }
    }
    if (node == root.transform()) continue;
    node->setLocalPosition(node->localPosition() + Vector3::one);
    node->setAsLastSibling();
    node->object()->setActive(!node->object()->activeSelf());
  }
}

/// Compares one that serves again with two new ones. What differs between those is chance, or a question of who came
/// last.
void expectLikeNew(const std::string& name, const SceneObject& lentAgain, const SceneObject& one,
                   const SceneObject& another) {
  const Description again(lentAgain), fresh(one), other(another);
  std::set<std::string> all;
  for (const Description* side : {&again, &fresh}) {
    for (const auto& [what, value] : side->lines) all.insert(what);
  }
  for (const std::string& what : all) {
    if (fresh.of(what) == other.of(what) && fresh.of(what) != again.of(what))
      ADD_FAILURE() << name << " | " << what << " | again " << again.of(what) << " | new " << fresh.of(what);
  }
}

struct LentAgain : testing::Test, Player {
  LentAgain() { sitDown(); }
  void expectNoErrors(const std::string& name) {
    for (const std::string& error : TestStage::takeErrors())
      ADD_FAILURE() << name << " | " << error.substr(0, error.find('\n'));
  }
};

TEST_F(LentAgain, EachTemplateIsLikeNew) {
  PrefabLoaderManager& prefabs = *PrefabLoaderManager::Instance();
  const std::filesystem::path bundles = HOUSE_ROOT "/content/AssetBundle";
  int compared = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(bundles)) {
    if (file.path().extension() != ".prefab") continue;
    const std::string inBundles = file.path().lexically_relative(bundles),
                      path = lowerText(inBundles.substr(inBundles.find('/') + 1));
    if (!AssetBundleManager::Instance()->ContainsAsset(path)) continue;
    prefabs.ClearPool();
    const Ptr<InstanceObject> first = prefabs.CreateInstance(path);
    run(0.1);
    if (!first || !first->m_GameObject) continue;
    spoil(*first->m_GameObject);
    run(0.1);
    const LifePtr<engine::Transform> part = first->m_GameObject->componentsInChildren<engine::Transform>(true).back();
    prefabs.RecycleInstance(first);
    EXPECT_FALSE(part) << path << " | held for its former user";
    TestStage::takeErrors();
    std::array<Ptr<InstanceObject>, 3> users;
    for (auto& user : users) user = prefabs.CreateInstance(path);
    run(0.2);
    if (users[0] != first || !users[0]->m_GameObject) continue;
    ++compared;
    expectLikeNew(path, *users[0]->m_GameObject, *users[1]->m_GameObject, *users[2]->m_GameObject);
    for (const auto& user : users) prefabs.DestroyInstance(user);
    run(0.1);
    expectNoErrors(path);
  }
  EXPECT_GT(compared, 100);
}

/// The sample's templates have few of them.
TEST_F(LentAgain, EachClassOfComponentsIsLikeNew) {
  int compared = 0;
  for (const TypeInfo* type : TypeRegistry::all()) {
    if (!ComponentClass::of(*type) || !type->canCreate() || kOnlyInScenes.contains(type->name())) continue;
    const Ptr<SceneObject> original = SceneObject::createAsleep(type->name()), part = SceneObject::createAsleep("part");
    part->transform()->setParent(original->transform());
    for (const auto& object : {original, part}) {
      const auto drawn = object->addComponent<MeshRenderer>();
      drawn->setSharedMesh(Mesh::shape(Mesh::Shape::Cube));
      drawn->setSharedMaterial(make<Material>(make<Shader>("Plain")));
    }
    original->addComponent(*type);
    TreeCopy lent(*original), one(*original), another(*original);
    const auto isThere = [&] { return bool(lent.object()); };
    lent.object()->wake();
    run(0.1);
    if (isThere()) spoil(*lent.object());
    run(0.1);
    if (!isThere()) continue;
    const List<Ptr<SceneObject>> others = lent.tidy();
    lent.object()->setActive(false);
    lent.rest(*lent.object()->transform());
    for (const Ptr<SceneObject>& other : others) destroyNow(other);
    TestStage::takeErrors();
    if (!lent.renew()) continue;
    for (const TreeCopy* copy : {&one, &lent, &another}) copy->object()->wake();
    run(0.2);
    ++compared;
    if (isThere() && one.object() && another.object())
      expectLikeNew(type->name(), *lent.object(), *one.object(), *another.object());
    for (const auto& object : {lent.object(), one.object(), another.object(), original}) destroyNow(object);
    run(0.05);
    TestStage::takeErrors();
  }
  EXPECT_GT(compared, 200);
}

}  // namespace
}  // namespace brelm
