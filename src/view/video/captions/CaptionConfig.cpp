/*
 * Turns one line of a text table into a timed caption, introduction or flag. NumberRun finds the
 * numbers in the line; the first four are the start and end times, and further ones depend on the
 * kind. The rest of the line is the payload, which is split into texts, names or times.
 */
#include "view/video/captions/CaptionConfig.h"

#include "core/text/TextData.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace brelm {

namespace {

/// The first run of so many numbers in a line, each followed by one character of any kind, which may be a digit too.
class NumberRun {
 public:
  NumberRun(std::string_view line, int count) : m_line(line), m_count(count) {
    // The leftmost place from which all the numbers can be read wins.
    for (size_t start = 0; start < line.size() && text.empty(); ++start) {
      if (const std::optional<size_t> end = Match(start)) text = line.substr(start, *end - start);
    }
  }

  template <class T>
  T Number(int index, T other) const {
    parseNumber(numbers[index], other);
    return other;
  }

  /// Empty when there is none.
  std::string text;
  List<std::string> numbers;

 private:
  /// A flag's place, from the seventh number on, may have signs.
  static constexpr int kFirstSigned = 6;

  std::optional<size_t> Match(size_t start) {
    if (numbers.count() == m_count) return start;
    const bool hasSign =
        numbers.count() >= kFirstSigned && start < m_line.size() && (m_line[start] == '+' || m_line[start] == '-');
    const size_t digits = start + hasSign;
    // The longest first; one character must be left behind it.
    for (size_t end = std::min(m_line.find_first_not_of("0123456789", digits), m_line.size() - 1); end > digits;
         --end) {
      // A plus is left out of the stored number, a minus stays in it.
      const size_t first = start + (m_line[start] == '+');
      numbers.emplace_back(m_line.substr(first, end - first));
      size_t next = end;
      nextCharacter(m_line, next);
      // If the rest does not fit, the number gives up a digit and tries again. For two numbers,
      // "1234" fails with 123 and 12, then matches as 1 and 3, with 2 and 4 as the characters
      // behind them.
      if (const std::optional<size_t> whole = Match(next)) return whole;
      numbers.pop_back();
    }
    return {};
  }

  std::string_view m_line;
  int m_count;
};

List<std::string> piecesOf(const std::string& payload) {
  // A backslash followed by an n, as two characters, separates like a comma.
  return List<std::string>(splitText(replaceText(payload, "\\n", ","), ","));
}

// Needs a run of nine numbers. The payload "Tip,Ann,Ben|12;15" gives the tip "Tip", the names Ann
// and Ben and one change at 12500; with Only_Name, "Tip" stays the first name.
VideoFlagInfo flagOf(const NumberRun& run, const std::string& payload) {
  VideoFlagInfo flag;
  flag.inToEffect = run.numbers[4] == "1";
  flag.flagTextType = static_cast<FlagTextTypeEnum>(run.Number(5, 1));
  flag.rootPos = {run.Number(6, 0.f), run.Number(7, 0.f), run.Number(8, 0.f)};

  const std::vector<std::string> parts = splitText(payload, "|");
  if (!parts.empty()) flag.nameList = piecesOf(parts[0]);
  if (flag.flagTextType != FlagTextTypeEnum::Only_Name && !flag.nameList.empty()) {
    flag.tips = flag.nameList[0];
    flag.nameList.removeAt(0);
  }
  if (parts.size() > 1) {
    for (const std::string& timeCode : piecesOf(parts[1])) flag.changeTime.add(CaptionConfig::ConfigConvert(timeCode));
  }
  return flag;
}

}  // namespace

CaptionConfig::CaptionConfig(const std::string& line, ConfigTypeEnum kind) {
  const std::string text = TextData::GetText(line);
  const NumberRun run(text, kind == ConfigTypeEnum::Subtitle ? 4 : kind == ConfigTypeEnum::Introduction ? 5 : 9);
  // A line without enough numbers leaves the fields as they were initialised.
  if (run.text.empty()) return;
  StartTime = ConfigConvert(concat(run.numbers[0], ";", run.numbers[1]));
  EndTime = ConfigConvert(concat(run.numbers[2], ";", run.numbers[3]));

  const std::string payload = replaceText(text, run.text, "");
  if (kind == ConfigTypeEnum::Subtitle) {
    Captionvalue = replaceText(payload, "\\n", "\n");
  } else if (kind == ConfigTypeEnum::Introduction) {
    List<std::string> pieces = piecesOf(payload);
    // Makes both pieces exist, empty if need be, and drops any further ones.
    pieces.resize(2);
    CountryIndex = run.Number(4, 0);
    HumanDes = pieces[0];
    Captionvalue = pieces[1];
  } else {
    videoFlagInfo = flagOf(run, payload);
  }
}

// Takes seconds and frames and gives milliseconds: "2;15" is 2 * 1000 + 15 / 30 * 1000 = 2500.
// Anything else is logged and gives kNever, a time far beyond any video.
float CaptionConfig::ConfigConvert(const std::string& timeCode) {
  constexpr float kFramesInASecond = 30, kNever = 2147483648.f;
  const std::vector<std::string> pieces = splitText(timeCode, ";");
  int whole = 0;
  float frames = 0;
  if (pieces.size() == 2 && parseNumber(pieces[0], whole) && parseNumber(pieces[1], frames))
    return static_cast<float>(whole) * 1000 + frames / kFramesInASecond * 1000;
  Log::warning("秒数配置有误 请检查配置");
  return kNever;
}

}  // namespace brelm
