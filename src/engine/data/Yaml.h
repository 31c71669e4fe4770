#pragma once
#include <string>
#include <string_view>

#include "engine/base/TextNode.h"

namespace engine {

/// Reads one YAML document; an empty one is none. `file` is what errors call it.
/// Throws FormatError for anything that would lose content: a member given twice, a second document, tags, aliases.
TextNode parseYaml(std::string_view text, const std::string& file);

}  // namespace engine
