#pragma once
#include "engine/math/Vector3.h"
#include "schema/enums/PointType.h"
#include "schema/map/map_file.h"

namespace brelm {

/// A vector of a map file. Players make maps too: one that the file leaves out is zero.
inline Vector3 vectorOf(const Ptr<ReqVector3>& vector) { return vector ? vector->GetVector3() : Vector3::zero; }

inline PointType typeOf(const ReqMapItem& point) { return static_cast<PointType>(point.m_pointType); }

}  // namespace brelm
