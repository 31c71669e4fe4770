#pragma once
#include <string>

namespace engine {

/// Settings that outlive the program, by key. What is set is in the file when the call returns, so a crash loses
/// nothing; after a power cut the file may hold what was set before. A failure to write is logged, and the value counts
/// for this run. A key that holds another type reads as if it were missing.
class Preferences {
 public:
  static int integer(const std::string& key, int other = 0);
  static float number(const std::string& key, float other = 0);
  static std::string text(const std::string& key, const std::string& other = "");

  static void set(const std::string& key, int value);
  static void set(const std::string& key, float value);
  static void set(const std::string& key, const std::string& value);
  static void set(const std::string& key, const char* value) { set(key, std::string(value)); }

  static bool has(const std::string& key);
  static void remove(const std::string& key);
};

}  // namespace engine
