#include "ui/widgets/text/BrelmEmojiMono.h"

#include <cmath>

#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiSpriteAnimation.h"
#include "resources/ResourceMgr.h"
#include "schema/tables/interface.h"
#include "tables/TableLoader.h"
#include "ui/windows/BaseUIViewComponent.h"

namespace brelm {

namespace {

constexpr size_t kEmojiCodeLength = 6;

}  // namespace

struct BrelmEmojiMono::Codes {
  Codes() {
    for (const auto& row : TableLoader::Instance()->GetTable<ResChatEmojiList>()) {
      if (!row->frame.empty()) m_EmojiDic.add(FormatChatEmojiID(row->ID), row);
    }
  }

  OrderedMap<std::string, Ptr<ResChatEmoji>> m_EmojiDic;
};

std::string BrelmEmojiMono::FormatChatEmojiID(int id) {
  if (id > 9999) Log::error("error::=> id is out of rang [1, 9999]");
  return concat(id < 0 ? "/e-" : "/e", paddedText(std::abs(int64_t{id}), 4));
}

bool BrelmEmojiMono::CheckHaveEmoji(std::string_view text) {
  for (size_t i = 0; i + kEmojiCodeLength <= text.size(); ++i) {
    const bool hasDigits = text.substr(i + 2, 4).find_first_not_of("0123456789") == std::string_view::npos;
    if (text[i] == '/' && text[i + 1] >= 'a' && text[i + 1] <= 'z' && hasDigits) return true;
  }
  return false;
}

void BrelmEmojiMono::SetText(const std::string& text) {
  for (const auto& child : transform()->children()) BrelmTools::SetActive(child, false);
  const auto label = object()->component<UiLabel>();
  std::string shown = text;
  const List<EmojiItemInfo> found = ReplaceEmoji(*label, shown);
  label->setText(shown);
  for (int i = 0; i < found.count(); ++i) CreateEmoji(*label, i, found[i]);
}

List<BrelmEmojiMono::EmojiItemInfo> BrelmEmojiMono::ReplaceEmoji(const UiLabel& label, std::string& text) {
  List<EmojiItemInfo> found;
  if (!CheckHaveEmoji(text)) return found;
  UiTextStyle style = label.style();
  style.maxWidth = label.wrapWidth();
  const auto fontSize = static_cast<float>(label.fontSize());

  // The room of an emoji is a whole number of blanks.
  const float blank = std::max(UiTextLayout(" ", style).lastLineWidth(), 1.0f);
  const int blanks = std::max(truncateTo<int>(std::ceil((fontSize + label.spacingX()) / blank)), 1);
  const float room = blank * static_cast<float>(blanks);

  for (size_t at = text.find('/'); at != std::string::npos; at = text.find('/', at + 1)) {
    const auto row = processState<Codes>().m_EmojiDic.valueOr(text.substr(at, kEmojiCodeLength), nullptr);
    if (!row) continue;
    const UiTextLayout before(std::string_view(text).substr(0, at), style);
    const bool breaks = style.maxWidth > 0 && before.lastLineWidth() + room > static_cast<float>(style.maxWidth);
    const int line = before.lineCount() - (breaks ? 0 : 1);
    if (label.maxLines() > 0 && line >= label.maxLines()) break;

    const float left = breaks ? 0 : before.lastLineWidth();
    const float down = (room - label.spacingY()) / 2 + static_cast<float>(line) * (fontSize + label.spacingY());
    found.add({{left + room / 2, -down}, row});
    text.replace(at, kEmojiCodeLength, (breaks ? "\n" : "") + std::string(static_cast<size_t>(blanks), ' '));
  }
  return found;
}

void BrelmEmojiMono::CreateEmoji(const UiLabel& label, int index, const EmojiItemInfo& emoji) const {
  Ptr<SceneObject> item = index < transform()->childCount() ? transform()->child(index)->object() : nullptr;
  if (!item) {
    item = ResourceMgr::GetInstantiateAsset(RessType::RT_UIItem, "emotion_item", RessStorgeType::RST_Always);
    BrelmTools::SetParent(item->transform(), transform());
  }
  item->setActive(true);
  const float fromRight = label.pivot() == UiWidget::Pivot::TopRight ? static_cast<float>(label.width()) : 0;
  item->transform()->setLocalPosition({emoji.position.x - fromRight, emoji.position.y});
  item->component<UiSprite>()->setSize(label.fontSize(), label.fontSize());

  const ResChatEmoji& row = *emoji.row;
  BaseUIViewComponent::LoadUISpriteNew(item->transform(), row.frame[0], row.atlasName, false);
  if (row.frame.size() == 1) {
    BrelmTools::DisableComponent<UiSpriteAnimation>(item);
    return;
  }
  const auto animation = BrelmTools::GetOrAddComponent<UiSpriteAnimation>(item);
  animation->setFrames(List<std::string>(row.frame.begin(), row.frame.end()));
  animation->isPixelPerfect = row.makePixelPerfect == 1;
  animation->framesPerSecond = row.interval > 0 ? truncateTo<int>(std::ceil(1 / row.interval)) : 0;
  animation->setEnabled(true);
}

void BrelmEmojiMono::onDestroy() {
  for (int i = transform()->childCount() - 1; i >= 0; --i)
    ResourceMgr::DestoryResourceInstance(transform()->child(i)->object());
}

}  // namespace brelm
