#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawLog.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/ui/widgets/UiDrawCall.h"
#include "ui/BrelmUITools.h"
#include "ui/models/Brelm3DUIRendererMgr.h"
#include "ui/models/CDragRotate.h"
#include "ui/models/ViewStage.h"
#include "ui/models/views/Brelm3DHeroRenderer.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/quality/QualitySys.h"
#include "view/shadows/Shadows.h"
#include "view/shadows/UIModelShadowRender.h"
#include "view/water/MirrorReflection.h"

namespace brelm {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct ModelViews : ViewStage {
  Ptr<Transform> node(const char* name) const { return BrelmUITools::GetTrans(widget, name); }

  static bool plays(const Ptr<Transform>& model, const char* state) {
    return model->object()->component<Animator>()->currentState().isName(state);
  }

  /// The models that were drawn into the picture that the widget shows, in alphabetical order.
  static std::string drawnOn(const Ptr<Transform>& view) {
    std::set<std::string> meshes;
    for (const DrawEntry& entry : DrawLog::entries()) {
      const bool isInPicture = entry.view->target && entry.view->camera && entry.view->camera->target &&
                               entry.view->camera->target == view->object()->component<UiTexture>()->mainTexture();
      if (isInPicture && entry.renderer && entry.renderer->transform()->isChildOf(view))
        meshes.insert(entry.mesh->name());
    }
    return joinText({meshes.begin(), meshes.end()}, " ");
  }
};

TEST_F(ModelViews, EachKindTakesTheWidgetOverAndAllIsGivenBack) {
  begin();
  const auto before = lent();
  const int textures = RenderTexture::temporariesOut();
  struct Case {
    const char *request, *shown, *drawn;
  };
  for (const Case& one : {
           Case{"showHero(101)", "hero_spear_h(Clone)", "dais hero_spear shadow spear"},
           Case{"showHero(102, {weapon = -1, shadow = 0})", "hero_sword_h(Clone)", "dais hero_sword"},
           Case{"showMount{301}", "horse(Clone)", "horse shadow"},
           Case{"showRider(103, {301})", "hero_halberd_h(Clone)", "halberd hero_halberd horse shadow"},
           Case{"showWeapons('sword', 'axe')", "sword(Clone)", "axe sword"},
           Case{"showMonster('boss')", "boss(Clone)", "boss shadow"},
           Case{"showMonster('')", "none", ""},
           Case{"views:Create3DView_Buliding(widget, 'monster_ui_view_root', 'hero_sword', false, note)",
                "hero_sword_h(Clone)", "hero_sword shadow"},
           Case{"showHero(101, {flag = 'chest', extras = {qCardModelName = 'archer', qCardModelRoot = widget}})",
                "hero_spear_h(Clone)", "archer chest dais hero_spear shadow spear"},
       }) {
    script(one.request);
    const Ptr<Texture> meanwhile = widget->object()->component<UiTexture>()->mainTexture();
    EXPECT_TRUE(!meanwhile || as<RenderTexture>(meanwhile)) << one.request << " shows a white square at first";
    EXPECT_EQ(awaitShown(), one.shown) << one.request;
    EXPECT_EQ(drawnOn(widget), one.drawn) << one.request;
  }
  EXPECT_EQ(node("qizi")->localScale(), Vector3::one * 2);
  script("views:DestroyRenderer(widget)");
  EXPECT_EQ(lent(), before);
  frame();
  EXPECT_EQ(RenderTexture::temporariesOut(), textures);
}

TEST_F(ModelViews, StandAsInAStillWindowInOneThatGrowsFromNothing) {
  begin();
  const auto show = [&](float scale) {
    widget->setLocalScale(Vector3::one * scale);
    script("showMount{301}");
    EXPECT_EQ(awaitShown(), "horse(Clone)");
    for (const float grown : {0.5f, 1.0f}) widget->setLocalScale(Vector3::one * grown), frame();
    EXPECT_EQ(drawnOn(widget), "horse shadow");
    const Ptr<Transform> horse = node("horse(Clone)");
    return std::pair(horse->position(), horse->scale());
  };
  const auto [place, size] = show(1);
  for (const float scale : {0.0f, 0.1f}) {
    const auto [grownPlace, grownSize] = show(scale);
    EXPECT_NEAR(Vector3::distance(grownPlace, place), 0, 0.01) << scale;
    EXPECT_NEAR(Vector3::distance(grownSize, size), 0, 0.001) << scale;
  }
}

TEST_F(ModelViews, ACreationCanBeInterruptedInAnyFrameAndLeavesNothing) {
  begin();
  const auto before = lent();
  const int textures = RenderTexture::temporariesOut();
  for (const char* request :
       {"showHero(102, {flag = 'chest'})", "showRider(103, {301})", "showWeapons('sword', 'axe')"}) {
    for (const std::string interruption : {"showMonster('archer')", "showHero(101)", "views:DestroyRenderer(widget)",
                                           "views:ClearHeroModel(widget)", "-- the widget goes"}) {
      bool wasInTime = true;
      for (int frames = 0; wasInTime; ++frames) {
        SCOPED_TRACE(concat(request, ", after ", frames, " frames ", interruption));
        ASSERT_LT(frames, 40);
        PrefabLoaderManager::Instance()->ClearPool();
        frame();
        ResourceMgr::ClearNoUse();
        script(request);
        run(frames * kFrame);
        wasInTime = script("local count = #shown; shown = {}; return count").integer() == 0;
        script(interruption);
        if (interruption.starts_with("--")) destroy(std::exchange(widget, addWidget("widget"))->object());
        if (interruption.starts_with("show")) {
          EXPECT_EQ(awaitShown(), interruption == "showHero(101)" ? "hero_spear_h(Clone)" : "archer(Clone)");
        } else {
          run(0.4);
          const std::string late = script("local all = table.concat(shown); shown = {}; return all").text();
          EXPECT_THAT(late, testing::AnyOf("", "none"));
        }
        script("views:DestroyRenderer(widget)");
        ASSERT_EQ(lent(), before);
        ASSERT_EQ(RenderTexture::temporariesOut(), textures);
        ASSERT_THAT(TestStage::takeErrors(), testing::IsEmpty());
      }
    }
  }
}

TEST_F(ModelViews, ACallbackMayAskForTheNextModelAndTwoViewsShareNothing) {
  begin();
  script("showHero(101, {done = function() showHero(102) end})");
  EXPECT_EQ(awaitShown(), "hero_sword_h(Clone)");

  // The second view gets the stage and the spear that the first has given back.
  const Ptr<Transform> other = addWidget("other");
  script("views:Create3DView_Weapon(other, 0, 'spear', '', '', '', 0, false, nil, false, nil, flat, flat, note)");
  awaitShown();
  script("showHero(101)");
  awaitShown();
  EXPECT_EQ(drawnOn(other), "spear");
  EXPECT_EQ(drawnOn(widget), "dais hero_spear shadow spear");
  script("showMonster('boss'); showHero(103, {on = other})");
  run(1);
  EXPECT_EQ(drawnOn(other), "dais halberd hero_halberd shadow");
  EXPECT_EQ(drawnOn(widget), "boss shadow");
  EXPECT_NEAR(Vector3::distance(widget->child(0)->position(), {0, -1000, 1000}), 0, 0.01f);
  EXPECT_NEAR(Vector3::distance(other->child(0)->position(), {100, -1000, 1000}), 0, 0.01f);

  enter(kCity);
  EXPECT_EQ(widget->childCount() + other->childCount(), 0);
}

TEST_F(ModelViews, WrongRequestsAreErrorsThatLeaveTheViewUsable) {
  begin();
  const auto errorOf = [](const std::string& call) {
    return script("return select(2, pcall(function() " + call + " end))").text();
  };
  EXPECT_THAT(errorOf("showHero(999)"), HasSubstr("no monster 999"));
  EXPECT_THAT(errorOf("views:SetWeaponUIRenderBackground(widget, {})"), HasSubstr("Brelm3DWeaponRenderer"));
  EXPECT_THAT(errorOf("views:Create3DView_Monster(nil, '', '', false, nil)"), HasSubstr("needs a texture widget"));
  PrefabLoaderManager::Instance()->ClearPool();
  script("showHero(102, {extras = {superWeaponID = 'many'}})");
  run(1);
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre(HasSubstr("superWeaponID")));
  script("showRider(101, {})");
  EXPECT_EQ(awaitShown(), "hero_spear_h(Clone)");
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre(HasSubstr("genes")));
}

