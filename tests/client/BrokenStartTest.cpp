/*
 * Starts the built client as a process of its own on the package that a ClientStage has copied,
 * and judges it by its exit code and its output. A test first spoils files or adds a script where
 * it needs to, then calls run(), which joins both results in one text.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>

#include <cstdio>

#include "client/ClientStage.h"

using namespace brelm;
using testing::HasSubstr;

namespace {

/// The real program on a copy of the sample game.
struct BrokenStartTest : testing::Test {
  /// Its exit code and what it has printed.
  std::string run(const std::string& options, const std::string& wrapper = "") const {
    const auto command =
        concat(wrapper, " \"" HOUSE_BUILD "/bin/client\" --headless --package ", client.package, " ", options, " 2>&1");
    FILE* pipe = popen(command.c_str(), "r");
    std::string output;
    // Reads to the end before pclose, or a client with much to say could lose its reader. The
    // letter is an int so that EOF differs from the byte 255.
    for (int letter; (letter = std::fgetc(pipe)) != EOF;) output += static_cast<char>(letter);
    const int status = pclose(pipe);
    return concat("exit ", WEXITSTATUS(status), "\n", output);
  }
  ClientStage client;
};

TEST_F(BrokenStartTest, EndsWithOneSentence) {
  // The damage adds up: each further fault is met sooner in the start than those before it, so its
  // name is the one reported.
  FileStore::write(client.package + "/Table/ResConstantList.bytes", "cut");
  EXPECT_THAT(run(""), AllOf(HasSubstr("exit 1"), HasSubstr("The start has failed"), HasSubstr("ResConstantList")));
  FileStore::write(client.package + "/Json/Resources/BrWindowConfig.json", "cut");
  EXPECT_THAT(run(""), AllOf(HasSubstr("exit 1"), HasSubstr("BrWindowConfig.json is damaged")));
  FileStore::remove(client.package + "/BUILD_NUMBER");
  EXPECT_THAT(run(""), AllOf(HasSubstr("exit 1"), HasSubstr("The first scene is open"), HasSubstr("BUILD_NUMBER")));
}

TEST_F(BrokenStartTest, APlayFailsWithTheScriptThatRaises) {
  client.addScript("Systems.RestartMgr", "function RestartMgr.Restart() error('no way back') end");
  EXPECT_THAT(run("--autoplay restart"), AllOf(HasSubstr("exit 1"), HasSubstr("no way back")));
}

TEST_F(BrokenStartTest, ASignalEndsItProperly) {
  EXPECT_THAT(run("", "timeout -s TERM 6"), HasSubstr("The client ends after"));
}

}  // namespace
