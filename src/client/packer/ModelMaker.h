#pragma once
#include <string>

namespace brelm {

/// Makes the sample game's models of short descriptions: meshes of coloured shapes on bones, templates, clips and
/// animator controllers. Each file describes one family, which shares a skeleton, and becomes one bundle.
///
///   bones:       # by a short name: the node's, its parent, where it stands in the model at rest
///     hips: {node: bone_RF_Pelvis, on: root, at: [0, 0.9, 0]}
///   poses:       # turns of bones in degrees; `shift` moves the first bone below the root
///     bow: {like: ready, hips: [30, 0, 0], shift: [0, -0.1, 0]}
///   clips:       # poses at parts of the length; a state of that name plays it, and those under `also`
///     hit_*: {length: 0.4, keys: {0: ready, 0.3: bow, 1: ready}}   # also loop, next, move; * is each side of a hit
///   styles:      # the controller monster_animator_<style>, in which some clips have other keys
///     spear: {attack1: {0: ready, 0.4: thrust, 1: ready}}
///   weaponSets: [101]   # whose battle logic learns the clips' lengths, and how far they move
///   kits:        # shape, bone, colour, place, size and perhaps a turn; arm* is armR and, mirrored, armL
///     body: [[Cube, arm*, robe, [0.3, 1.2, 0], [0.1, 0.5, 0.1]]]
///   models:      # by their paths below Prefab/; `also` names further paths; `components` and `children` are added as
///   they are
///     monster/soldier: {wears: [body], colors: {robe: "#A03030"}, shadow: 1, height: 2}
class ModelMaker {
 public:
  /// Writes a folder of assets for each file into `bundles`, and the data for battle logic into the package. Throws
  /// FormatError with file and line.
  static void Make(const std::string& sources, const std::string& bundles, const std::string& package);
};

}  // namespace brelm
