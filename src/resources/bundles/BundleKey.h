#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// What a bundle is known by, in lower case. Its text is the name of its file.
class BundleKey {
 public:
  BundleKey() = default;
  explicit BundleKey(std::string name, std::string var = "")
      : m_name(lowerText(std::move(name))), m_var(lowerText(std::move(var))) {}

  bool IsValid() const { return !m_name.empty(); }
  std::string ToString() const { return m_var.empty() ? m_name : concat(m_name, ".", m_var); }

  friend bool operator==(const BundleKey&, const BundleKey&) = default;

 private:
  std::string m_name, m_var;
};

}  // namespace brelm
