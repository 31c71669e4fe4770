#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class UiLabel;
}

/// Small ways of getting text into labels, and of measuring it.
namespace brelm {

/// Gives the label on its object one of the launcher's strings when it starts, for screens that show before there are
/// any tables.
class SetTextByLocalCfgId : public Component {
 public:
  /// 0 is none.
  int id = 0;
  /// The strings that take its places.
  List<int> args;

  void onStart() override;
};

class ITextReplacer : public Object {
 public:
  virtual std::string ReplaceStr(const std::string& text) = 0;
  /// The empty text leaves the label as it is.
  virtual std::string ReplaceStr(int labelNum) = 0;
};

struct LabelKeyValue {
  Ptr<UiLabel> m_label;
  int m_labelNum = 0;

  bool operator==(const LabelKeyValue& other) const { return m_label == other.m_label; }
};

/// Numbers the labels of a template, so that an edition which installs a replacer can give them other texts.
class UITextMarker : public Component {
 public:
  static Ptr<ITextReplacer>& TextReplacer() { return processState<State>().TextReplacer; }

  List<LabelKeyValue> m_textMarks;

  void onWake() override;

 private:
  struct State {
    Ptr<ITextReplacer> TextReplacer;
  };
};

class UILabelTools {
 public:
  /// The character if the label's bitmap font has it, else 0.
  static int CheckHasCharacter(const Ptr<UiLabel>& label, int character);
  /// The width of what the label shows now; the text only says whether it is 0.
  static int GetTextLength(const Ptr<UiLabel>& label, const std::string& text);
};

enum class UIHighlightType { HType_UpdateGeometry, HType_Invalidate };

/// A widget that has changed, for a developer's overlay.
struct UIHighlightWidget {
  std::string name;
  /// Its corners.
  List<Vector3> screenPos;
  float timeChanged = 0;
  UIHighlightType type = UIHighlightType::HType_UpdateGeometry;
};

}  // namespace brelm
