#include "Enumerations.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <vector>

namespace schema {
namespace {

// The one list whose values are texts.
constexpr char kTexts[] = "ConstString";

struct Member {
  std::string name, value, meaning, details;
};
struct Enumeration {
  std::string name, remark;
  std::vector<Member> members;
};

Enumeration read(const std::filesystem::path& path) {
  Enumeration list{path.stem().string(), {}, {}};
  std::ifstream in(path);
  std::getline(in, list.remark);
  if (list.remark.rfind("# ", 0) != 0) throw std::runtime_error(path.string() + ":1: the first line begins with #");
  list.remark.erase(0, 2);
  int number = 1;
  for (std::string line; std::getline(in, line);) {
    ++number;
    Member member;
    std::istringstream columns(line);
    std::getline(columns, member.name, '\t');
    if (!std::getline(columns, member.value, '\t') && list.name != kTexts)
      throw std::runtime_error(
          join({path.string(), ":", std::to_string(number), ": name and value, with a tab between"}));
    std::getline(columns, member.meaning, '\t');
    std::getline(columns, member.details, '\t');
    list.members.push_back(member);
  }
  return list;
}

std::string head(const Enumeration& list) {
  return join({"// Made from schema/enums/", list.name, ".tsv, which is the place for changes.\n#pragma once\n"});
}

std::string header(const Enumeration& list) {
  const bool isWide = std::any_of(list.members.begin(), list.members.end(), [](const Member& member) {
    const long long value = std::stoll(member.value);
    return value != static_cast<int>(value);
  });
  std::string text =
      join({head(list), "#include \"records/Enumeration.h\"\n\nnamespace brelm {\n\n", comment(list.remark, ""),
            "enum class ", list.name, " : ", isWide ? "int64_t" : "int32_t", " {\n"});
  for (const Member& member : list.members) {
    text += join({"  ", identifier(member.name), " = ", member.value, ",", member.meaning.empty() ? "" : "  ///< ",
                  member.meaning, "\n"});
  }
  return text + join({"};\nconst Enumeration& enumerationOf(", list.name, ") noexcept;\n\n}  // namespace brelm\n"});
}

std::string textHeader(const Enumeration& list) {
  std::string text =
      join({head(list), "\nnamespace brelm {\n\n", comment(list.remark, ""), "struct ", list.name, " {\n"});
  for (const Member& member : list.members) {
    // The file writes backslashes and line feeds as C++ does.
    const bool isCharacter = member.name.ends_with("_CHAR");
    text += join({"  static constexpr char ", identifier(member.name), isCharacter ? " = '" : "[] = \"", member.value,
                  isCharacter ? "';" : "\";", member.meaning.empty() ? "" : "  ///< ", member.meaning, "\n"});
  }
  return text + "};\n\n}  // namespace brelm\n";
}

std::string table(const Enumeration& list) {
  std::string text = join({"\nstatic constexpr Enumeration::Member k", list.name, "[] = {\n"});
  for (const Member& member : list.members) text += join({"    {", literal(member.name), ", ", member.value, "},\n"});
  return text +
         join({"};\nconst Enumeration& enumerationOf(", list.name, ") noexcept {\n  static constexpr Enumeration list{",
               literal(list.name), ", k", list.name, "};\n  return list;\n}\n"});
}

/// Nothing for an enumeration without a fourth column.
std::string details(const Enumeration& list) {
  std::string cases;
  for (const Member& member : list.members) {
    if (!member.details.empty())
      cases += join(
          {"    case ", list.name, "::", identifier(member.name), ":\n      return ", literal(member.details), ";\n"});
  }
  if (cases.empty()) return cases;
  return join({"template <>\nstd::string_view detailsOf(", list.name, " value) noexcept {\n  switch (value) {\n", cases,
               "    default:\n      return {};\n  }\n}\n"});
}

}  // namespace

void writeEnumerations(const std::filesystem::path& folder, const Output& output) {
  std::set<std::filesystem::path> paths;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) paths.insert(entry.path());
  std::string includes, tables, registrations;
  for (const auto& path : paths) {
    const Enumeration list = read(path);
    const std::string name = join({"schema/enums/", list.name, ".h"});
    output.write(name, list.name == kTexts ? textHeader(list) : header(list));
    if (list.name == kTexts) continue;
    includes += join({"#include \"", name, "\"\n"});
    tables += table(list) + details(list);
    registrations += join({"  registerEnumeration<", list.name, ">();\n"});
  }
  output.write(
      "schema/enums.cpp",
      join({includes,
            "#include \"records/EnumerationDetails.h\"\n#include \"records/EnumerationTypes.h\"\n\nnamespace brelm {\n",
            tables, "\nvoid registerEnumerations() {\n", registrations, "}\n\n}  // namespace brelm\n"}));
}

}  // namespace schema
