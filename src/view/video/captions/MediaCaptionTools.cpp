/*
 * Shows a video's subtitles, name cards and flags in step with its time of play. `CaptionAssembly`
 * copies the lines of the video's table row into three tracks; `Update` then turns the player's
 * seconds into milliseconds and asks each track for the line that is due. A track's cursor moves
 * only forward, so its lines must stand in the order of their times. `Update` does nothing before
 * `Play`, and `Dispose` has to come before the next video, because new lines are appended to the
 * old.
 */
#include "view/video/captions/MediaCaptionTools.h"

#include "core/settings/ConstantsData.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/tweens/Tween.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiTexture.h"
#include "schema/tables/notices.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "view/video/MediaPlayerMgrBase.h"

namespace brelm {

namespace {

constexpr int kCaptionSpeed = 2000350;
/// The groups of a flag's tweens.
constexpr int kFlagEnters = 1, kNameComes = 2, kNameGoes = 3;

// Gives nullptr if the root, the path or the component is missing. `showText` and `runTweenGroup`
// accept that, so a card or flag may lack a label.
template <class T>
Ptr<T> partAt(const Ptr<Transform>& root, std::string_view path) {
  const Ptr<Transform> node = root ? root->find(path) : nullptr;
  return node ? node->object()->component<T>() : nullptr;
}

void showText(const Ptr<UiLabel>& label, const std::string& text) {
  if (label) label->setText(text);
}

enum class Tweens { Reset, Replay };

// Resets the tweens of one group below the root, and with `Replay` also starts those of type
// `Normal`. Other groups are left alone, so one label can carry both its coming and its going.
void runTweenGroup(const Ptr<Component>& root, int group, Tweens what) {
  if (!root) return;
  for (const Ptr<Tween>& tween : root->object()->componentsInChildren<Tween>(true)) {
    if (tween->group != group) continue;
    tween->reset();
    if (what == Tweens::Replay && tween->useType == Tween::Normal) tween->play();
  }
}

}  // namespace

// Moves on by at most one line in a call. The call that finds a line over returns nullptr even if
// the next one is due, so between two neighbours there is an `Update` with nothing to show; cards
// and flags are hidden in it and set up afresh for the next line. After a jump past five lines,
// five calls go by before the sixth can show.
CaptionConfig* MediaCaptionTools::Track::At(float time) {
  if (cursor >= lines.count()) return nullptr;
  CaptionConfig& line = lines[cursor];
  if (time > line.EndTime) ++cursor;
  return line.Covers(time) ? &line : nullptr;
}

MediaCaptionTools::MediaCaptionTools(const Ptr<MediaPlayerMgrBase>& backEnd, const Ptr<UiLabel>& captionLabel,
                                     const Ptr<Transform>& nameCard, const Ptr<Transform>& flagRoot)
    : m_backEnd(backEnd),
      m_captionLabel(captionLabel),
      _captionSpeed(ConstantsData::GetValue(kCaptionSpeed)),
      m_nameCard(nameCard),
      m_flagRoot(flagRoot) {
  // The label must not be null here. If its parent has no panel, `CaptionLoop` never writes a
  // subtitle.
  if (const Ptr<Transform>& above = captionLabel->transform()->parent())
    maskPanel = above->object()->component<UiPanel>();
}

void MediaCaptionTools::Play(const std::string& videoName) {
  _videoState = true;
  CaptionAssembly(videoName);
}

// Only the first row with that name counts; an unknown name adds nothing.
void MediaCaptionTools::CaptionAssembly(const std::string& videoName) {
  for (const auto& row : TableLoader::Instance()->GetTable<ResSubtitleList>()) {
    if (row->name != videoName) continue;
    for (const auto& line : row->subtitle) Captions.lines.emplace_back(line, ConfigTypeEnum::Subtitle);
    for (const auto& line : row->introduction) HumanCaption.lines.emplace_back(line, ConfigTypeEnum::Introduction);
    for (const auto& line : row->videoFlagInfo) FlagCaption.lines.emplace_back(line, ConfigTypeEnum::VideoFlag);
    return;
  }
}

void MediaCaptionTools::Update() {
  if (!m_backEnd || !_videoState) return;
  const float time = m_backEnd->GetPlayTime() * 1000;
  CaptionLoop(time);
  if (m_nameCard) CaptionNameShow(time);
  if (m_flagRoot) FlagShow(time);
}

void MediaCaptionTools::Dispose() {
  _videoState = false;
  // An empty track also has its cursor at 0; an old cursor would skip the first lines of the next
  // video. No pointer to a line outlives an `Update`, so the lists can go at any time between two.
  Captions = HumanCaption = FlagCaption = {};
  m_flagRoot = nullptr;
  lastFlagChangeTime = 0;
  lastFlagTextIndex = 0;
}

void MediaCaptionTools::CaptionLoop(float time) {
  constexpr int kLongestLine = 28;
  constexpr float kHalfCharacter = 15, kHalfPanel = 420;
  CaptionConfig* line = Captions.At(time);
  if (!line) return showText(m_captionLabel, "");
  if (!maskPanel) return;
  // Done once for each line: sets the text and the start of its reveal. Ten characters give -15 *
  // 10 - 420 = -570; from 28 characters on it stays at -840.
  if (!std::exchange(line->CationState, true)) {
    showText(m_captionLabel, line->Captionvalue);
    m_revealOffset =
        -kHalfCharacter * static_cast<float>(std::min(textLength(line->Captionvalue), kLongestLine)) - kHalfPanel;
  }
  // Added once in each `Update`, so the pace follows the frame rate. At a speed of 6, a start of
  // -570 reaches 0 after 95 updates, and the region then stays there.
  m_revealOffset += _captionSpeed;
  maskPanel->clipOffset = {std::min(m_revealOffset, 0.f), 0};
}

void MediaCaptionTools::CaptionNameShow(float time) {
  constexpr const char* countryTexture[] = {"bg_qi_wei", "bg_qi_shu", "bg_qi_wu", "bg_qi_jin", "bg_qi_ta"};
  const CaptionConfig* line = HumanCaption.At(time);
  if (line) {
    showText(partAt<UiLabel>(m_nameCard, "Desc"), line->HumanDes);
    showText(partAt<UiLabel>(m_nameCard, "Name"), line->Captionvalue);
    // The texture is chosen only while the card is still hidden, which is once for each line.
    // Indices count from 1, so 2 takes "bg_qi_shu"; outside 1 to 5 the card keeps the texture it
    // has.
    if (!m_nameCard->object()->activeSelf() && line->CountryIndex >= 1 &&
        line->CountryIndex <= std::ssize(countryTexture))
      BrelmUITools::SetUITexture(partAt<UiTexture>(m_nameCard, "bg"), countryTexture[line->CountryIndex - 1]);
  }
  m_nameCard->object()->setActive(line != nullptr);
}

void MediaCaptionTools::FlagShow(float time) {
  CaptionConfig* line = FlagCaption.At(time);
  if (!line || !line->videoFlagInfo) return m_flagRoot->object()->setActive(false);

  VideoFlagInfo& flag = *line->videoFlagInfo;
  // A hidden root means that this line has just begun. The index must be 0 and the labels chosen
  // before `FlagTextChange` writes the first name to them.
  if (!m_flagRoot->object()->activeSelf()) {
    if (const Ptr<Transform> place = m_flagRoot->find("MovieFlagItem/PosRoot")) place->setLocalPosition(flag.rootPos);
    lastFlagTextIndex = 0;
    SetFlagTextTypeActive(flag.flagTextType);
    FlagTextChange(flag);
    m_flagRoot->object()->setActive(true);
    if (flag.inToEffect) runTweenGroup(m_flagRoot, kFlagEnters, Tweens::Replay);
    lastFlagChangeTime = line->StartTime;
  }
  // Times are used up from the front, one in an `Update`, and must rise from the line's start: one
  // that does not stays in front and holds back those behind it. With a start of 2000 and changes
  // at 5000 and 7500, the second name comes after 5000 and the third after 7500.
  if (!flag.changeTime.empty() && time > flag.changeTime[0] && flag.changeTime[0] > lastFlagChangeTime) {
    lastFlagChangeTime = flag.changeTime[0];
    flag.changeTime.removeAt(0);
    FlagTextChange(flag);
  }
}

// Also points the three label members at the block that is shown, so that later changes of name
// reach the visible labels.
void MediaCaptionTools::SetFlagTextTypeActive(FlagTextTypeEnum type) {
  for (const FlagTextTypeEnum each : {FlagTextTypeEnum::Only_Name, FlagTextTypeEnum::Have_A_Tip}) {
    const Ptr<Transform> block = m_flagRoot->find(concat("MovieFlagItem/PosRoot/FlagMask/Flag/Type", each));
    if (block) block->object()->setActive(each == type);
    if (each != type) continue;
    m_flagTip = partAt<UiLabel>(block, "Tip");
    _flagName1 = partAt<UiLabel>(block, "Name1");
    _flagName2 = partAt<UiLabel>(block, "Name2");
  }
}

// Even indices go to `_flagName1`, odd ones to `_flagName2`. Of the names A, B, C, A is simply
// there, B comes on the second label while A goes, and C comes on the first while B goes. When the
// names run out, the last one stays.
void MediaCaptionTools::FlagTextChange(const VideoFlagInfo& flag) {
  const int index = lastFlagTextIndex++;
  if (index == 0) {
    runTweenGroup(_flagName1, kNameGoes, Tweens::Reset);
    runTweenGroup(_flagName2, kNameComes, Tweens::Reset);
    if (flag.flagTextType == FlagTextTypeEnum::Have_A_Tip) showText(m_flagTip, flag.tips);
  }
  if (index >= flag.nameList.count()) return;
  // The two labels take turns.
  const bool isFirst = index % 2 == 0;
  showText(isFirst ? _flagName1 : _flagName2, flag.nameList[index]);
  if (index == 0) return;
  runTweenGroup(isFirst ? _flagName1 : _flagName2, kNameComes, Tweens::Replay);
  runTweenGroup(isFirst ? _flagName2 : _flagName1, kNameGoes, Tweens::Replay);
}

}  // namespace brelm
