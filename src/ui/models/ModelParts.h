#pragma once
#include "Ground.h"
#include "actors/equipment/MonsterWeaponRule.h"
#include "engine/math/Vector4.h"
#include "resources/ResourceTypes.h"
#include "ui/models/Creator.h"

namespace engine {
class ScriptTable;
}  // namespace engine

namespace brelm {

class CharacterLightController;
class SpringBoneSys;

/// What the kinds of model views share in loading and dressing their models. Each load is entered with the creator,
/// and its callback runs before the creator hears of the arrival. Nothing happens to an object that is none.
namespace ModelParts {

using Callback = Creator::PartCallback;

// ---- Loads

void LoadCommon(Creator& creator, ResType type, const std::string& path, const Callback& onLoaded = nullptr);
/// Before all other loads.
void LoadCharacterAsync(Creator& creator, ResType type, const std::string& path, const Callback& onLoaded);
/// The callback also gets the object of the mount's renderer, if it has one.
void LoadMount(Creator& creator, const List<int>& genes,
               const Delegate<void(const Ptr<SceneObject>& mount, const Ptr<SceneObject>& body)>& onLoaded);
/// Into the hands of the creator's character, who also gets the weapon's controller. Here `onLoaded` is the one to
/// call `LoadSuccess`; it is not called for a model that can carry nothing.
void LoadWeapon(Creator& creator, ResType type, const Ptr<SceneObject>& character, WeaponCreateParam weapon,
                MonsterAnimType pose, const Callback& onLoaded);
/// In place of a weapon: the creator's character gets the controller at that path, and plays the state.
void LoadController(Creator& creator, const std::string& path, const std::string& state);
/// A small figure beside the hero: the plain model, or else the coarse one.
void LoadFigure(Creator& creator, ResType type, const std::string& name, const Callback& place);
/// The path of that template, or if there is none that of the other monster model.
std::string PathOrMonster(RessType type, const std::string& name, const std::string& otherName);

// ---- Dressing

/// The node of that name in the object.
Ptr<Transform> NodeOf(const Ptr<SceneObject>& object, std::string_view name);
/// The mount's flat shadow. A search through its tree may come upon the rider's first.
Ptr<Transform> ShadowOfMount(const Ptr<SceneObject>& mount);
void PutUnder(const Ptr<SceneObject>& object, const Ptr<Transform>& parent);
/// Unscaled at the root of the character's skeleton, if it has one.
void AttachToSkeleton(const Ptr<SceneObject>& character, const Ptr<SceneObject>& widget);
/// Shading for windows, of the main renderer or of all models in it.
void ShadeForWindow(const Ptr<SceneObject>& model, bool wholeTree = false);
/// The same for a character who has just come; its flat shadow goes.
void PrepareCharacter(const Ptr<SceneObject>& character, SpringBoneSys& springs);
/// The same for all models in it, none of which casts a shadow.
void PrepareFigure(const Ptr<SceneObject>& figure);
/// The character throws shadows on itself, from the third of these lights.
void AddSelfShadow(const Ptr<SceneObject>& character, const CharacterLightController& lights);
void AlwaysAnimate(const Ptr<SceneObject>& character);
void PlayAtOnce(const Ptr<SceneObject>& model, const std::string& state);
void SetGlow(const Ptr<SceneObject>& character, const Vector4& color);
/// The halo that the scripts' table names, and with it the glow of the body.
void CreateCharacterHaloAsync(Creator& creator, const ScriptTable& extras);

}  // namespace ModelParts

}  // namespace brelm
