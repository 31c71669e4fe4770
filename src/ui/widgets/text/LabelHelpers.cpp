/*
 * Puts strings from the launcher's configuration or from an installed replacer into labels, and
 * answers small questions about a label's font and width.
 */
#include "ui/widgets/text/LabelHelpers.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/text/UiFont.h"
#include "engine/ui/text/UiLabel.h"
#include "update/launcher/KVconfig.h"

namespace brelm {

void SetTextByLocalCfgId::onStart() {
  const auto label = object()->component<UiLabel>();
  if (id == 0 || !label) return;
  std::vector<FormatArgument> texts;
  // The arguments are ids as well, and each is turned into its string before the outer one is
  // formatted.
  for (const int argument : args) texts.emplace_back(KVconfig::GetStrById(argument));
  label->setText(KVconfig::GetStrOfList(id, texts));
}

void UITextMarker::onWake() {
  if (!TextReplacer()) return;
  for (const LabelKeyValue& mark : m_textMarks) {
    // The replacer is asked even for a mark without a label.
    const std::string text = TextReplacer()->ReplaceStr(mark.m_labelNum);
    if (!text.empty() && mark.m_label) mark.m_label->setText(text);
  }
}

int UILabelTools::CheckHasCharacter(const Ptr<UiLabel>& label, int character) {
  return label && label->bitmapFont() && label->bitmapFont()->glyph(static_cast<char32_t>(character)) ? character : 0;
}

int UILabelTools::GetTextLength(const Ptr<UiLabel>& label, const std::string& text) {
  // The label may be null only when the text is empty. Fractions of the width are dropped.
  return text.empty() ? 0 : truncateTo<int>(label->printedSize().x);
}

}  // namespace brelm
