/*
 * Builds small scenes from YAML text, lets frames pass or calls a component directly, then reads
 * back texts, geometry, materials and positions. The fixture puts a sprite sheet, a shader and a
 * material into the AssetStore before a test body runs, and the scenes refer to them by names such
 * as $sheet.atlas. Expected numbers come from those assets and from the sizes in the scene text,
 * so a change to either one shifts the results. Some checks deliberately follow a call without a
 * frame between, because the effect has to be there at once.
 */
#include "core/tools/M2Util.h"
#include "engine/effects/RichTextMesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "engine/ui/widgets/UiSpriteAnimation.h"
#include "ui/widgets/CustomFills.h"
#include "ui/widgets/Tweens.h"
#include "ui/widgets/WidgetStage.h"
#include "ui/widgets/effects/BrelmMeshSprite.h"
#include "ui/widgets/effects/BrelmUIFx.h"
#include "ui/widgets/effects/BrelmUIParticleFxClip.h"
#include "ui/widgets/placement/UIBezier.h"
#include "ui/widgets/tabs/BrelmCommonDisorderComponent.h"
#include "ui/widgets/tabs/BrelmUIButton.h"
#include "ui/widgets/text/CreateUIScripts.h"
#include "ui/widgets/text/LabelHelpers.h"
#include "ui/widgets/text/RichTextMeshHelper.h"

