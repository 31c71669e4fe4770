#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

class ImpostorData;

/// Draws far actors as pictures.
class ImpostorSys : public TCoreSystem<ImpostorSys> {
 public:
  void AddImpostor(const Ptr<ImpostorData>& impostor);
  void UpdateImpostor(const Ptr<ImpostorData>& impostor);
  void RemoveImpostor(const Ptr<ImpostorData>& impostor);
  void Clear();

  void Init() override;
};

}  // namespace brelm
