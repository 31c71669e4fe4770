#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// Which template shows a model at one level of quality. Shared by all actors of the model; nobody changes it.
struct SceneActorPrefabInfo : Object {
  /// With suffix and extension.
  std::string m_ResourcePath;
  /// It is a part that has to be merged with others. Only known to those who have asked.
  bool m_isMergeRess = false;
  /// Without suffix and extension.
  std::string m_srcPath;
};

}  // namespace brelm
