#include "engine/device/FileStore.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/device/Preferences.h"
#include "engine/testing/TestStage.h"

using namespace engine;

namespace {

std::string persistent(const std::string& name) {
  return FileStore::folder(FileStore::Folder::Persistent) + "/" + name;
}

TEST(FileStore, WritesReadsListsAndRemoves) {
  const TestStage stage;
  const std::string path = persistent("a/b.txt");
  EXPECT_FALSE(FileStore::tryRead(path));
  FileStore::write(path, "first");
  FileStore::write(path, std::string("new\0er", 6));
  FileStore::append(path, "!");
  EXPECT_EQ(FileStore::read(path), std::string("new\0er!", 7));
  EXPECT_EQ(FileStore::size(path), 7);
  FileStore::write(persistent("c"), "");
  EXPECT_EQ(FileStore::list(persistent("")), (List<std::string>{"a/", "c"}));
  EXPECT_EQ(FileStore::list(persistent(""), true), (List<std::string>{"a/", "a/b.txt", "c"}));
  FileStore::move(persistent("c"), path);
  EXPECT_EQ(FileStore::read(path), "");
  EXPECT_TRUE(FileStore::remove(persistent("a")));
  EXPECT_FALSE(FileStore::remove(persistent("a")));
}

TEST(FileStore, FailureKeepsTheOldFileAndNamesIt) {
  const TestStage stage;
  FileStore::write(persistent("folder/inside"), "x");
  EXPECT_THROW(FileStore::write(persistent("folder"), "y"), IoError);
  EXPECT_EQ(FileStore::list(persistent("")), List<std::string>{"folder/"});
  FileStore::breakFile(persistent("folder/inside"));
  try {
    FileStore::read(persistent("folder/inside"));
    FAIL();
  } catch (const IoError& error) {
    EXPECT_NE(std::string(error.message()).find("folder/inside"), std::string::npos);
  }
}

TEST(FileStore, ThreadsThatWriteTheSameFileDoNotMixTheirContents) {
  const TestStage stage;
  std::atomic<int> faults = 0;
  {
    std::vector<std::jthread> writers;
    for (const char letter : {'a', 'b', 'c', 'd'}) {
      writers.emplace_back([&, whole = std::string(100'000, letter)] {
        for (int i = 0; i < 50; ++i) {
          const bool isWritten = guard([&] { FileStore::write(persistent("shared"), whole); });
          const std::string found = FileStore::tryRead(persistent("shared")).value_or("");
          faults += !isWritten || found != std::string(100'000, found.empty() ? '-' : found[0]);
        }
      });
    }
  }
  EXPECT_EQ(faults, 0);
  EXPECT_EQ(FileStore::list(persistent("")), List<std::string>{"shared"});
}

TEST(FileStore, FollowsAddressesIntoThePackage) {
  const TestStage stage;
  const std::string package = FileStore::folder(FileStore::Folder::Package);
  FileStore::write(package + "/Json/list.json", "{}");
  EXPECT_EQ(FileStore::read("jar:file:///data/app/base.apk!/assets/Json/list.json"), "{}");
  EXPECT_TRUE(FileStore::isFile("file://" + package + "/Json/list.json"));
}

TEST(Preferences, OutliveTheProgramAndKeepTheirTypes) {
  const TestStage stage;
  const std::string folder = persistent("player");
  FileStore::setFolder(FileStore::Folder::Persistent, folder);
  Preferences::set("fps", 30);
  Preferences::set("volume", 1.0f);
  Preferences::set("name", "刘备");
  Preferences::set("gone", 1);
  Preferences::remove("gone");

  // As another run finds them.
  const std::string stored = FileStore::read(folder + "/preferences.json");
  resetProcessState();
  FileStore::write(persistent("preferences.json"), stored);
  EXPECT_EQ(Preferences::integer("fps"), 30);
  EXPECT_EQ(Preferences::number("volume"), 1.0f);
  EXPECT_EQ(Preferences::text("name"), "刘备");
  EXPECT_FALSE(Preferences::has("gone"));
  EXPECT_EQ(Preferences::text("fps", "other"), "other");
  EXPECT_EQ(Preferences::integer("volume", 7), 7);
}

TEST(Preferences, DamagedFileIsPutAside) {
  const TestStage stage;
  Log::setQuiet(true);
  FileStore::write(persistent("preferences.json"), "{\"fps\": 30");
  EXPECT_EQ(Preferences::integer("fps", 60), 60);
  Preferences::set("fps", 45);
  EXPECT_EQ(FileStore::read(persistent("preferences.json.broken")), "{\"fps\": 30");
  EXPECT_EQ(Preferences::integer("fps"), 45);
}

}  // namespace