TEST_F(ModelViews, AHeroTurnsPosesGlowsAndChangesHisWeapon) {
  addRows("ResShowmodelList", "- {ID: {weapon: 77, title: 1}, model: [axe]}");
  begin();
  script(R"(showHero(101, {pose = 3, click = function() note() end, extras = {superWeaponID = '77', haloColorX = 0.5,
            haloPath = 'Assets/Morva/Resources/Prefab/SkillItem/fx_ring.prefab'}}))");
  awaitShown();
  const Ptr<Transform> hero = node("modelItem")->child(0);
  const Ptr<Material> skin = hero->object()->componentInChildren<SkinnedRenderer>()->material();
  EXPECT_TRUE(plays(hero, "switchdisplay"));
  EXPECT_EQ(skin->getFloat("_isGlow"), 1);

  drag({-120, 40});
  EXPECT_NEAR(node("modelRoot")->localEulerAngles().y, 60, 0.1f);
  drag({}, 0);
  EXPECT_EQ(awaitShown(), "none");

  script("classes.WrapSys.LuaCallCS{type = 'ChangeSuperWeapon', trans = widget, state = 1}");
  run(0.5);
  EXPECT_THAT(drawnOn(widget), testing::StartsWith("axe dais"));
  EXPECT_TRUE(plays(hero, "idle"));
  script("classes.WrapSys.LuaCallCS{type = 'ChangeSuperWeapon', trans = widget}");
  run(0.5);
  EXPECT_THAT(drawnOn(widget), testing::AllOf(testing::StartsWith("dais"), testing::EndsWith(" spear")));

  const Ptr<Shadows> selfShadow = hero->object()->componentInChildren<Shadows>();
  EXPECT_TRUE(selfShadow->shadowLight);
  script("views:ClearHeroModel(widget)");
  EXPECT_FALSE(selfShadow) << "it was the window's";
  script("showRider(101, {301})");
  awaitShown();
  EXPECT_TRUE(plays(node("P_mount01")->child(0), "horse_idle"));
  EXPECT_FALSE(node("P_mount01")->child(0)->find("plane")->object()->activeSelf());
}

