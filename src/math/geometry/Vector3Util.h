#pragma once
#include "engine/math/Vector3.h"
#include "math/VInt3.h"

namespace brelm {

struct ReqVector3;

/// Between the vectors of tables, map files and messages and those of the engine.
class Vector3Util {
 public:
  /// Of any record with x, y and z. The units are the record's.
  template <class Record>
  static engine::Vector3 Vector3(const Record& v) {
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)};
  }
  template <class Record>
  static engine::Vector3 Position(const Record& v) {
    return Vector3(v);
  }
  /// A new record for a map file.
  template <class Record = ReqVector3>
  static Ptr<Record> ResVector3(const engine::Vector3& v) {
    const auto record = make<Record>();
    record->x = v.x;
    record->y = v.y;
    record->z = v.z;
    return record;
  }

  /// The sixteenth of a turn into which the yaw falls: 0 around 0 degrees, 16 just before it is there again.
  static int32_t GetDirectionByEulers(const engine::Vector3& euler) {
    return truncateTo<int32_t>(euler.y / 22.5f + 0.5f);
  }
  /// Whether x and z differ by no more than this.
  static bool EqualsLa(const engine::Vector3& a, const engine::Vector3& b, float deviation) {
    return std::abs(a.x - b.x) <= deviation && std::abs(a.z - b.z) <= deviation;
  }
  static constexpr bool EqualsLa(const VInt3& a, const VInt3& b, VInt deviation) {
    return VInt::Abs(a.x - b.x) <= deviation && VInt::Abs(a.z - b.z) <= deviation;
  }
};

}  // namespace brelm
