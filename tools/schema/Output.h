#pragma once
#include <filesystem>
#include <fstream>
#include <initializer_list>
#include <sstream>
#include <string>
#include <string_view>

namespace schema {

/// Writes generated files. A file whose text has not changed is left alone, so that nothing is built anew for it.
class Output {
 public:
  explicit Output(std::filesystem::path folder) : folder_(std::move(folder)) {}

  void write(const std::string& name, const std::string& text) const {
    const std::filesystem::path path = folder_ / name;
    std::stringstream present;
    present << std::ifstream(path, std::ios::binary).rdbuf();
    if (std::filesystem::exists(path) && present.str() == text) return;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << text;
  }

 private:
  std::filesystem::path folder_;
};

/// The pieces one after the other.
inline std::string join(std::initializer_list<std::string_view> pieces) {
  std::string text;
  for (const std::string_view piece : pieces) text += piece;
  return text;
}

/// The name as C++ takes it: keywords and macros get an underscore at their end.
std::string identifier(const std::string& name);

/// The text as a C++ literal.
std::string literal(std::string_view text);

/// A comment on lines of its own, or nothing for an empty text.
std::string comment(std::string text, std::string_view indent);

}  // namespace schema
