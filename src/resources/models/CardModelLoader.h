#pragma once
#include "resources/models/ModelWeaponLoader.h"

namespace brelm {

/// For hero cards: a suit takes the place of the card's own model, and the crowd of the main city uses simpler ones.
/// The cards of the player's team load at once.
class CardModelLoader : public ModelWeaponLoader {
 public:
  using ModelWeaponLoader::ModelWeaponLoader;

  /// From a CreateCardParam.
  Ptr<SceneActorPrefabInfo> GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param, bool needCheckQualtiySet,
                                                    bool isHero) override;
  Ptr<SceneActorPrefabInfo> GetCardActorPrefabInfo(uint32_t id, const Ptr<Object>& param, bool isHero) {
    return GetSceneActorPrefabInfo(id, param, true, isHero);
  }

  /// A weapon that the card is lent for a while goes before its own.
  int GetWeaponID() const override;
  int GetLimitCardWeaponID() const;

 private:
  Param CreateActorInstanceCallbackParam() override;
  void LoadModelHandle(bool isDynamic, const Param& actorParam) override;
  bool PrefetchResourceHandle(const std::string& resPath) override;
  WeaponCreateParam GetWeaponCreateParam(int loaderUniqueID) const override;

  int m_suitId = 0;
};

}  // namespace brelm
