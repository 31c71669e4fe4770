#pragma once

#include <string>

#include "Ground.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

/// The text of a buff over a head.
struct HeadBuffTipText {
  /// It is empty again, and its widget destroyed.
  void Release() {
    if (m_tipBuffText) destroy(m_tipBuffText->object());
    *this = {};
  }

  int m_buffId = 0;
  std::string m_content;
  float m_startTime = 0;
  bool m_isShow = false;
  Ptr<Transform> m_tipBuffText = nullptr;
};

}  // namespace brelm
