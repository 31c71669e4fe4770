/*
 * Gives the model maker poses that refer to each other in a circle, and expects an error with
 * file, line and pose instead of an endless search.
 */
#include "client/packer/ModelMaker.h"

#include <gmock/gmock.h>

#include "engine/base/Error.h"
#include "engine/device/FileStore.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

TEST(ModelMaker, NamesAPoseThatIsLikeItself) {
  const TestStage stage;
  const std::string folder = FileStore::folder(FileStore::Folder::Persistent);
  for (const auto& [poses, complaint] :
       {std::pair{"{like: bow}", "folk.yaml:3: the pose bow is like itself"},
        {"{like: nod}\n  nod: {like: bow}", "folk.yaml:3: the pose nod is like itself"}}) {
    FileStore::write(folder + "/sources/folk.yaml",
                     concat("bones: {root: {}, hips: {on: root}}\nposes:\n  bow: ", poses,
                            "\nclips: {stand: {length: 1, keys: {0: bow}}}\nmodels: {}"));
    EXPECT_THAT([&] { ModelMaker::Make(folder + "/sources", folder + "/bundles", folder); },
                testing::ThrowsMessage<FormatError>(testing::HasSubstr(complaint)));
  }
}

}  // namespace
