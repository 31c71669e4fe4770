/*
 * Reads an asset's bytes as YAML by default and fills its registered fields from them.
 */
#include "engine/assets/Asset.h"

#include "engine/assets/AssetText.h"
#include "engine/data/Yaml.h"

namespace engine {

void Asset::readBytes(const std::string& bytes) { readText(parseYaml(bytes, path_)); }

void Asset::readText(const TextNode& text) { AssetText::fill(*this, text, {"asset"}); }

}  // namespace engine
