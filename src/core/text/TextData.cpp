/*
 * Turns text numbers and "@" labels into finished strings. A number is first looked up as a row of
 * the text table; if what it finds is a label as a whole, LocationManager supplies the text in the
 * current language, and only then are the arguments put in. The overloads for numbers all end in
 * those for strings, so labels are treated alike everywhere. Labels in the middle of a text are
 * left alone by GetText and are written out by ReplaceLocationString.
 */
#include "core/text/TextData.h"

#include "core/text/LocationManager.h"
#include "schema/tables/texts.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

bool isLabel(std::string_view text, int& label) { return text.starts_with('@') && parseNumber(text.substr(1), label); }

std::string withoutLabel(std::string_view text) {
  int label = 0;
  return isLabel(text, label) ? LocationManager::GetTextForLabel(label) : std::string(text);
}

std::string textOf(int id) {
  const auto row = TableLoader::Instance()->GetEntry<ResTextList>(id);
  return row ? row->text.str() : concat("[NO LABEL]", id);
}

/// The first "@" with all its digits at or behind the position; empty at the end of the text.
std::string_view nextReference(std::string_view text, size_t position) {
  while ((position = text.find('@', position)) != std::string_view::npos) {
    const size_t end = std::min(text.find_first_not_of("0123456789", position + 1), text.size());
    // An "@" without digits is no reference, so the search goes on one character later.
    if (end > position + 1) return text.substr(position, end - position);
    ++position;
  }
  return text.substr(text.size());
}

/// Replaces the reference where it stands alone: "@12" is no part of "@123".
std::string replaceReference(std::string_view text, const std::string& reference, std::string_view with) {
  std::string result;
  size_t done = 0;
  for (auto found = nextReference(text, 0); !found.empty();) {
    const size_t begin = static_cast<size_t>(found.data() - text.data()), end = begin + found.size();
    if (found == reference) {
      result.append(text, done, begin - done).append(with);
      done = end;
    }
    // Goes on behind the reference in the original text, so what was just inserted isn't searched
    // in this pass.
    found = nextReference(text, end);
  }
  return result.append(text, done);
}

}  // namespace

std::string TextData::GetText(int id) { return withoutLabel(textOf(id)); }
std::string TextData::GetText(int id, const std::vector<std::string>& arguments) {
  return GetText(textOf(id), arguments);
}
std::string TextData::GetText(int id, int argument) { return GetText(textOf(id), argument); }
std::string TextData::GetText(std::string_view text, int argument) { return GetText(text, {concat(argument)}); }

std::string TextData::GetText(std::string_view text, const std::vector<std::string>& arguments) {
  std::string result = withoutLabel(text);
  // In rising order: with "#STR0#" and the arguments "a#STR1#" and "b", the first step gives
  // "a#STR1#" and the second "ab".
  for (size_t i = 0; i < arguments.size(); ++i)
    result = replaceText(result, concat("#STR", i, "#"), withoutLabel(arguments[i]));
  return result;
}

std::string TextData::ReplaceLocationString(std::string text) {
  size_t position = 0;
  // The limit ends the loop when labels lead back to each other. One count covers all places of
  // the same reference.
  for (int replaced = 0; replaced < 10;) {
    const std::string reference(nextReference(text, position));
    if (reference.empty()) break;
    int label = 0;
    if (isLabel(reference, label)) {
      // The position stays where it is, so that references within the inserted text are found
      // next.
      text = replaceReference(text, reference, LocationManager::GetTextForLabel(label));
      ++replaced;
    } else {
      // Digits that don't parse stay in the text; without this step the loop would find them again
      // forever.
      position = text.find(reference, position) + reference.size();
    }
  }
  return text;
}

}  // namespace brelm
