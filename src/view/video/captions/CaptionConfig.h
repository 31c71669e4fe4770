#pragma once
#include <optional>
#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

namespace brelm {

enum class ConfigTypeEnum { Introduction = 1, Subtitle = 2, VideoFlag = 3 };
enum class FlagTextTypeEnum { Only_Name = 1, Have_A_Tip = 2 };

/// A flag that shows one name after the other.
struct VideoFlagInfo {
  FlagTextTypeEnum flagTextType = FlagTextTypeEnum::Only_Name;
  std::string tips;
  List<std::string> nameList;
  /// When the next names come, in milliseconds.
  List<float> changeTime;
  bool inToEffect = false;
  Vector3 rootPos;
};

/// One line of the table of subtitles: numbers, each followed by any one character, and then the text. The first four
/// are start and end, in seconds and frames. A line without its numbers is never shown.
///
///   subtitle    1;0;3;15;Hello\nWorld
///   name card   0;15;4;0;2;Vanguard,Lin                         the country; description and name
///   flag        2;0;9;0;1;2;-120;80;0;Tip,A,B,C|5;0,7;15        entry, type, place; texts and times of changes
struct CaptionConfig {
  CaptionConfig(const std::string& line, ConfigTypeEnum kind);

  /// "12;15" is 12500 milliseconds. Anything else is a warning, and a time that never comes.
  static float ConfigConvert(const std::string& timeCode);
  bool Covers(float time) const { return StartTime < time && time < EndTime; }

  /// In milliseconds.
  float StartTime = 0, EndTime = 0;
  /// The subtitle, or the name on a card.
  std::string Captionvalue;
  /// Its reveal has begun.
  bool CationState = false;
  std::string HumanDes;
  int CountryIndex = 0;
  std::optional<VideoFlagInfo> videoFlagInfo;
};

}  // namespace brelm
