/*
 * Checks the flat overlap of a circle with a turned box and with a sector, the bounding rectangle
 * of a sector, and the byte form of a collider table. The shape tests compare against distances
 * worked out by hand close to the borders. The table test encodes one box, then decodes its bytes
 * whole, cut short and with a huge number in front.
 */
#include "map/collision/Collision2DUtil.h"

#include <gtest/gtest.h>

#include "engine/math/Rotation.h"
#include "map/collision/ColliderExportTool.h"

using namespace brelm;

namespace {

VInt3 onGround(float x, float z) { return VInt3(Vector3(x, 0, z)); }

TEST(Collision2DUtil, ACircleMeetsBoxAndSector) {
  struct Case {
    float x, z;
    bool meetsBox, meetsSector;
  };
  // A circle of radius 0.5. Both shapes look along +x: the box is 4 long and 2 wide, the sector 4 deep and 90 wide.
  constexpr Case kCases[] = {{0, 0, true, true},      {2.4f, 0, true, true},    {2.6f, 0, false, true},
                             {4.4f, 0, false, true},  {4.6f, 0, false, false},  {0, 1.4f, true, false},
                             {-1, 0, true, false},    {2, 2.6f, false, true},   {2, 2.8f, false, false},
                             {2, -2.6f, false, true}, {2.3f, 1.3f, true, true}, {2.4f, 1.4f, false, true}};
  const VInt3 east(1, 0, 0);
  for (const Case& one : kCases) {
    const VInt3 place = onGround(one.x, one.z);
    // The last two arguments are half the width and half the length, so the box ends at x 2 and z
    // 1. From that corner (2.3, 1.3) is 0.42 away and meets it, while (2.4, 1.4) is 0.57 away and
    // does not.
    EXPECT_EQ(Collision2DUtil::CheckCircleObb(place, VInt::PointFive, VInt3::zero, east, 1, 2), one.meetsBox)
        << one.x << " " << one.z;
    // The slanted side runs along z = x, so (2, 2.6) is 0.6 / 1.41 = 0.42 from it and (2, 2.8) is
    // 0.57.
    EXPECT_EQ(Collision2DUtil::CheckCircleSector(place, VInt::PointFive, VInt3::zero, 4, east, 90), one.meetsSector)
        << one.x << " " << one.z;
  }
}

TEST(Collision2DUtil, TheRectangleOfASectorHoldsAllOfIt) {
  for (int yaw = 0; yaw < 360; yaw += 25) {
    for (const int angle : {30, 90, 170, 200, 360}) {
      const auto towards = [](int degrees) {
        return Rotation::euler(0, static_cast<float>(degrees), 0) * Vector3::forward;
      };
      const VRect rect = Collision2DUtil::GetSectorRect(VInt3::zero, 4, VInt3(towards(yaw)), angle);
      // Stays 2 degrees inside both sides and 0.1 short of the arc, which leaves room for
      // rounding.
      for (int off = -angle / 2 + 2; off < angle / 2 - 1; off += 3)
        ASSERT_TRUE(rect.Contains(VInt3(towards(yaw + off) * 3.9f).xz())) << yaw << " " << angle << " " << off;
    }
  }
}

TEST(ColliderExportTool, ATableComesBackWholeOrNotAtAll) {
  const auto box = make<ColliderExportInfo>();
  box->m_colliderType = ActorColliderType::Box;
  box->m_param2 = box->m_offsetZ = box->m_rotateY = 5;
  box->m_haveOffset = box->m_haveRotateY = true;
  const std::string bytes = ColliderExportTool::Encode({{201, box}});
  EXPECT_EQ(ColliderExportTool::Encode(ColliderExportTool::Decode(bytes)), bytes);
  // Cuts at every length, from nothing to one byte short; none may pass for a smaller table.
  for (size_t length = 0; length < bytes.size(); ++length)
    EXPECT_THROW(ColliderExportTool::Decode(bytes.substr(0, length)), FormatError) << length;
  EXPECT_THROW(ColliderExportTool::Decode("\xff\xff\xff\x7f" + bytes), FormatError);
}

}  // namespace