TEST_F(ModelViews, ShadowsAreProjectedOrMirroredUnlessTheDeviceIsWeak) {
  begin();
  script("showHero(101, {shadow = 3, shadowParams = {0, 5, -2, 60, 0, 2, 0.9}})");
  awaitShown();
  const auto rig = widget->object()->componentInChildren<UIModelShadowRender>();
  ASSERT_TRUE(rig);
  EXPECT_EQ(rig->shadowDarkness, 0.9f);
  EXPECT_EQ(rig->shadowAlpha, 0.75f);
  EXPECT_FALSE(node("plane_ui")->object()->activeSelf());

  script("showHero(101, {shadow = 2})");
  awaitShown();
  EXPECT_FALSE(rig) << "the next one gets its own";
  EXPECT_EQ(node("modelRoot")->object()->componentInChildren<MirrorReflection>()->m_Camera->transform(),
            node("camera"));

  QualitySys::SetQuality(QualityType::SceneQuality, QualityLevel::Low);
  script("showHero(101, {shadow = 2})");
  awaitShown();
  EXPECT_FALSE(widget->object()->componentInChildren<MirrorReflection>());
  EXPECT_TRUE(node("plane_ui")->object()->activeSelf());
}

TEST_F(ModelViews, WeaponsTiltAndZoomWithinTheirBounds) {
  addRows("ResShowmodelList", "- {ID: {weapon: 101, title: 7}, zoom: [0.8, 0.5]}");
  begin();
  script("showWeapons('spear', 'sword', widget)");
  awaitShown();
  run(2);
  drag({0, 200});
  EXPECT_NEAR(node("prefabRoot")->eulerAngles().x, 45, 0.1f);

  const auto pinch = [&](float from, float to) {
    for (const auto& [phase, gap] :
         {std::pair{TouchPhase::Began, from}, {TouchPhase::Moved, to}, {TouchPhase::Ended, to}}) {
      for (const int finger : {0, 1}) Input::touch(finger, phase, middle() + Vector2(finger == 0 ? -gap : gap, 0));
      frame(), frame();
    }
    return Vector2(node("modelItem1")->localScale().x, node("modelItem2")->localScale().x);
  };
  EXPECT_EQ(pinch(0, 0), Vector2(1, 1));
  EXPECT_NEAR(pinch(100, 150).x, 1.5f, 0.01f);
  EXPECT_EQ(pinch(40, 150), Vector2(1.6f, 1.6f));
  EXPECT_EQ(pinch(150, 20), Vector2(0.8f, 0.5f));
  Input::turn("Mouse ScrollWheel", 1), frame();
  EXPECT_EQ(node("modelItem1")->localScale(), Vector3::one);
}

