/*
 * Checks the bytes of lockstep actions in both directions: Pack turns a client's request into a
 * message, and UnPack turns what the server relays back into a package. The two forms differ,
 * since a sent message opens with a three-byte head and leaves the role at zero, whereas a
 * received one starts with the action and may name the role. Cut, unknown and random input is
 * tried as well as well-formed messages. The last test covers the coding of directions as angles.
 */
#include "net/lockstep/LSStream.h"

#include <gmock/gmock.h>

#include <random>

#include "engine/testing/TestStage.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "schema/wire/battle.h"
#include "schema/wire/boss_battles.h"
#include "schema/wire/envelope.h"

namespace brelm {
namespace {

using namespace std::string_literals;

Ptr<CSPackage> requestWith(const Ptr<FrameSyncItem>& item) {
  const auto pack = make<CSPackage>();
  pack->body = make<CSPackageBody>();
  pack->body->frameSync = item;
  return pack;
}

Ptr<SCPackage> received(const std::string& message) {
  return LSStream::UnPack(message, 0, static_cast<int>(message.size()), 0);
}

TEST(LSStream, AMoveHasTheBytesThatTheServerExpects) {
  TestStage stage;
  const auto item = make<FrameSyncItem>();
  item->action = 2;
  item->info = make<FrameAction>();
  const auto move = item->info->move = make<MovePostion>();
  move->angle = 185, move->PosX = 12345, move->PosZ = -1;
  // The second argument leads the head, as 7 does here. The numbers take four bytes each, low byte
  // first: 185 is B9 00 00 00, 12345 is 39 30 00 00 and -1 is four times FF.
  EXPECT_EQ(LSStream::Pack(requestWith(item), 7), "\x07\0\x06\x02\0\xB9\0\0\0\x39\x30\0\0\xFF\xFF\xFF\xFF\0"s);
}

TEST(LSStream, EveryActionOfAClientHasItsLengthAndComesBackAsItWent) {
  TestStage stage;
  struct Case {
    char type;
    bool hasRole;
    std::string fields;
  };
  // No two bytes alike, so that fields cannot be taken for one another.
  const auto bytes = [next = '\x10'](int count) mutable {
    std::string run;
    while (count-- > 0) run += next++;
    return run;
  };
  auto some = bytes;
  const std::string text = "\2\0A\0\x2d\x4e"s;
  const Case cases[] = {{2, true, some(12) + '\1'},
                        {4, true, text + "\1\0"s + some(8)},
                        {6, true, some(8)},
                        {12, true, some(24)},
                        {13, true, '\1' + some(8)},
                        {14, true, some(44)},
                        {19, false, some(16)},
                        {20, true, some(4) + text},
                        {21, true, some(16) + text},
                        {22, false, '\2' + some(24) + '\1' + some(4) + '\0'},
                        {26, false, some(56)},
                        {28, true, text},
                        {30, true, "\1"},
                        {33, true, ""},
                        {36, false, some(16)},
                        {39, false, some(16)},
                        {41, true, some(12)},
                        {43, false, some(16)}};
  for (const auto& [type, hasRole, fields] : cases) {
    SCOPED_TRACE(int{type});
    const std::string message = type + (hasRole ? "\xC8"s : "") + fields;
    const Ptr<FrameSyncItem> item = received(message)->body->frameSyncItem;
    EXPECT_EQ(item->action, type);
    EXPECT_EQ(item->role_index, hasRole ? 200 : 0);
    // Role 200 arrives as the byte C8, read without a sign, yet goes out as 0: the sent form does
    // not repeat who acted.
    EXPECT_EQ(LSStream::Pack(requestWith(item), 0), "\0\0\6"s + type + (hasRole ? "\0"s : "") + fields);
    // Each shorter piece, from the action byte alone to one byte too few, must throw and not come
    // back half filled.
    for (size_t cut = 1; cut < message.size(); ++cut) EXPECT_THROW(received(message.substr(0, cut)), IndexOutOfRange);
  }
}

TEST(LSStream, WhatCannotBeToldIsNotSent) {
  TestStage stage;
  const auto item = make<FrameSyncItem>();
  item->action = 22;
  EXPECT_FALSE(LSStream::Pack(requestWith(item), 0)) << "without its payload";
  item->info = make<FrameAction>();
  item->info->trap = make<MonsterTrap>();
  // Targets 0 to 254 are 255 entries, the most that a count of one byte holds. One more makes 256,
  // which would be written as 0.
  for (int target = 0; target < 255; ++target) item->info->trap->TargetID.add(target);
  EXPECT_TRUE(LSStream::Pack(requestWith(item), 0));
  item->info->trap->TargetID.add(255);
  EXPECT_FALSE(LSStream::Pack(requestWith(item), 0)) << "with a count that would wrap";
  item->action = 32;
  EXPECT_FALSE(LSStream::Pack(requestWith(item), 0)) << "what only the server may say";
  EXPECT_FALSE(LSStream::Pack(nullptr, 0));
}

TEST(LSStream, AServersActionThatDoesNotDecodeComesWithoutPayload) {
  TestStage stage;
  EXPECT_EQ(received("\x20\xF0\x01\x3C")->body->frameSyncItem->info->time, 60);
  EXPECT_TRUE(received("\x20")->body->frameSyncItem->info);
  EXPECT_FALSE(received("\x20\xF0")->body->frameSyncItem->info);
  EXPECT_FALSE(received("\3abc"));
  // Offset 1 plus this length is more than an int holds, so a bounds check that adds the two would
  // overflow.
  EXPECT_FALSE(LSStream::UnPack("\1abcd", 1, INT32_MAX, 0));
}

TEST(LSStream, RandomBytesAreNeverReadBeyondTheirEnd) {
  TestStage stage;
  std::mt19937 chance(1);
  int understood = 0;
  for (int round = 0; round < 5000; ++round) {
    // On the heap and without spare room, where the sanitizer sees one byte too many.
    std::vector<char> message(1 + chance() % 70);
    // About three bytes in four are 0, 1 or 2, which keeps counts and lengths small enough for
    // many messages to decode. The fixed seed repeats the same 5000 rounds.
    for (char& byte : message) byte = static_cast<char>(chance() % 4 ? chance() % 3 : chance());
    message[0] = static_cast<char>(chance() % 46);
    try {
      understood +=
          LSStream::UnPack({message.data(), message.size()}, 0, static_cast<int>(message.size()), 0) != nullptr;
    } catch (const IndexOutOfRange& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr("ILEStream out of range:"));
    }
  }
  EXPECT_GT(understood, 1000);
}

TEST(LockStepMoveDir, FacingsGoInStepsOfTwoDegrees) {
  const std::pair<Vector3, int> facings[] = {
      {{0, 0, 1}, 0},      {{1, 0, 0}, 45}, {{0, 0, -1}, 90}, {{-1, 0, 0}, -45}, {{-0.7071f, 0, 0.7071f}, -23},
      {Vector3::zero, 185}};
  for (const auto& [direction, code] : facings) {
    EXPECT_EQ(LockStepMoveDir::GetFaceAngleByDir(direction), code);
    // A step of two degrees errs by one at most, about 0.0175 in length: -45 degrees is coded as
    // -23 and comes back as -46. The code 185 stands for no direction and lies outside -90 to 90.
    EXPECT_LT((LockStepMoveDir::GetFaceDirByAngle(code) - direction).length(), 0.02f) << code;
  }
}

}  // namespace
}  // namespace brelm
