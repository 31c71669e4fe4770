/*
 * Checks where a material's values come from and who shares them. A value set on the material
 * counts first, then the default of its shader, then zero. Renderers hand out either the shared
 * material or a copy of their own, and ShaderValues are copied so that a later change stays on one
 * side. The materials come from code as well as from text files in the AssetStore.
 */
#include "engine/render/surfaces/Material.h"

#include <gtest/gtest.h>

#include "RenderStage.h"
#include "engine/render/surfaces/Texture.h"

using namespace engine;

namespace {

TEST(Material, KeepsWhatTheShaderLacksAndReadsItsDefaults) {
  RenderStage stage;
  AssetStore::addFile("skin.shader", R"(
shader: Game/Skin
queue: AlphaTest
tags: {RenderType: Opaque}
properties:
  _Color: color
  _Gloss: {type: float, default: 0.5}
passes: [Base, {name: Caster, tags: {LightMode: ShadowCaster}}]
)");
  const auto shader = AssetStore::load<Shader>("skin.shader");
  ASSERT_TRUE(shader);
  EXPECT_EQ(Shader::find("Game/Skin"), shader);
  EXPECT_EQ(Shader::find("Game/Hair"), nullptr);

  const auto material = make<Material>(shader);
  EXPECT_EQ(material->queue(), 2450);
  EXPECT_EQ(material->getFloat("_Gloss"), 0.5f);
  EXPECT_EQ(material->color(), Color::white);
  // Names of passes are compared without regard to case: the shader calls it Caster.
  EXPECT_TRUE(material->hasPass("caster"));
  EXPECT_FALSE(material->hasPass("Outline"));
  material->setInt("_Extra", 7);
  // hasProperty asks what the shader declares, while the getters also find values that were only
  // set on the material.
  EXPECT_FALSE(material->hasProperty("_Extra"));
  EXPECT_EQ(material->getInt("_Extra"), 7);
  EXPECT_EQ(material->getFloat("_Extra"), 7);

  material->setShader(nullptr);
  EXPECT_EQ(material->getInt("_Extra"), 7);
  // The 0.5 was the shader's default and goes with it, whereas _Extra was stored in the material
  // and stays.
  EXPECT_EQ(material->getFloat("_Gloss"), 0);
  EXPECT_FALSE(material->hasPass("Caster"));
}

TEST(Material, IsReadFromTextUpToEachMistake) {
  RenderStage stage;
  AssetStore::add("skin.png", make<Texture>(2, 2));
  AssetStore::addFile("skin.shader", "shader: Game/Skin");
  AssetStore::addFile("hero.mat", R"(
shader: $skin.shader
queue: 3001
keywords: [_GLOW]
values:
  _MainTex: $skin.png
  _MaskTex: $missing.png
  _Color: "#FF0000"
  _Tint: [0, 1, 0]
  _Mode: 3
  _Gloss: 0.25
  _Broken: {a: 1}
)");
  const auto material = AssetStore::load<Material>("hero.mat");
  ASSERT_TRUE(material);
  EXPECT_EQ(material->shader()->name(), "Game/Skin");
  EXPECT_EQ(material->queue(), 3001);
  EXPECT_TRUE(material->isKeywordEnabled("_GLOW"));
  EXPECT_EQ(material->mainTexture()->width(), 2);
  EXPECT_EQ(material->color(), Color::red);
  // The form of a value decides its type: a list of three numbers is a colour with full alpha, a
  // whole number an int.
  EXPECT_EQ(material->getColor("_Tint"), Color::green);
  EXPECT_EQ(material->getInt("_Mode"), 3);
  EXPECT_EQ(material->getFloat("_Gloss"), 0.25f);
  const auto errors = TestStage::takeErrors();
  // The missing picture and the map under _Broken give one error each, and the values between them
  // are still read.
  ASSERT_EQ(errors.size(), 2u);
  EXPECT_NE(errors[0].find("hero.mat:7"), std::string::npos) << errors[0];
}

TEST(Material, OwnOnesAreCopiedOnceSharedOnesChangeForAll) {
  RenderStage stage;
  const auto shared = RenderStage::material("Skin");
  const auto a = RenderStage::cube("a", 0, shared), b = RenderStage::cube("b", 0, shared);
  // The first call makes the copy and puts it into the renderer; later calls return the same one.
  const Ptr<Material> own = a->material();
  EXPECT_NE(own, shared);
  EXPECT_EQ(a->material(), own);
  EXPECT_EQ(a->sharedMaterial(), own) << "the renderer is drawn with the copy";
  own->setFloat("_Alpha", 0.5f);
  EXPECT_EQ(shared->getFloat("_Alpha"), 0);
  EXPECT_EQ(b->sharedMaterial(), shared);

  b->setMaterial(own);
  EXPECT_EQ(b->material(), own) << "a given one is not copied";
  b->setSharedMaterial(shared);
  // Setting a shared material makes the renderer copy again at the next material() call.
  EXPECT_NE(b->material(), shared);
}

TEST(ShaderValues, CopiesShareUntilOneChanges) {
  RenderStage stage;
  ShaderValues a;
  a.setFloat("_A", 1);
  a.setMatrices("_M", {Matrix4::zero, Matrix4::identity});
  a.setTextureOffset("_Tex", {0.25f, 0.5f});
  ShaderValues b = a;
  b.setFloat("_A", 2);
  b.unset("_M");
  EXPECT_EQ(a.getFloat("_A"), 1);
  EXPECT_EQ(a.getMatrices("_M").size(), 2u);
  EXPECT_FALSE(b.isSet("_M"));
  EXPECT_EQ(b.getTextureScale("_Tex"), Vector2(1, 1));
  // Scale and offset live in one vector, scale in x and y, offset in z and w. Only the offset was
  // set, so the scale reads as 1.
  EXPECT_EQ(b.getVector("_Tex_ST"), Vector4(1, 1, 0.25f, 0.5f));
  EXPECT_EQ(PropertyId("_A"), PropertyId("_A"));
  EXPECT_GT(PropertyId("_A").number(), 0);
}

}  // namespace
