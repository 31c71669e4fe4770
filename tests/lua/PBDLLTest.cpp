/*
 * Tests the protobuf module of the scripts against a schema that is compiled on the spot. The
 * fixture starts the script systems, lets protoc turn a schema text into a descriptor set, and
 * registers that set under a module name. The tests then encode and decode in Lua, checking
 * values, exact bytes and error messages.
 */
#include <gmock/gmock.h>

#include <cstdlib>

#include "lua/LuaStage.h"

using namespace brelm;
using testing::HasSubstr;

namespace {

struct PBDLLTest : testing::Test, LuaStage {
  PBDLLTest() {
    write("GameManager", "GameManager = {}");
    start();
    const std::string folder = FileStore::folder(FileStore::Folder::Cache), set = folder + "/test.pb";
    FileStore::write(folder + "/test.proto", R"(
      syntax = "proto2";
      package test;
      message Item { required int32 id = 1; optional string name = 2; optional int32 count = 3 [default = 1]; }
      message Bag {
        repeated Item items = 1;
        repeated sint64 numbers = 2;
        optional double weight = 3;
        optional bytes raw = 4;
        optional Bag inner = 5;
        required bool open = 6;
        repeated fixed32 packed = 7 [packed = true];
        optional uint64 big = 8;
      })");
    const std::string command = concat("protoc -I ", folder, " --descriptor_set_out=", set, " test.proto");
    // Without protoc on the path no test here can run, so the constructor throws and does not go
    // on with a missing descriptor set.
    if (std::system(command.c_str()) != 0) throw IoError("protoc failed");
    // The binary descriptor set is stored the way script modules are, and RegisterPBFlie finds it
    // under this name.
    write("Messages", FileStore::read(set));
    run("pb = require 'pb'; count = classes.CLuaSys.Instance:RegisterPBFlie('Messages')");
  }
};

TEST_F(PBDLLTest, CarriesMessagesThereAndBack) {
  // The count of 2 stands for Item and Bag. The outer bag leaves out its required open, which
  // reads back as false and is no error. Missing fields give their defaults, count 1 and weight 0,
  // while a missing inner message is nil and a missing list is empty. Inserting into that empty
  // list must raise an error.
  run(R"(
    assert(count == 2)
    local bytes = pb.encode('test.Bag', {
      items = {{id = 5, name = 'sword'}, {id = 6, count = 3}},
      numbers = {-1, math.mininteger}, weight = 0.5, raw = '\0\1', inner = {open = true}, big = -1,
    })
    local bag = pb.decode('test.Bag', bytes)
    assert(#bag.items == 2 and bag.items[1].name == 'sword' and bag.items[1].count == 1 and bag.items[2].count == 3)
    assert(bag.numbers[1] == -1 and bag.numbers[2] == math.mininteger)
    assert(bag.weight == 0.5 and bag.raw == '\0\1' and bag.inner.open and not bag.open and bag.big == -1)
    assert(#bag.packed == 0 and bag.inner.inner == nil and bag.inner.weight == 0)
    assert(not pcall(table.insert, bag.packed, 1)))");
  // Byte 8 is the key of field 1 as a varint, followed by the value 0 for the id that was not
  // given. The length is passed because the text contains a zero byte.
  EXPECT_EQ(run("return pb.encode('test.Item', {name = '', count = 1})").text(), std::string("\x08\0", 2))
      << "only what is required or differs from its initial value is written";
  // Key 58 is 7 * 8 + 2, field 7 with a length; 8 bytes follow, holding the little-endian numbers
  // 1 and 2. The doubled backslashes leave the decimal escapes for Lua to read.
  EXPECT_EQ(run("return pb.decode('test.Bag', '\\58\\8\\1\\0\\0\\0\\2\\0\\0\\0').packed[2]").integer(), 2);
}

TEST_F(PBDLLTest, RefusesWhatIsNoMessage) {
  // pcall returns false and the message, and select(2, ...) keeps the message.
  const auto errorOf = [](const std::string& call) {
    return run("return select(2, pcall(function() " + call + " end))").text();
  };
  EXPECT_THAT(errorOf("pb.encode('test.Item', {id = {}})"), HasSubstr("test.Item.id must be a number, not a table"));
  EXPECT_THAT(errorOf("pb.encode('test.None', {})"), HasSubstr("there is no message test.None"));
  // The bag contains itself, so encoding has to stop at a depth limit; otherwise it would never
  // end.
  EXPECT_THAT(errorOf("local bag = {} bag.inner = bag pb.encode('test.Bag', bag)"), HasSubstr("embedded too deep"));
  // Key 10 is field 1 with a length, and the 99 announces bytes that do not follow.
  EXPECT_THAT(errorOf("pb.decode('test.Bag', '\\10\\99')"), HasSubstr("end of buffer"));
  EXPECT_THAT(errorOf("pb.load('')"), HasSubstr("no descriptions"));
}

}  // namespace
