/*
 * Checks the building blocks of presentation on small hand-made data, without spawning actors: how
 * animations are chosen, faded and timed, how root motion turns keys into a way, how move data is
 * stored, how nodes are looked up and how a guide line is cut. The animation and root motion tests
 * advance time by hand in chosen steps, so the expected values can be worked out exactly. The
 * storage test uses a started client because it writes and reads a real file.
 */
#include "actors/presentation/animation/AnimationContext.h"

#include <gmock/gmock.h>

#include "actors/presentation/GuideRibbon.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "client/ClientStage.h"
#include "core/motion/AnimationMoveExportTool.h"
#include "core/motion/RootMotion.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/scene/Transform.h"

using namespace brelm;

namespace {

/// A model whose states all last a second.
struct AnimationContextTest : testing::Test {
  AnimationContextTest() {
    const auto controller = make<AnimatorController>();
    for (const char* state : {"idle", "attack", "roll", "walk", "hitground_F", "die"})
      controller->states[state].clip = make<AnimationClip>();
    animator->setController(controller);
    context->SetAnimator(animator, nullptr, false, false, "model");
  }
  // Animator and logic time advance by the same amount before the context updates. If one were
  // left out, the shown state and the logical progress would drift apart.
  void pass(float seconds) {
    animator->update(seconds);
    context->UpdateLogicTime(VInt(seconds));
    context->Update(seconds);
  }

