// The half of MergeBaseComponent that builds: atlases from texture files, and one mesh from the parts'.
#include "core/settings/BrApplication.h"
#include "core/tools/BrelmTools/Format.h"
#include "engine/device/WebRequest.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/instances/PrefabManager.h"
#include "resources/merging/MergeBaseComponent.h"
#include "resources/textures/TexCompressTool.h"

namespace brelm {
namespace {

/// There the atlases are compressed on a thread of their own, after the merge.
bool compressesLater() { return BrApplication::platform() == Platform::Android; }

/// Uncompressed, 32 bits a pixel, blue first, from the bottom left.
std::vector<Color> tgaPixels(const std::string& file, size_t count) {
  // The pixels are read from straight behind the header, whose width and height are not looked at,
  // so the rows of the file must be as long as those of the region. A monster's body in full size
  // is 512 by 384, which takes 786432 bytes after these 18.
  constexpr size_t kHeaderSize = 18;
  if (file.size() < kHeaderSize + 4 * count)
    throw FormatError("a TGA file has fewer pixels than its place in the atlas");
  const auto* pixel = reinterpret_cast<const uint8_t*>(file.data()) + kHeaderSize;
  std::vector<Color> colors(count);
  for (Color& color : colors) {
    color = Color::fromBytes(pixel[2], pixel[1], pixel[0], pixel[3]);
    pixel += 4;
  }
  return colors;
}

/// A copy of the mesh that reads its texture from that region of the atlas.
Ptr<Mesh> movedInto(const Mesh& mesh, const MergeBaseComponent::Region& region) {
  // Keeps the fraction of a repeated coordinate and scales it into the region: for the weapon,
  // which starts at 384 and is 128 high, 0.5 and 2.5 both become (64 + 384) / 512 = 0.875. The
  // divisor is the full size even for a half-size atlas, because the results are fractions and fit
  // both.
  const auto move = [](float value, int start, int size) {
    return ((value - std::trunc(value)) * static_cast<float>(size) + static_cast<float>(start)) /
           MergeBaseComponent::kAtlasSize;
  };
  std::vector<Vector2> places = mesh.uv();
  for (Vector2& uv : places) uv = {move(uv.x, region.x, region.width), move(uv.y, region.y, region.height)};
  // The part's own mesh keeps its coordinates, since the part may also be shown unmerged.
  const Ptr<Mesh> copy = mesh.clone();
  copy->setUv(std::move(places));
  return copy;
}

Ptr<SkinnedRenderer> skinOf(const Ptr<SceneObject>& model) {
  return model ? model->componentInChildren<SkinnedRenderer>(true) : nullptr;
}

}  // namespace

// ---- Atlases

Routine MergeBaseComponent::BeginLoadTextureCoroutine(Ptr<MergeBaseComponent> self, Ptr<Job> job) {
  // The coroutine owns these until MergeCompleteHandle passes them to a result, so each way out
  // before that has to destroy them. Its parameters are pointers held by value, which keeps
  // component and job alive while it waits.
  List<Ptr<Texture>> atlases;
  for (const Job::Slot& slot : job->slots) {
    List<std::string> files;
    for (const std::string& path : slot.pathls) {
      const std::string location = CMergeRessSys::GetLoadTexturePath(path);
      const Ptr<WebRequest> request = WebRequest::get(location);
      co_yield request;
      // The job may have been dropped during the wait. DropJobs has then given back its
      // references, so only the atlases are left to clear up and nobody is answered.
      if (!self->IsUnderWay(job)) {
        for (const Ptr<Texture>& atlas : atlases) destroy(atlas);
        co_return;
      }
      if (!request->error().empty()) {
        Log::error(concat("===> 严查: merge texture load error :", request->error(), ", url = ", location));
        // One file that fails ends the whole merge, with the atlases of the earlier slots.
        co_return self->MergeFailHandle(*job, atlases);
      }
      // The files keep the order of the parts, which CombineTextureHandle matches with the regions
      // of the layout.
      files.add(request->bytes());
    }
    if (!guard([&] { atlases.add(self->CombineTextureHandle(*job, slot.pathls, files)); }))
      co_return self->MergeFailHandle(*job, atlases);
  }
  if (!guard([&] { self->MergeCompleteHandle(*job, atlases); })) self->MergeFailHandle(*job, atlases);
}

/// Throws for files that do not fill the layout.
Ptr<Texture> MergeBaseComponent::CombineTextureHandle(const Job& job, const List<std::string>& paths,
                                                      const List<std::string>& files) const {
  // A monster needs two files for each slot and a mount five. If a part brings fewer textures than
  // the first one, a later slot comes up short and the merge fails here.
  if (files.size() < Layout().size()) throw FormatError(concat("the parts of ", job.key, " bring too few textures"));
  // Regions are halved along with the atlas: the first piece of the mane, 256 by 120 at row 392,
  // becomes 128 by 60 at row 196.
  const int divisor = GetIsHighQualityState(job) ? 1 : 2;
  const auto atlas = make<Texture>(kAtlasSize / divisor, kAtlasSize / divisor, PixelFormat::Rgba32, true);
  atlas->setName(job.key);
  // The first file decides for the whole atlas, so all files of a slot have to be of one kind.
  atlas->isLinear = BrelmTools::IsLinearTex(paths[0]);
  for (int i = 0; const Region& region : Layout()) {
    const int width = region.width / divisor, height = region.height / divisor;
    const bool isTga = paths[i].ends_with(ResourcePathConst::FILE_SUFFIX_TGA);
    const std::vector<Color> colors =
        isTga ? tgaPixels(files[i], static_cast<size_t>(width * height)) : Texture::fromFile(files[i])->pixels();
    atlas->setPixels(region.x / divisor, region.y / divisor, width, height, colors);
    ++i;
  }
  atlas->apply();
  // Where compression comes later, the atlas goes into the material uncompressed and CompressLater
  // replaces it.
  if (!compressesLater()) atlas->compress();
  return atlas;
}

void MergeBaseComponent::CompressLater(const Job& job, const Ptr<Result>& result, const Ptr<Material>& material) {
  for (int i = 0; i < job.slots.count(); ++i) {
    // Runs after the merge is over, so it captures copies of the key and the property and no
    // reference to the job. The captured result stays alive even when it has left m_results.
    const auto install = [=, key = job.key,
                          property = job.slots[i].shaderTextureProperty](const Ptr<Texture>& compressed) {
      // The result has been unloaded meanwhile.
      if (result->atlases.empty()) return destroyNow(compressed);
      material->setTexture(property, compressed);
      // Instances made before the compression finished may have materials of their own, which
      // still show the old atlas.
      for (const Ptr<InstanceObject>& instance : PrefabLoaderManager::Instance()->GetInstanceList(key)) {
        const Ptr<SkinnedRenderer> skin = skinOf(instance->m_GameObject);
        if (skin && skin->sharedMaterial()) skin->sharedMaterial()->setTexture(property, compressed);
      }
      // The old atlas is destroyed only now that template and instances use the new one. The new
      // one takes its place in the result, so that UnloadMergeRes will destroy it.
      destroyNow(std::exchange(result->atlases[i], compressed));
    };
    const Ptr<Texture>& atlas = result->atlases[i];
    TexCompressTool::Instance()->CompressTexture(atlas, TexCompressTool::Codec::CODEC_ETC2,
                                                 TexCompressTool::CompressFormat::ETC2PACKAGE_RGBA_NO_MIPMAPS,
                                                 atlas->isLinear, true, install);
  }
}

// ---- The model

/// The first part must have a skeleton and a skin. No part is changed: each may also be shown by itself.
Ptr<SceneObject> MergeBaseComponent::MergeHandle(const Job& job, const Ptr<Material>& material) const {
  List<Mesh::Part> meshes;
  List<std::string> boneNames;
  for (const Ptr<SceneObject>& part : job.gbLs) {
    const Ptr<SkinnedRenderer> skin = skinOf(part);
    if (!skin) continue;
    for (int submesh = 0; skin->mesh && submesh < skin->mesh->submeshCount(); ++submesh) {
      // Regions go to the submeshes in the order they are found and not to the parts. A part
      // without a skin takes none, and a part with two submeshes takes two, so the total must not
      // exceed the layout.
      if (meshes.size() == Layout().size())
        throw FormatError(concat("the parts of ", job.key, " have more meshes than textures"));
      meshes.add({movedInto(*skin->mesh, Layout()[meshes.size()]), submesh});
    }
    for (const Ptr<Transform>& bone : skin->bones) {
      // Only names are gathered, as these bones belong to the parts. They are looked up again in
      // the skeleton of the copy below.
      if (bone) boneNames.add(bone->object()->name());
    }
  }
  const auto mesh = make<Mesh>();
  mesh->combine(meshes, true, false);

  // The copy of the first part provides the skeleton. MergeCompleteHandle has checked that it has
  // a skin and a "Root_node", so neither is checked again here.
  const Ptr<SceneObject> merged = job.gbLs[0]->cloneAsleep();
  OrderedMap<std::string, Ptr<Transform>> skeleton;
  for (const Ptr<Transform>& bone :
       merged->transform()->find("Root_node")->object()->componentsInChildren<Transform>(true))
    skeleton.add(bone->object()->name(), bone);

  const Ptr<SkinnedRenderer> skin = skinOf(merged);
  skin->mesh = mesh;
  skin->bones.clear();
  for (const std::string& name : boneNames) {
    // The order of the parts' bones is kept, and a bone that two parts name is listed twice. A
    // name that the first part's skeleton lacks is skipped.
    if (const Ptr<Transform>* bone = skeleton.get(name)) skin->bones.add(*bone);
  }
  skin->setSharedMaterials({material});
  // Settled once, by the kind of map at the time of the merge.
  skin->shadowMode =
      CacheLuaVariable::GetMapTypeState(MapKind::CITY) ? Renderer::ShadowMode::On : Renderer::ShadowMode::Off;
  merged->transform()->setPosition({10000, 10000, 10000});
  merged->transform()->setParent(CMergeRessSys::Instance()->GetRootTransform());
  return merged;
}

void MergeBaseComponent::MergeCompleteHandle(Job& job, const List<Ptr<Texture>>& atlases) {
  const Ptr<PrefabLoaderManager> prefabs = PrefabLoaderManager::Instance();
  // A job that was cancelled may end beside a later one of the same key.
  if (prefabs->Templates().GetInstanceResource(job.key)) return MergeFailHandle(job, atlases);
  const Ptr<SkinnedRenderer> first = skinOf(job.gbLs[0]);
  // MergeHandle uses both without a check, so a first part that lacks either ends the job here.
  if (!first || !job.gbLs[0]->transform()->find("Root_node")) return MergeFailHandle(job, atlases);

  // A copy, because the loaded material is shared and must not receive this merge's atlases.
  const Ptr<Material> material = (job.m_mainMaterial ? job.m_mainMaterial : first->sharedMaterial())->clone();
  for (int i = 0; i < job.slots.count(); ++i) material->setTexture(job.slots[i].shaderTextureProperty, atlases[i]);
  // The last step that can throw for unsuitable parts. Nothing has been recorded yet, so the
  // coroutine can still end the job as failed.
  const Ptr<SceneObject> merged = MergeHandle(job, material);

  const Ptr<Result> result = m_results[job.key] = make<Result>();
  m_jobs.remove(&job);
  // The references pass from the job to the result without any count changing, and the job keeps
  // none that it could give back.
  result->paths = std::exchange(job.heldPaths, {});
  result->atlases = atlases;
  if (compressesLater()) CompressLater(job, result, material);
  // Comes last, so that whoever receives the template can already unload it by its key.
  prefabs->HandleMergeDone(merged, job.key, MergeType());
}

}  // namespace brelm
