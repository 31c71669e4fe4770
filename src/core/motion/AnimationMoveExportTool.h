#pragma once
#include "math/VInt2.h"

namespace brelm {

/// How far a clip has carried its actor by a time: to his side and forward.
struct KeyFrameData {
  VInt m_valueX, m_valueZ, m_time;
};

class AnimationMoveClipInfo : public Object {
 public:
  int32_t m_nameHash = 0;
  VInt m_length;
  /// By time.
  List<KeyFrameData> m_keys;
};

/// The clips of those who carry one set of weapons, by the hashes of their states.
class AnimationMoveExportInfo : public Object {
 public:
  OrderedMap<int32_t, Ptr<AnimationMoveClipInfo>> m_states;
};

/// The enciphered files in which tools have written down what battle logic must know of animations: no client may take
/// it from the picture. A missing file is empty; so is a damaged one, and the log tells.
class AnimationMoveExportTool {
 public:
  /// By weapon set.
  using Infos = OrderedMap<int32_t, Ptr<AnimationMoveExportInfo>>;
  using Clips = OrderedMap<int32_t, Ptr<AnimationMoveClipInfo>>;
  using Lengths = OrderedMap<std::string, VInt>;

  static constexpr char MOVE_FILE[] = "ColliderData/AnimationMoveData.bytes";
  static constexpr char LENGTH_FILE[] = "ColliderData/YunJingAnimationLengthData.bytes";

  /// Of two clips, sets or states with one number the first counts; a state without its clip is left out.
  static Infos LoadAnimationMoveData(const std::string& fileName);
  /// The seconds of the camera's cut scenes, by name.
  static Lengths LoadYunJingAnimationLengthData(const std::string& fileName);

  // Into the package
  static void ExportAnimationMoveData(const std::string& fileName, const Infos& animationInfoDic,
                                      const Clips& clipInfoDic);
  static void ExportYunJingAnimationLengthData(const std::string& fileName, const Lengths& infoDic);

  // The plain bytes. Damaged ones throw FormatError.
  static Infos DecodeMoves(std::string_view bytes);
  static Lengths DecodeLengths(std::string_view bytes);
  static std::string EncodeMoves(const Infos& infos, const Clips& clips);
  static std::string EncodeLengths(const Lengths& lengths);
};

}  // namespace brelm
