/*
 * Registers the colliders and their editable values under fixed names, then hooks contact finding
 * into the frame loop. The enum comes first, then the base class, then the classes that name it as
 * their parent.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/BoxCollider2D.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/ContactFinder.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/FrameLoop.h"

namespace engine {

void registerPhysics() {
  TypeBuilder<CapsuleCollider::Axis>("CapsuleAxis")
      .constant("X", CapsuleCollider::Axis::X)
      .constant("Y", CapsuleCollider::Axis::Y)
      .constant("Z", CapsuleCollider::Axis::Z);
  // bounds has a getter and no setter, so it can be read by name but not set.
  registerComponent<Collider>("Collider")
      .field("isTrigger", &Collider::isTrigger)
      .property("bounds", &Collider::bounds);
  registerComponent<BoxCollider, Collider>("BoxCollider")
      .field("center", &BoxCollider::center)
      .field("size", &BoxCollider::size);
  registerComponent<SphereCollider, Collider>("SphereCollider")
      .field("center", &SphereCollider::center)
      .field("radius", &SphereCollider::radius);
  registerComponent<CapsuleCollider, Collider>("CapsuleCollider")
      .field("center", &CapsuleCollider::center)
      .field("radius", &CapsuleCollider::radius)
      .field("height", &CapsuleCollider::height)
      .field("direction", &CapsuleCollider::direction);
  // The value passes through source and setSource because the member holds a CollisionMesh while
  // the property deals in any CollisionSource. Setting null clears the mesh.
  registerComponent<MeshCollider, Collider>("MeshCollider")
      .property("mesh", &MeshCollider::source, &MeshCollider::setSource);
  registerComponent<CharacterController, Collider>("CharacterController")
      .field("center", &CharacterController::center)
      .field("radius", &CharacterController::radius)
      .field("height", &CharacterController::height)
      .field("slopeLimit", &CharacterController::slopeLimit)
      .field("stepOffset", &CharacterController::stepOffset)
      .field("skinWidth", &CharacterController::skinWidth)
      .field("minMoveDistance", &CharacterController::minMoveDistance);
  // Unlike the others it names no parent, so it is not registered as a kind of Collider.
  registerComponent<BoxCollider2D>("BoxCollider2D")
      .field("offset", &BoxCollider2D::offset)
      .field("size", &BoxCollider2D::size);
  // Nothing runs here yet: the loop gets the function and calls it at its Contacts step.
  FrameLoop::add(FrameStep::Contacts, &ContactFinder::run);
}

}  // namespace engine
