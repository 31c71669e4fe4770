/*
 * Checks how a stack of post effects turns a source picture into the target. Enabled effects add
 * keywords and values to one combined material, which a single last draw uses; with nothing to
 * apply, the picture is copied. Each model's isEnabled decides whether its effect takes part, and
 * temporary textures must be back after every render.
 */
#include <gtest/gtest.h>

#include "RenderStage.h"
#include "engine/render/Bloom.h"
#include "engine/render/surfaces/RenderTexture.h"

using namespace engine;

namespace {

// The smallest effect: it has no draw of its own and only switches a keyword on in the combined
// material.
class Grey : public PostEffect {
 public:
  void prepare(const Ptr<Texture>&, const Ptr<Material>& combined) override { combined->enableKeyword("GREY"); }
};

TEST(PostEffects, ActiveOnesShareOneDraw) {
  RenderStage stage;
  for (const char* name : {"Hidden/Post FX/Uber Shader", "Hidden/Post FX/Bloom"}) Shader::add(make<Shader>(name));
  const auto stack = make<PostEffectStack>(RenderStage::place<Camera>("Main"));
  const auto bloom = make<BloomModel>();
  const auto grey = make<PostEffectModel>();
  stack->add(make<Bloom>(), bloom);
  stack->add(make<Grey>(), grey);
  const auto source = make<RenderTexture>(64, 64), target = make<RenderTexture>(64, 64);
  target->setName("Out");
  const auto draw = [&] {
    DrawLog::clear();
    stack->render(source, target);
    EXPECT_EQ(RenderTexture::temporariesOut(), 0);
    // The entry is returned by value, so it outlives the clearing of the log in the next call.
    return DrawLog::entries().back();
  };

  EXPECT_EQ(draw().material, nullptr) << "copied as it is";
  grey->isEnabled = true;
  EXPECT_EQ(draw().material, stack->context()->materials.get("Hidden/Post FX/Uber Shader"));
  // No camera is drawing and the source has no name, hence the blank before > and the two after
  // blit.
  EXPECT_EQ(DrawLog::text(), " > Out: blit  with Hidden/Post FX/Uber Shader/0\n");
  const Ptr<Material> combined = draw().material;
  EXPECT_TRUE(combined->isKeywordEnabled("GREY"));

  bloom->isEnabled = true;
  grey->isEnabled = false;
  EXPECT_TRUE(draw().value("_BloomTex"));
  EXPECT_GT(DrawLog::entries().size(), 2u);
  // The same material serves every render, so keywords of the last one must be taken off first.
  EXPECT_FALSE(combined->isKeywordEnabled("GREY"));
  EXPECT_TRUE(combined->isKeywordEnabled("BLOOM"));

  stack->context()->isInterrupted = true;
  EXPECT_EQ(draw().material, nullptr);
  stack->dispose();
  EXPECT_EQ(stack->effects().count(), 0);
}

}  // namespace
