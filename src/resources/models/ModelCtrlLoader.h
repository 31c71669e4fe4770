#pragma once
#include "resources/models/BaseModelLoader.h"

namespace brelm {

class MonsterData;
enum class MonsterAnimType;

/// Adds a step to each chain: the weapon decides how a body moves, so the model gets the animator controller of the
/// actor's weapon. Its holder stays with the model as a part. A controller that cannot be loaded leaves the model with
/// its own, but ends a change of the model.
class ModelCtrlLoader : public BaseModelLoader {
 public:
  using BaseModelLoader::BaseModelLoader;

  /// Bodies and weapons have other controllers in the main city.
  static MonsterAnimType GetMonsterAnimType();

  void ClearLod() override;

 protected:
  void ExecuteInitializeMainInstanceCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param,
                                                   bool isSync) override;
  void OnChangeModelComplete(const Ptr<InstanceObject>& instance, const Param& param,
                             const Ptr<InstanceObject>& lowInstance) override;
  void OnLodModelCreateComplete(const Ptr<InstanceObject>& instance, const LodLoaderParam& param, bool isSync) override;

  // What follows the controller in each chain.
  virtual void InitalizeModelCtrlCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param, bool isSync);
  virtual void ChangeModelCtrlCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param,
                                             const Ptr<InstanceObject>& lowInstance);
  virtual void LodModelCtrlCreateCompleteHandle(const Ptr<InstanceObject>& instance, const LodLoaderParam& param,
                                                bool isSync);

  /// Whether the main model takes a controller at all.
  virtual bool TakesCtrl(InstanceObject& model) const;
  /// None for an actor without such data.
  Ptr<MonsterData> GetMonsterData() const;

 private:
  /// Empty when the weapon has no controller.
  std::string GetMonsterCtrlPath() const;
  /// Dresses the model, which lies in `place` meanwhile, and goes on with it unless it has been taken away.
  void LoadMonsterCtrlHandle(Ptr<InstanceObject>& place, const std::string& path, bool isSync,
                             const InstanceAction& next);
  static void ReplaceTempModelInstanceCtrl(InstanceObject& model, const Ptr<InstanceObject>& ctrl);

  Ptr<InstanceObject> m_tempLodModelInstance;
};

}  // namespace brelm
