#pragma once
#include "engine/assets/Asset.h"
#include "engine/scene/Component.h"
#include "ui/widgets/text/RichTextMeshHelper.h"

namespace brelm {

/// Lists the sprites that all rich texts may name. The one that woke last counts.
class TextMeshDataPrefab : public Component {
 public:
  List<Ptr<TextMeshUIAtlasData>> m_stmAtlasData;

  void onWake() override { RichTextMeshHelper::SetDataObject(this); }
};

/// The asset through which a rich text reaches the named sprites.
class TextMeshData : public Asset {
 public:
  bool disableAnimatedText = false;
  /// How the editor shows it.
  bool textDataEditMode = false, showInlineFoldout = false, showUIAtlasFoldout = false, showMasterFoldout = true;

  /// Empty until `RebuildDictionaries`; from then on the one map of the process.
  const RichTextMeshHelper::Sprites& atlass() const { return m_isBuilt ? RichTextMeshHelper::atlass() : m_none; }
  void RebuildDictionaries() { m_isBuilt = true; }

 private:
  bool m_isBuilt = false;
  RichTextMeshHelper::Sprites m_none;
};

}  // namespace brelm
