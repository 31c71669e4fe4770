#pragma once
#include <optional>

#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector2.h"
#include "resources/ResourceTypes.h"

namespace engine {
class SceneObject;
}
namespace brelm_resource {
struct ResMountGene;
}

namespace brelm {

class InstanceObject;

/// What a list of genes looks like: one ready-made model, or parts to be merged and a pattern for the coat.
struct MountLook {
  List<std::string> models, materials;
  std::string patternName;
  Vector2 patternTiling, patternOffset;
};

/// Knows the mount that the hero rides in battle, and makes the models of all mounts from their genes.
class MountSystem : public TCoreSystem<MountSystem> {
 public:
  using Genes = List<Ptr<brelm_resource::ResMountGene>>;
  /// Gets the model. Without one the model is only loaded, and goes to its pool.
  using SuccessCallback = Delegate<void(const Ptr<SceneObject>&)>;
  /// No model will come. Not called for a load that was stopped.
  using FailCallback = Delegate<void()>;

  // ---- The fight mount; its id is 0 for none
  int FightMoountID() const { return m_fightMount.id; }
  int FightMountExcelID() const { return m_fightMount.excelID; }
  int FightMountType() const { return m_fightMount.speciesID; }
  const List<int>& FightMountGeneList() const { return m_fightMount.geneList; }
  int FightMountSuitGene() const { return m_fightMount.suitGene; }
  /// A hero who is riding changes to it, or dismounts when it has no genes.
  void SetFightMountData(int id, int excelID, int speciesID, const List<int>& geneList, int suitGene);
  /// Lets the hero ride it.
  void SwitchFightMountModel();
  /// Asked of the scripts until they name one.
  int GetFightMountRidingTime();
  void SetFightMountRidingTime(int time) { m_fightMount.ridingTime = time; }

  // ---- Models. Each load gives the id by which it can be stopped, or 0 when nothing is left to wait for.
  /// Asks the scripts for the mount of the hero's card first.
  uint32_t GetFightMountModel(const SuccessCallback& onSuccess, const FailCallback& onFailure = nullptr);
  uint32_t GetMountModelByGeneList(const List<int>& geneList, const SuccessCallback& onSuccess, RessType ressType,
                                   RessStorgeType storgeType, const FailCallback& onFailure = nullptr);
  uint32_t GetModel(const MountLook& look, const SuccessCallback& onSuccess, RessType ressType,
                    RessStorgeType storgeType, const FailCallback& onFailure = nullptr);
  void StopLoadMount(uint32_t loaderID, bool isUI);
  /// The renderer object of the mount that a window shows.
  void SetCurrentModelMeshRender(const Ptr<SceneObject>& meshRender) { modelMeshRender = meshRender; }
  void ResetUIModelShader() { modelMeshRender = nullptr; }

  // ---- Genes; those without a row are passed over
  static MountLook GetGeneExcelData(const List<int>& geneList);
  /// In the order of the parts of a model, the pattern last.
  static Genes SortGeneList(const Genes& genes);
  /// The first suit that the genes complete, or 0.
  static int GetSuitIdByGeneList(const List<int>& geneList);
  static std::string GetNormalBristlesPrefab();
  static std::string GetNormalBristlesMaterial();

  void Init() override { m_fightMount = {}; }
  void Release() override;

 private:
  struct FightMount {
    int id = 0, excelID = 0, speciesID = 0;
    List<int> geneList;
    int suitGene = 0, ridingTime = 0;
  };
  struct MountAsyncLoadData {
    MountLook look;
    SuccessCallback m_successCallBack;
    FailCallback m_failCallBack;
    uint32_t m_instanceLoaderID = 0;
    /// There while the model waits for its pattern.
    Ptr<InstanceObject> m_instanceObj;
  };

  /// Gives the entry of a load, which ends with that.
  std::optional<MountAsyncLoadData> TakeLoad(uint32_t loaderID);
  void OnModelLoaded(uint32_t loaderID, const Ptr<InstanceObject>& instance);
  void LoadMountTexture(const std::string& path, uint32_t loaderID);
  void OnPatternLoaded(uint32_t loaderID, const Ptr<Object>& texture, const std::string& path);

  FightMount m_fightMount;
  Ptr<SceneObject> modelMeshRender;
  OrderedMap<uint32_t, MountAsyncLoadData> m_LoadingDic;
};

}  // namespace brelm
