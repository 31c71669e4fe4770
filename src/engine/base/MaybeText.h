#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

/// A text that may be missing, in the space of one pointer. Most texts of a record are: such a record stays small.
///
/// Everywhere inside the system a missing text reads as the empty one; only encoders and scripts ask `isMissing`.
class MaybeText {
 public:
  MaybeText() noexcept = default;
  MaybeText(std::nullptr_t) noexcept {}
  MaybeText(std::string text) : text_(std::make_unique<std::string>(std::move(text))) {}
  MaybeText(std::string_view text) : MaybeText(std::string(text)) {}
  MaybeText(const char* text) : MaybeText(std::string(text)) {}
  MaybeText(const MaybeText& other) : text_(other.text_ ? std::make_unique<std::string>(*other.text_) : nullptr) {}
  MaybeText(MaybeText&&) noexcept = default;
  MaybeText& operator=(MaybeText other) noexcept {
    text_ = std::move(other.text_);
    return *this;
  }

  bool isMissing() const noexcept { return !text_; }
  bool empty() const noexcept { return !text_ || text_->empty(); }
  size_t size() const noexcept { return text_ ? text_->size() : 0; }
  const char* c_str() const noexcept { return str().c_str(); }
  const char* data() const noexcept { return str().data(); }
  const std::string& str() const noexcept { return text_ ? *text_ : none(); }
  operator const std::string&() const noexcept { return str(); }
  operator std::string_view() const noexcept { return str(); }

  /// The text for writing; a missing one becomes empty.
  std::string& edit() {
    if (!text_) text_ = std::make_unique<std::string>();
    return *text_;
  }

  friend bool operator==(const MaybeText& a, const MaybeText& b) noexcept { return a.str() == b.str(); }
  friend bool operator==(const MaybeText& a, std::string_view b) noexcept { return a.str() == b; }
  friend bool operator==(const MaybeText& a, const std::string& b) noexcept { return a.str() == b; }
  friend bool operator==(const MaybeText& a, const char* b) noexcept { return a.str() == b; }
  /// Missing and empty are equal, so this would not tell what it seems to: ask `isMissing`.
  friend bool operator==(const MaybeText&, std::nullptr_t) = delete;
  friend std::string operator+(const MaybeText& a, std::string_view b) { return a.str() + std::string(b); }
  friend std::string operator+(std::string_view a, const MaybeText& b) { return std::string(a) + b.str(); }

 private:
  static const std::string& none() noexcept;
  std::unique_ptr<std::string> text_;
};

}  // namespace engine

template <>
struct std::hash<engine::MaybeText> {
  size_t operator()(const engine::MaybeText& text) const noexcept { return std::hash<std::string>()(text.str()); }
};
