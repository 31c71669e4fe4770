#pragma once

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"
#include "engine/math/Color.h"

namespace engine {
class Material;
class Texture;
}  // namespace engine

namespace brelm {

/// A level edge that sweeps over a model, at which its shader cuts and tints it.
class DissolveFront {
 public:
  static constexpr char SHADER_KEY_DISSOLVING_ON[] = "_DISSOLVING_ON";
  static constexpr char SHADER_KEY_DissolveHeight[] = "_dissolveHeight", SHADER_KEY_DissolveColor[] = "_dissolveColor";
  static constexpr char SHADER_KEY_DissolveNoise[] = "_dissolveNoise", SHADER_KEY_DissolveWidth[] = "_dissolveWidth";
  static constexpr char SHADER_KEY_DissolveTex[] = "_DissolveTexture";
  static constexpr char DissolveTexPath[] = "Assets/Morva/Resources/Common/Textures/dissolve.png";

  struct Edge {
    Color color;
    float noise, width;
  };

  /// Tells whether the noise texture is there. All fronts share it, so it stays with the loader when one of them ends.
  bool LoadTexture();
  /// From one height in the world to the other.
  void BeginDissolving(List<Ptr<Material>> materials, float from, float to, float time, const Edge& edge);
  /// One frame. False in the first that begins with no time left.
  bool Advance();
  /// The model is whole again.
  void DissolingOff();

 private:
  void WriteHeight() const;

  List<Ptr<Material>> m_materials;
  Ptr<Texture> m_dissolveTex;
  float m_dissolveTime = 0, m_curDissolveHeight = 0, m_dissolveSpeed = 0;
};

}  // namespace brelm
