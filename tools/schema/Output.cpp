#include "Output.h"

#include <set>

namespace schema {

std::string identifier(const std::string& name) {
  static const std::set<std::string> reserved{
      "auto",     "bool",      "break",    "case",     "char",     "class",  "const",    "continue", "default",
      "delete",   "do",        "double",   "else",     "enum",     "errno",  "explicit", "export",   "extern",
      "false",    "float",     "for",      "friend",   "goto",     "if",     "inline",   "int",      "long",
      "mutable",  "namespace", "new",      "operator", "private",  "public", "return",   "short",    "signed",
      "sizeof",   "static",    "struct",   "switch",   "template", "this",   "throw",    "true",     "typedef",
      "typename", "union",     "unsigned", "using",    "virtual",  "void",   "volatile", "while"};
  return reserved.count(name) ? name + "_" : name;
}

std::string literal(std::string_view text) {
  std::string out = "\"";
  for (const char c : text) {
    if (c == '"' || c == '\\') out += '\\';
    out += c == '\n' ? "\\n" : std::string(1, c);
  }
  return out + '"';
}

std::string comment(std::string text, std::string_view indent) {
  std::string out;
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) {
    line.erase(0, line.find_first_not_of(' '));
    out += join({indent, "/// ", line, "\n"});
  }
  return out;
}

}  // namespace schema
