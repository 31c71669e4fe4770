/*
 * Registers the text components and the rich text types with the engine's type system, each with
 * the fields and functions that can be reached by name. registerTextWidgets is the way in, and
 * ends with the rich text part, which also installs the hooks. The names are strings of their own,
 * so renaming a C++ member does not change them.
 */
#include "engine/scene/ComponentClass.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "ui/widgets/Widgets.h"
#include "ui/widgets/text/BrelmEmojiMono.h"
#include "ui/widgets/text/CreateUIScripts.h"
#include "ui/widgets/text/LabelHelpers.h"
#include "ui/widgets/text/TextMeshData.h"
#include "ui/widgets/text/TextMeshUIAtlasData.h"

namespace brelm {

namespace {

void registerRichText() {
  using Sprite = TextMeshUIAtlasData;
  // The names come without values, so they must stand in the order of the enumerators.
  registerEnum<Sprite::Type>("TextMeshSpriteType", {"Simple", "Sliced"});
  // The sprite data that was looked up is left out, as RefreshData finds it again from atlas and
  // name.
  TypeBuilder<Sprite>("TextMeshUIAtlasData")
      .base<Asset>()
      .field("m_atlas", &Sprite::m_atlas)
      .field("m_type", &Sprite::m_type)
      .field("m_spriteName", &Sprite::m_spriteName)
      .field("m_size", &Sprite::m_size)
      .field("m_editScale", &Sprite::m_editScale)
      .field("offset", &Sprite::offset)
      .field("m_editOffset", &Sprite::m_editOffset)
      .field("advance", &Sprite::advance)
      .field("mFixedAspect", &Sprite::mFixedAspect);
  // Whether the dictionaries are built is no field, so a new asset shows no sprites before
  // RebuildDictionaries.
  TypeBuilder<TextMeshData>("TextMeshData")
      .base<Asset>()
      .field("textDataEditMode", &TextMeshData::textDataEditMode)
      .field("showInlineFoldout", &TextMeshData::showInlineFoldout)
      .field("showUIAtlasFoldout", &TextMeshData::showUIAtlasFoldout)
      .field("showMasterFoldout", &TextMeshData::showMasterFoldout)
      .field("disableAnimatedText", &TextMeshData::disableAnimatedText);
  registerComponent<TextMeshDataPrefab>("TextMeshDataPrefab")
      .field("m_stmAtlasData", &TextMeshDataPrefab::m_stmAtlasData);
  // From here on RichTextMeshHelper answers when rich texts look for sprites and parsed results.
  RichTextMeshHelper::Install();
}

}  // namespace

void registerTextWidgets() {
  registerComponent<CreateUIScripts>("CreateUIScripts").field("IPHONE_X", &CreateUIScripts::IPHONE_X);
  registerComponent<SetTextByLocalCfgId>("SetTextByLocalCfgId")
      .field("id", &SetTextByLocalCfgId::id)
      .field("args", &SetTextByLocalCfgId::args);
  TypeBuilder<LabelKeyValue>("LabelKeyValue")
      .field("m_label", &LabelKeyValue::m_label)
      .field("m_labelNum", &LabelKeyValue::m_labelNum);
  registerComponent<UITextMarker>("UITextMarker").field("m_textMarks", &UITextMarker::m_textMarks);
  // Both functions are static, so they are registered without an object and get the label as an
  // argument.
  TypeBuilder<UILabelTools>("UILabelTools")
      .function("CheckHasCharacter", &UILabelTools::CheckHasCharacter)
      .function("GetTextLength", &UILabelTools::GetTextLength);
  registerComponent<BrelmEmojiMono>("BrelmEmojiMono").method("SetText", &BrelmEmojiMono::SetText);
  registerRichText();
}

}  // namespace brelm