namespace brelm {
namespace {

struct Widgets : WidgetStage, testing::Test {
  Widgets() {
    AssetStore::add("test/sheet.png", make<Texture>(128, 64));
    // On the 128 by 64 sheet the coin covers u 0.5 to 1 and v 0.5 to 1, because y counts from the
    // top and v from the bottom. The UV checks in several tests rest on these numbers.
    AssetStore::addFile("test/sheet.atlas", R"(
texture: $sheet.png
sprites:
  coin: {x: 64, y: 0, width: 64, height: 32}
  frame: {x: 0, y: 0, width: 32, height: 32, borderLeft: 8, borderRight: 8}
)");
    AssetStore::addFile("test/fire.shader", "shader: Fire\nproperties: {_AlphaScale: float}");
    AssetStore::addFile("test/fire.mat", "shader: $fire.shader");
  }
};

TEST_F(Widgets, TweensCountSlideAndSwitch) {
  show(R"(
  - {object: score, components: [{UiLabel: {text: none}}, {UiProgressBar: {value: 0.5}}]}
  - {object: switch, components: [{TweenActive: {go: ../lamp, to: true, delay: 0.1}}]}
  - {object: lamp, active: false}
)");
  const auto score = TweenScore::Begin(node("score")->object(), 1, 100);
  // 99.9 has to show as 100, so the counter rounds and does not cut off the fraction.
  score->sample(0.999f, false);
  EXPECT_EQ(part<UiLabel>("score")->text(), "100");
  // This curve climbs to 2. A factor of 0.25 becomes 0.5 and shows 50, while the end would give
  // 200 if the result were not held at the target of 100.
  score->curve = Curve::linear(0, 0, 1, 2);
  score->sample(0.25f, false);
  EXPECT_EQ(part<UiLabel>("score")->text(), "50");
  score->sample(1, false);
  EXPECT_EQ(part<UiLabel>("score")->text(), "100");

  // With a duration of 0 the target value is set inside Begin and the tween comes back disabled,
  // so no frame is needed before the bar is read.
  EXPECT_FALSE(TweenSlider::Begin(node("score")->object(), 0, 0.25f)->enabled());
  EXPECT_EQ(part<UiProgressBar>("score")->value(), 0.25f);
  float number = 0;
  // The callback must have run by the time Begin returns, again because the duration is 0.
  TweenFloat::Begin(node("lamp")->object(), 0, 1, 7, [&](float value) { number = value; }, nullptr);
  EXPECT_EQ(number, 7);

  // Two frames are shorter than the delay of 0.1, so the lamp must still be hidden. The 0.2 that
  // follows is enough to pass it.
  stage.frames(2);
  EXPECT_FALSE(isShown("lamp"));
  run(0.2);
  EXPECT_TRUE(isShown("lamp"));
}

TEST_F(Widgets, ShapesAreCutOutOfPictures) {
  show(R"(
  - object: pie
    components: [{CustomSprite: {atlas: $sheet.atlas, sprite: coin, segment: 2, radiusRotate: 0, m_fillAmount: 0.5, flip: Horizontal}}]
  - {object: slant, components: [{CustomTexture: {texture: $sheet.png, pivot: BottomLeft, rectOffset: [10, 0]}}]}
  - {object: bare, components: [{CustomTexture: {}}]}
)");
  stage.frame();
  const UiGeometry &pie = part<UiWidget>("pie")->geometry(), &slant = part<UiWidget>("slant")->geometry();
  // Half a circle in two segments gives two quads of four vertices. The widget is 100 wide and
  // high around its centre, so the arc starts at (50, 0) and passes (0, 50).
  ASSERT_EQ(pie.count(), 8);
  EXPECT_THAT(pie.vertices[0], IsAt(50, 0));
  EXPECT_THAT(pie.vertices[3], IsAt(0, 50));
  // The right edge would normally have u = 1. The horizontal flip swaps the coin's range of 0.5 to
  // 1, so the right edge gets 0.5, while the middle stays at 0.75.
  EXPECT_THAT(pie.uvs[0], IsAt(0.5, 0.75));
  EXPECT_THAT(pie.uvs[3], IsAt(0.75, 1));
  ASSERT_EQ(slant.count(), 4);
  EXPECT_THAT(slant.vertices[1], IsAt(35, 75));
  // The UV is the vertex divided by the widget's size of 100: 35 / 100 and 75 / 100. A moved
  // corner therefore shows the part of the picture that lies beneath it.
  EXPECT_THAT(slant.uvs[1], IsAt(0.35, 0.75));
  // Without a texture there is nothing to draw, and the geometry stays empty.
  EXPECT_EQ(part<UiWidget>("bare")->geometry().count(), 0);

  part<CustomTexture>("slant")->SetOffset({0, 5});
  stage.frame();
  // The reference taken before SetOffset is still used here, so the widget has to refill the same
  // UiGeometry object when it rebuilds.
  EXPECT_THAT(slant.vertices[0], IsAt(25, 30));
}

TEST_F(Widgets, HelpersPlaceThem) {
  show(R"(
  - {object: screen, components: [{UiRoot: {}}, {UiWidget: {}}, {WidgetSizeFit: {widgets: [.]}}]}
  - {object: name, pos: [10, 20, 0], components: [{UiWidget: {width: 200, pivot: Left}}]}
  - object: badge
    components: [{BrelmAdaptPosition: {m_nextToTheObject: ../name, m_offsetX: 10}}]
    children: [{object: icon, pos: [5, 0, 0], components: [{UiWidget: {width: 40}}]}]
  - {object: coin, components: [{UIBezier: {}}]}
)");
  EXPECT_THAT(part<UiWidget>("screen")->localRect().size(), IsAt(1336, 752));
  stage.frames(2);
  // The name starts at x = 10 and is 200 wide with its pivot at the left, so it ends at 210.
  // Adding the offset of 10 and half of the icon's width of 40 gives 240. The icon's own x of 5
  // must not be added, and the name's y of 20 is not taken over.
  EXPECT_THAT(placeOf("icon"), IsAt(240, 0));
  part<UiWidget>("name")->setWidth(300);
  stage.frames(2);
  // The place follows a later change of width: 10 + 300 + 10 + 20 = 340.
  EXPECT_THAT(placeOf("icon"), IsAt(340, 0));

  part<UIBezier>("coin")->PlayBezierAnimationWithPos({{0, 0}, {0, 160}, {160, 160}}, 4, 0,
                                                     [] { TestStage::note("end"); });
  stage.frames(2);
  // This is the quadratic curve at a quarter of its way: x = 160 * 0.25 * 0.25 = 10, and y = 2 *
  // 0.25 * 0.75 * 160 + 10 = 70.
  EXPECT_THAT(placeOf("coin"), IsAt(10, 70));
  stage.frames(5);
  EXPECT_EQ(TestStage::takeCalls(), "end");
  // The end is reported although the coin has not reached the last point, so callers can't count
  // on it standing exactly there.
  EXPECT_LT(placeOf("coin").x, 160);
}

TEST_F(Widgets, EffectsAreSortedFadedAndClipped) {
  // The shader must be registered before the scene is shown, since the masked flame below changes
  // over to it by name.
  Shader::add(make<Shader>("Morva2/UIFire"));
  // BrelmUIFxBind gets its effect object through this callback. It is set on a shared object, so
  // it has to be in place before the frame in which holder asks for spark.
  M2Util::Shared().m_getEffectObjectCb = [](const std::string& path) {
    return path == "spark" ? SceneObject::create("spark") : nullptr;
  };
  show(R"(
  - {object: back, components: [{UiTexture: {texture: $sheet.png}}]}
  - {object: glow, components: [{MeshRenderer: {materials: [$fire.mat]}}, {BrelmUIFx: {depth: 1, alpha: 0.5}}]}
  - object: outer
    components: [{UiPanel: {clip: Soft, baseRegion: [0, 0, 100, 100]}}]
    children:
      - object: inner
        components: [{UiPanel: {clip: Soft, baseRegion: [40, 0, 100, 60]}}, {BrelmParticleMask: {}}]
        children: [{object: flame, components: [{MeshRenderer: {materials: [$fire.mat]}}]}]
  - {object: gauge, components: [{MeshRenderer: {materials: [$fire.mat]}}, {BrelmUIParticleFxClip: {}}]}
  - {object: sign, components: [{MeshRenderer: {}}, {BrelmMeshSprite: {m_Size: 2, spriteName: coin}}]}
  - {object: holder, components: [{BrelmUIFxBind: {m_fxPath: spark}}]}
)");
  const auto material = [&](const char* name) { return part<Renderer>(name)->sharedMaterial(); };
  // The sprite component only rewrites the UVs and scale of a mesh, so the sign is given a quad to
  // work on.
  part<MeshRenderer>("sign")->setSharedMesh(Mesh::shape(Mesh::Shape::Quad));
  stage.frame();
  EXPECT_TRUE(node("holder/spark"));

  // Called by hand, because the alpha and the render queue are checked as this callback leaves
  // them.
  part<BrelmUIFx>("glow")->onWillBeDrawn(nullptr);
  EXPECT_EQ(material("glow")->getFloat("_AlphaScale"), 0.5f);
  EXPECT_GT(material("glow")->queue(), Shader::Transparent);

  EXPECT_EQ(material("flame")->shader()->name(), "Morva2/UIFire");
  // The rectangle is the overlap of both panels, as min x, min y, max x, max y. The inner one
  // spans -10 to 90 by -30 to 30 and the outer one -50 to 50 both ways, which leaves -10 to 50 by
  // -30 to 30.
  EXPECT_EQ(material("flame")->getVector("_ClipRect"), Vector4(-10, -30, 50, 30));
  // Unlike the flame under its mask, the gauge keeps its own shader and only receives a clip
  // rectangle.
  EXPECT_EQ(material("gauge")->shader()->name(), "Fire");
  part<BrelmUIParticleFxClip>("gauge")->SetRate(0.25f);
  node("gauge")->setLocalPosition({10, 0});
  // The atlas comes after the name.
  part<BrelmMeshSprite>("sign")->SetAtlas(
      AssetStore::load<Template>("test/sheet.atlas")->object()->component<UiAtlas>());
  stage.frame();
  // Moved by 10, the 100 by 100 area spans x from -40 to 60. A rate of 0.25 keeps the lowest
  // quarter, so y runs from -50 to -25.
  EXPECT_EQ(material("gauge")->getVector("_ClipRect"), Vector4(-40, -50, 60, -25));
  // The height is m_Size = 2, and the coin's 64 by 32 shape doubles that for the width. The depth
  // takes m_Size as well.
  EXPECT_EQ(node("sign")->localScale(), Vector3(4, 2, 2));
  // The order of the quad's corners does not matter here, only that the four corners of the coin
  // are present.
  EXPECT_THAT(part<MeshRenderer>("sign")->mesh()->uv(),
              testing::UnorderedElementsAre(IsAt(0.5, 0.5), IsAt(0.5, 1), IsAt(1, 1), IsAt(1, 0.5)));
}

TEST_F(Widgets, RichTextsShareSpritesMaterialsAndResults) {
  AssetStore::addFile("test/coin.asset",
                      "asset: TextMeshUIAtlasData\nm_atlas: $sheet.atlas\nm_spriteName: coin\nm_size: [128, 32]");
  AssetStore::addFile(
      "test/frame.asset",
      "asset: TextMeshUIAtlasData\nm_atlas: $sheet.atlas\nm_spriteName: frame\nm_size: [96, 32]\nm_type: Sliced");
  show(R"(
  - {object: data, components: [{TextMeshDataPrefab: {m_stmAtlasData: [$coin.asset, $frame.asset]}}]}
  - {object: one, components: [{RichTextMesh: {textMaterial: $fire.mat, usesResultCache: true, text: "<q=coin><q=frame>"}}]}
  - {object: two, components: [{RichTextMesh: {textMaterial: $fire.mat, usesResultCache: true, text: "<q=coin><q=frame>"}}]}
)");
  const auto one = part<RichTextMesh>("one"), two = part<RichTextMesh>("two");
  const Ptr<Mesh> mesh = one->drawnMesh();
  // The plain coin needs 4 vertices and the sliced frame nine quads of 4, so 4 + 36 = 40.
  ASSERT_EQ(mesh->vertexCount(), 40);
  // The coin is 2 wide and 1 high, the proportions of its 64 by 32 sprite, although its m_size has
  // a ratio of 4 to 1.
  EXPECT_THAT(mesh->vertices()[1], IsAt(2, 1));
  EXPECT_THAT(mesh->uv()[3], IsAt(0.5, 0.5));
  // The last column of the frame keeps its width.
  EXPECT_THAT(mesh->vertices()[28], IsAt(4.75, 0));
  // Equal text and settings must yield the same result and material objects, not merely equal
  // ones.
  EXPECT_EQ(one->result(), two->result());
  EXPECT_EQ(one->sharedMaterial(), two->sharedMaterial());
  EXPECT_EQ(one->sharedMaterial()->mainTexture()->width(), 128);

  // A hundred further texts still leave the first result in the cache. One more different text
  // pushes it out, so this pins both the limit and the fact that the oldest entry goes.
  for (int i = 0; i < 100; ++i) two->setText(concat(i));
  EXPECT_TRUE(RichTextMeshHelper::CheckCacheParesTextResult(one->text()));
  two->setText("one more");
  EXPECT_FALSE(RichTextMeshHelper::CheckCacheParesTextResult(one->text()));
}

TEST_F(Widgets, LabelsShowTextsByIdAndEmoji) {
  // The raw string and the single quotes of YAML both keep the backslash and the n as two
  // characters. The label is expected to show a real line break in their place.
  addRows("ResTextList", R"(- {ID: 987001, text: 'two\nlines'})");
  open(R"(
  - {object: known, components: [{UiLabel: {textId: 987001}}]}
  - {object: unknown, components: [{UiLabel: {textId: 987002}}]}
  - {object: launcher, components: [{UiLabel: {}}, {SetTextByLocalCfgId: {id: 987003, args: [987004]}}]}
  - object: chat
    components: [{UiLabel: {fontSize: 20, overflow: ResizeFreely, overflowWidth: 65, maxLines: 2, pivot: TopLeft}}, {BrelmEmojiMono: {}}]
)");
  stage.frame();
  EXPECT_EQ(part<UiLabel>("known")->text(), "two\nlines");
  // A missing row shows its id in the label, so a gap in the tables can be seen on screen.
  EXPECT_EQ(part<UiLabel>("unknown")->text(), "[NO Label]987002");
  EXPECT_EQ(part<UiLabel>("launcher")->text(), "No KVConfig id:987003");

  script("part('chat', 'BrelmEmojiMono'):SetText('hi!/e0001/e0002abcd/e0001')");
  // A character takes 10 units and an emoji two spaces, or 20. After "hi!" and one emoji 50 of 65
  // are used, so the second emoji wraps. The second line holds 20 + 40 = 60, and as maxLines
  // allows no third line, the last code stays as plain text.
  EXPECT_EQ(part<UiLabel>("chat")->text(), "hi!  \n  abcd/e0001");
  const Ptr<Transform> chat = node("chat");
  ASSERT_EQ(chat->childCount(), 2);
  // The sprite sits in the middle of its two spaces: 30 + 10 = 40 across and half a line of 20
  // down. The wrapped one starts its line, at 10 and one line lower.
  EXPECT_THAT(chat->child(0)->localPosition(), IsAt(40, -10));
  EXPECT_THAT(chat->child(1)->localPosition(), IsAt(10, -30));
  EXPECT_TRUE(chat->child(0)->object()->component<UiSprite>()->spriteData());
  EXPECT_EQ(chat->child(1)->object()->component<UiSpriteAnimation>()->framesPerSecond, 4);

  script("part('chat', 'BrelmEmojiMono'):SetText('/e0001/e0777')");
  EXPECT_EQ(part<UiLabel>("chat")->text(), "  /e0777");
  // An unknown code stays as text and gets no sprite. The spare child is switched off and kept, so
  // the count remains 2.
  EXPECT_EQ(chat->childCount(), 2);
  EXPECT_FALSE(chat->child(1)->object()->isActive());
}

TEST_F(Widgets, AnEditionReplacesMarkedTexts) {
  struct Edition : ITextReplacer {
    std::string ReplaceStr(const std::string& text) override { return text; }
    // An empty string means that there is no replacement, which is why label b with number 2 keeps
    // its old text.
    std::string ReplaceStr(int labelNum) override { return labelNum == 1 ? "new" : ""; }
  };
  // The replacer is shared by the markers and must be set before the scene is shown, since the
  // texts are checked without a frame in between. The first mark names no label and must do no
  // harm.
  UITextMarker::TextReplacer() = make<Edition>();
  show(R"(
  - object: page
    components:
      - UITextMarker: {m_textMarks: [{m_labelNum: 1}, {m_label: ./a, m_labelNum: 1}, {m_label: ./b, m_labelNum: 2}]}
    children: [{object: a, components: [{UiLabel: {text: old}}]}, {object: b, components: [{UiLabel: {text: old}}]}]
)");
  EXPECT_EQ(part<UiLabel>("a")->text(), "new");
  EXPECT_EQ(part<UiLabel>("b")->text(), "old");
}

TEST_F(Widgets, ToolsPrepareTemplates) {
  show(R"(
  - {object: screen, components: [{UiRoot: {designWidth: 2668}}, {CreateUIScripts: {}}, {Camera: {}}]}
  - object: item
    components: [{BrelmUIButton: {}}, {UiWidget: {width: 40, height: 90}}]
    children: [{object: caption, components: [{UiWidget: {width: 120, height: 20}}]}]
  - {object: places, components: [{BrelmCommonDisorderComponent: {}}], children: [{object: item_3, pos: [5, 6, 0]}]}
)");
  part<CreateUIScripts>("screen")->Preview();
  EXPECT_EQ(part<Camera>("screen")->orthographicSize, 2);
  part<BrelmUIButton>("item")->Equip();
  // Equip adds the collider itself and fits it around the button and its children: the caption is
  // wider with 120, the button higher with 90.
  EXPECT_THAT(part<BoxCollider>("item")->size, IsAt(120, 90));

  const auto layout = part<BrelmCommonDisorderComponent>("places");
  layout->AddPrefabsData();
  // Removed at once, so that the lookup below can only find the newly made item_3.
  destroyNow(node("item_3")->object());
  layout->NewChildRoot();
  // The old item_3 had no children. A caption at (5, 6) shows that the new one was built from item
  // and put at the recorded position.
  EXPECT_THAT(placeOf("item_3/caption"), IsAt(5, 6));
}

}  // namespace
}  // namespace brelm
