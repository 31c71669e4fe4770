#pragma once
#include "engine/assets/Asset.h"

namespace engine {

/// A file that the game reads itself.
class DataFile : public Asset {
 public:
  static constexpr const char* kExtensions[] = {"txt", "json", "bytes", "xml", "csv", "lua"};

  const std::string& bytes() const noexcept { return bytes_; }

 protected:
  void readBytes(const std::string& bytes) override { bytes_ = bytes; }
  void onUnload() override { bytes_ = {}; }

 private:
  std::string bytes_;
};

}  // namespace engine
