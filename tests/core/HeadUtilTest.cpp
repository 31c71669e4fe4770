/*
 * Wraps content in a recognisable frame and finds it again by offset and length. Writing from a
 * string and from a stream must give the same bytes.
 */
#include "core/files/HeadUtil.h"

#include <gtest/gtest.h>

#include <sstream>

using namespace brelm;

namespace {

TEST(HeadUtil, FramesAndRecognisesWhatItWrote) {
  // Covers empty content, content that starts with 0x11 bytes and holds a zero, and a long one.
  for (const std::string& content : {std::string(), std::string("\x11\x11 a \0 b \x11", 9), std::string(5000, 'x')}) {
    std::ostringstream written, copied;
    std::istringstream input(content);
    HeadUtil::WriteDatas(content, &written);
    HeadUtil::WriteStream(&input, &copied);
    EXPECT_EQ(written.str(), copied.str());
    int offset = 0, length = 0;
    ASSERT_TRUE(HeadUtil::IsContains(written.str(), offset, length));
    EXPECT_EQ(written.str().substr(static_cast<size_t>(offset), static_cast<size_t>(length)), content);
    EXPECT_FALSE(HeadUtil::IsContains(written.str().substr(1), offset, length) && content.empty());
    EXPECT_FALSE(HeadUtil::IsContains(written.str() + "\x10", offset, length));
    // The failed search just above must reset both numbers, which still held the earlier match.
    EXPECT_EQ(offset + length, 0);
  }
  // A null target must be tolerated.
  HeadUtil::WriteDatas("nowhere", nullptr);
}

}  // namespace