TEST_F(ModelViews, TheWindowsBackgroundIsCopiedBehindTheModelUntilItIsPaused) {
  begin();
  addWidget("backdrop")->object()->component<UiTexture>()->setMainTexture(Texture::white());
  widget->setLocalPosition({0, 125, 0});
  const int textures = RenderTexture::temporariesOut();
  const auto slice = [] {
    for (const DrawEntry& entry : DrawLog::entries()) {
      if (entry.source && entry.source->name() == "_uicameraBGRT") return entry.own.getVector("_sliceParam");
    }
    return Vector4();
  };
  const auto covers = [&] {
    return widget->object()->component<UiTexture>()->drawCall()->sharedMaterial()->getInt("_DirectClip");
  };
  script("showHero(101, {background = backdrop})");
  awaitShown();
  EXPECT_NEAR(slice().y, 1 / 3.0f, 0.01f);
  EXPECT_NEAR(slice().w, 2 / 3.0f, 0.01f);
  EXPECT_NEAR(slice().x + slice().z / 2, 0.5f, 0.01f);
  EXPECT_EQ(covers(), 1);

  script("classes.WrapSys.LuaCallCS{type = 'Clear3DUIBgRender', UIRendererTrans = {widget}}");
  frame();
  EXPECT_EQ(slice(), Vector4());
  script("views:DestroyRenderer(widget)");
  EXPECT_EQ(RenderTexture::temporariesOut(), textures);
  EXPECT_THAT(BrelmWindowMgr::Instance()->m_uicamera->buffers(Camera::Event::AfterTransparent), testing::IsEmpty());
}

TEST_F(ModelViews, SeveralCharactersComeAndGoEachByItself) {
  begin();
  const auto before = lent();
  const Ptr<Transform> set = addNode("set", widget);
  for (const char* name : {"left", "right"}) addNode(name, set);
  addNode("lens", set)->object()->addComponent<Camera>();
  script(R"(
    team = views:CreateMulti3DUIRenderer(widget, lens)
    team:AddCharacter(left, 'hero_halberd', nil, '', 103, 0, 1, false, 0, 0, note, nil)
    team:AddCharacter(left, 'hero_spear', nil, 'hero_spear_ui', 101, 0, 1, false, 0, 2, note, nil)
    team:AddCharacter(right, 'hero_sword', {301}, '', 102, 0, 1, false, 0, 3, note, {battlePetName = 'archer', battlePetRoot = right})
  )");
  run(1);
  EXPECT_THAT(splitText(awaitShown(), " "),
              testing::UnorderedElementsAre("hero_spear_h(Clone)", "hero_sword_h(Clone)"));
  EXPECT_EQ(drawnOn(widget), "archer dais hero_spear hero_sword horse shadow spear sword");
  EXPECT_TRUE(plays(node("modelItem")->child(0), "showidle"));
  EXPECT_TRUE(plays(node("P_mount01")->child(0), "horse_idle"));

  script("team:RemoveCharacter(right)");
  frame();
  EXPECT_EQ(drawnOn(widget), "dais hero_spear shadow spear");
  script(
      "views:DestroyRenderer(widget); views:CreateNPCAtScene(left, 'hero_halberd', note); "
      "views:CreateNPCAtScene(right, 'hero_sword', note)");
  EXPECT_THAT(awaitShown(), HasSubstr("hero_halberd_h"));
  ResourceMgr::RecycleInstances(set->object());
  EXPECT_EQ(lent(), before);
}

}  // namespace

}  // namespace brelm
