#pragma once
#include <span>

#include "engine/math/Rect.h"
#include "engine/scene/Routine.h"
#include "resources/loaders/AsyncLoaderBaseMgr.h"
#include "resources/merging/CMergeRessSys.h"

namespace engine {
class Material;
class Texture;
}  // namespace engine

namespace brelm {

/// One merge, from the request to the finished template.
struct MergeOrgResBaseData : Object {
  /// One texture of the merged material, and the file that each part brings to it.
  struct Slot {
    std::string shaderTextureProperty;
    List<std::string> pathls;
  };

  std::string key;
  List<std::string> pathArray;
  /// What has come for each path: a template, a material, or none.
  List<Ptr<Object>> modelGBArray;
  int loadDoneNum = 0;
  /// Loaded after the parts, if there is one.
  std::string mainMaterialPath;
  Ptr<Material> m_mainMaterial;
  /// The paths on which it has taken a reference.
  List<std::string> heldPaths;

  List<Slot> slots;
  /// The parts that have meshes, in their order.
  List<Ptr<SceneObject>> gbLs;
};

/// Merges parts into one template: it loads them, packs their texture files into one atlas for each texture of the
/// material, and hangs all their meshes, as one, on the skeleton of the first.
///
/// A result holds a reference on each of its parts; a part is unloaded when the last result that needs it goes.
class MergeBaseComponent : public Object {
 public:
  using Job = MergeOrgResBaseData;
  /// Where a part's texture lies in an atlas of full size, in pixels from the bottom left.
  struct Region {
    int x, y, width, height;
  };
  static constexpr int kAtlasSize = 512;

  /// The result of the key goes, and with it its atlases. While the scene changes, its parts are left to that.
  void UnloadMergeRes(const std::string& key, bool changeScene);
  /// A change of scenes drops the requests that wait for a merge: it ends without an answer and holds nothing.
  void DropJobs();
  void AddOrgResReferenceCount(const std::string& path) { ++m_orgResReference[path]; }
  void SubOrgResReferenceCount(const std::string& path, bool changeScene);
  bool Needs(const std::string& path) const { return m_orgResReference.contains(path); }

 protected:
  /// False when there are no parts, or a merge of the key is under way: the request then waits with the first.
  bool CreateMergeInstance(const AsyncLoadBaseCallBack& request, const Ptr<Job>& job, RessStorgeType storeType,
                           JobPriority priority);

  virtual EnumMergeType MergeType() const = 0;
  /// One for each part.
  virtual std::span<const Region> Layout() const = 0;
  /// Otherwise the atlases, and the files, are half as large.
  virtual bool GetIsHighQualityState(const Job& job) const = 0;

 private:
  /// What a merged template holds.
  struct Result : Object {
    List<std::string> paths;
    List<Ptr<Texture>> atlases;
  };

  void OnPartAnswered(const Ptr<Job>& job, int index, const Ptr<Object>& part);
  void OnMainMaterialAnswered(const Ptr<Job>& job, const Ptr<Object>& material);
  void Hold(Job& job, const std::string& path);
  /// Not those that were dropped, whose parts and files may still come.
  bool IsUnderWay(const Ptr<Job>& job) const { return m_jobs.contains(job); }
  static List<CMergeData> InitMergeData(Job& job);
  void BeginMerge(const Ptr<Job>& job);
  void MergeFailHandle(Job& job, const List<Ptr<Texture>>& atlases = {});

  static Routine BeginLoadTextureCoroutine(Ptr<MergeBaseComponent> self, Ptr<Job> job);
  Ptr<Texture> CombineTextureHandle(const Job& job, const List<std::string>& paths,
                                    const List<std::string>& files) const;
  Ptr<SceneObject> MergeHandle(const Job& job, const Ptr<Material>& material) const;
  void MergeCompleteHandle(Job& job, const List<Ptr<Texture>>& atlases);
  static void CompressLater(const Job& job, const Ptr<Result>& result, const Ptr<Material>& material);

  List<Ptr<Job>> m_jobs;
  ByPath<int> m_orgResReference;
  /// By key.
  OrderedMap<std::string, Ptr<Result>> m_results;
};

/// A soldier: perhaps a skin's material, then body and weapon.
class MonsterMergeComponent : public MergeBaseComponent {
 public:
  bool CreateMergeInstance(const AsyncLoadBaseCallBack& request, const std::string& ressPath, JobPriority priority,
                           const List<std::string>& pathArray);

 private:
  EnumMergeType MergeType() const override { return EnumMergeType::EMT_Monster; }
  std::span<const Region> Layout() const override;
  bool GetIsHighQualityState(const Job& job) const override { return job.slots.count() > 1; }
};

/// A mount: body, two pieces of harness and two of mane, all in the material of the body.
class MountMergeComponent : public MergeBaseComponent {
 public:
  bool CreateMergeInstance(const AsyncLoadBaseCallBack& request, const std::string& ressPath, JobPriority priority,
                           const List<std::string>& pathArray, const List<std::string>& materialArray);

 private:
  EnumMergeType MergeType() const override { return EnumMergeType::EMT_Mount; }
  std::span<const Region> Layout() const override;
  bool GetIsHighQualityState(const Job& job) const override;
};

}  // namespace brelm