  // Declared first, so it is set up before the animator and the context and taken down after them.
  ClientStage client;
  const Ptr<Animator> animator = SceneObject::create("model")->addComponent<Animator>();
  const Ptr<AnimationContext> context = make<AnimationContext>();
};

TEST_F(AnimationContextTest, FadesByTheStatesAndByHowFarTheFirstHasCome) {
  struct Case {
    const char* first;
    float played;
    const char* second;
    float fade;
    bool fades;
  };
  // With clips of one second, the seconds played are also the share played. From attack to
  // hitground_F there is a fade at 0.4 but none at 0.6. With a requested fade of 0.2, attack to
  // roll fades at 0.5, but not at 0.1 nor at 0.85, where only 0.15 seconds are left. Roll to idle
  // and attack to walk fade although none is requested.
  constexpr Case kCases[] = {{"attack", 0.5f, "idle", 0, false},        {"roll", 0.5f, "idle", 0, true},
                             {"attack", 0.9f, "walk", 0, true},         {"attack", 0.4f, "hitground_F", 0, true},
                             {"attack", 0.6f, "hitground_F", 0, false}, {"attack", 0.1f, "roll", 0.2f, false},
                             {"attack", 0.5f, "roll", 0.2f, true},      {"attack", 0.85f, "roll", 0.2f, false}};
  for (const Case& one : kCases) {
    // Forced, so that each case starts its first state whatever the case before has left playing.
    context->PlayAnimator(one.first, 1, {.bForce = true});
    pass(one.played);
    ASSERT_TRUE(context->PlayAnimator(one.second, 1, {.fade = one.fade}));
    EXPECT_EQ(animator->isInTransition(), one.fades) << one.first << " " << one.played << " " << one.second;
  }
}

TEST_F(AnimationContextTest, CallsBackOnceAndCountsProgressAtItsSpeed) {
  int calls = 0;
  context->PlayAnimator("attack", 2, {.callback = [&] { ++calls; }});
  // At speed 2 a quarter of a second covers half of the clip.
  pass(0.25f);
  EXPECT_EQ(context->GetNormalizedTimeLogic(), VInt::PointFive);
  context->PauseAnimation();
  // Pauses do not add up: one resume is enough after two of them. The full second that passes in
  // between brings no progress.
  context->PauseAnimation();
  pass(1);
  EXPECT_FALSE(context->IsStop());
  context->ResumeAnimation();
  pass(0.25f);
  // The clip has reached its end with the pass before; this one shows that the callback does not
  // come again.
  pass(0.25f);
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(context->IsStop());
}

TEST_F(AnimationContextTest, TheNextModelShowsWhatWasAskedWithoutOne) {
  // Without an animator the request returns false but is remembered, and the animator that is set
  // next with replay plays it.
  context->ClearOnUnInst();
  EXPECT_FALSE(context->PlayAnimator("hitground_F"));
  context->SetAnimator(animator, nullptr, false, /*isReplayAnimation=*/true, "model");
  EXPECT_TRUE(context->IsPlaying("hitground_F"));
  EXPECT_FALSE(context->PlayAnimator("somersault"));
  EXPECT_FALSE(context->PlayDeath(false)) << "he lies already";
  EXPECT_TRUE(context->PlayDeath(true));
}

struct RootMotionTest : testing::Test {
  RootMotionTest() {
    clip->m_nameHash = 7;
    clip->m_length = 1;
    // Each key holds x, z and the share of the clip: 2 forward during the first half, then 1
    // sideways during the second.
    clip->m_keys = {{0, 0, 0}, {0, 2, VInt::PointFive}, {1, 2, 1}};
    info->m_states[HashedName("roll").hash()] = clip;
  }
  const Ptr<AnimationMoveClipInfo> clip = make<AnimationMoveClipInfo>();
  const Ptr<AnimationMoveExportInfo> info = make<AnimationMoveExportInfo>();
};

TEST_F(RootMotionTest, CarriesByTheKeysExceptDuringTheFade) {
  RootMotion motion;
  motion.m_animationMoveInfo = info;
  // Forward motion is 4 per second. With a fade of 0.25 the ticks that end at 0.1 and 0.2 are
  // dropped, which costs 0.8 and leaves 1.2 of 2. The sideways part begins after the fade and
  // stays whole.
  for (const auto& [fade, forward] : {std::pair(0.f, 2.f), std::pair(0.25f, 1.2f)}) {
    motion.Start("roll", 1, VInt(fade));
    VInt2 way;
    // Twelve ticks go past the end of the clip, which must add nothing. Each take has to hand out
    // just the new share, or the sum would be too large.
    for (int tick = 0; tick < 12; ++tick) {
      motion.UpdateLogic(VInt(0.1f));
      way += motion.TakeLogicMove();
    }
    EXPECT_EQ(way, VInt2(1, VInt(forward)));
  }
  // A state without keys counts as finished after one tick, so nobody waits for its end.
  motion.Start("unknown", 1, 0);
  motion.UpdateLogic(VInt(0.1f));
  EXPECT_EQ(motion.m_normalizedTimeLogic, VInt::One);
}

TEST_F(RootMotionTest, AFileCutAnywhereCostsALineOfTheLog) {
  using Tool = AnimationMoveExportTool;
  ClientStage client;
  ASSERT_TRUE(client.start());
  const std::string whole = Tool::EncodeMoves({{101, info}}, {{7, clip}});
  const auto load = [&](size_t length) {
    // The data is cut before it is encrypted, so decryption succeeds and the decoder itself meets
    // the cut.
    FileStore::write(concat(client.package, "/", Tool::MOVE_FILE), GlobalCrypto::Encrypte(whole.substr(0, length)));
    return Tool::LoadAnimationMoveData(Tool::MOVE_FILE);
  };
  EXPECT_EQ(load(whole.size()).at(101)->m_states.at(HashedName("roll").hash())->m_keys.back().m_valueZ, VInt(2));
  // Wherever the cut falls, nothing half read may be returned, and there is one error rather than
  // one per missing value.
  for (size_t length = 1; length < whole.size(); ++length) {
    EXPECT_TRUE(load(length).empty()) << length;
    EXPECT_EQ(TestStage::takeErrors().size(), 1u) << length;
  }
  // A name of 200 characters, more than a signed byte can count, has to survive the round trip.
  const std::string longName(200, 'n');
  EXPECT_EQ(Tool::DecodeLengths(Tool::EncodeLengths({{longName, 3}})).at(longName), VInt(3));
}

TEST(ActorTransformCacher, KeepsHitsAndMissesApartByWhereTheSearchBegan) {
  TestStage stage;
  const auto below = [](const Ptr<Transform>& parent, const char* name) {
    return SceneObject::create(name, parent)->transform();
  };
  const auto model = below(nullptr, "model"), skeleton = below(model, "Root_node"), shadow = below(model, "plane"),
             arm = below(skeleton, "arm"), hand = below(arm, "hand");
  const auto cacher = ActorTransformCacher::Of(model->object());
  // The shadow is a sibling of the skeleton and so not below it. This miss must not be taken for
  // the answer when the search starts at the model.
  EXPECT_FALSE(cacher->GetTransform(skeleton, "plane"));
  EXPECT_EQ(cacher->GetTransform("plane"), shadow);
  // With a limit of 1 the search reaches arm but not hand, one level deeper. Naming arm as the
  // second argument also keeps it from hand, which hangs below arm. Neither miss may spoil the
  // plain search that follows.
  EXPECT_EQ(cacher->GetTransform("arm", "", 1), arm);
  EXPECT_FALSE(cacher->GetTransform("hand", "", 1));
  EXPECT_FALSE(cacher->GetTransform("hand", "arm"));
  EXPECT_EQ(cacher->GetTransform("hand"), hand);

  EXPECT_FALSE(cacher->GetTransform("ring"));
  const auto ring = below(hand, "ring");
  // The earlier miss is remembered, so a node that is added later stays unknown until Clear() is
  // called.
  EXPECT_FALSE(cacher->GetTransform("ring"));
  cacher->Clear();
  EXPECT_EQ(cacher->GetTransform("ring"), ring);
}

TEST(GuideRibbon, CutsOnlyLongWays) {
  TestStage stage;
  List<float> lengths;
  // The first leg of 29 stays whole, the second of 30 is cut into 10 and 20.
  for (const auto& segment : GuideRibbon::SegmentsOf({{0, 0, 0}, {0, 0, 29}, {30, 0, 29}}))
    lengths.add(std::round(segment.m_lenToNextPos));
  EXPECT_THAT(lengths, testing::ElementsAre(29, 10, 20));
}

}  // namespace
