/*
 * Finds the pairs of touching colliders after a step and tells both objects what changed since the
 * step before. The enabled colliders are gathered into bodies, compared pair by pair, first by box
 * and then by shape, and the contacts are sorted. Set differences between the last sorted list and
 * the new one give those that enter, stay and leave. The new list is kept in process state for the
 * next run.
 */
#include "engine/physics/ContactFinder.h"

#include <algorithm>
#include <tuple>

#include "engine/base/Log.h"
#include "engine/physics/ColliderList.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

/// Two colliders that touch, the older one first.
struct Contact {
  Ptr<Collider> a, b;
  uint32_t activationA, activationB;

  Contact(Collider& one, Collider& other)
      : a(&one), b(&other), activationA(one.activation()), activationB(other.activation()) {}

  /// A collider that was switched off and on meanwhile begins anew, maybe at another place.
  bool isAlive() const {
    // The pointers are tested first, as a contact kept from the last step may name a collider that
    // is gone by now.
    return a && b && a->isActive() && b->isActive() && a->activation() == activationA &&
           b->activation() == activationB;
  }
  // The activations are part of the key: a collider switched off and on between two steps goes
  // from 1 to 2, so its contact counts as new and enters again. The old one lands among those that
  // leave, but `isAlive` keeps it silent.
  auto order() const { return std::tuple(a.raw()->creation(), b.raw()->creation(), activationA, activationB); }
  friend bool operator<(const Contact& x, const Contact& y) { return x.order() < y.order(); }
};

struct Contacts {
  std::vector<Contact> present;
};

/// What the search needs to know of a collider, gathered once.
struct Body {
  Collider* collider;
  Vector3 min, max;
  bool isTrigger, hasMoved;

  bool isNear(const Body& other) const {
    return min.x <= other.max.x && other.min.x <= max.x && min.z <= other.max.z && other.min.z <= max.z &&
           min.y <= other.max.y && other.min.y <= max.y;
  }
};

// The bodies keep the list's order by creation, so in `findContacts` a lower address means an
// older collider.
std::vector<Body> bodies() {
  std::vector<Body> result;
  for (const Ptr<Collider>& one : ColliderList::get().enabled) {
    if (!one.raw()->isActive()) continue;
    const Bounds bounds = one->bounds();
    result.push_back({one.raw(), bounds.min(), bounds.max(), one->isTrigger, one->transform()->hasMoved()});
  }
  return result;
}

std::vector<Contact> findContacts() {
  std::vector<Contact> found;
  const std::vector<Body> all = bodies();
  for (const Body& trigger : all) {
    if (!trigger.isTrigger) continue;
    for (const Body& other : all) {
      // Two triggers would meet twice, once from each side; only the older one's turn counts. This
      // also keeps a trigger from meeting itself.
      if (other.isTrigger && &other <= &trigger) continue;
      if (!trigger.isNear(other) || !(trigger.hasMoved || other.hasMoved)) continue;
      if (trigger.collider->object() == other.collider->object() || !trigger.collider->overlaps(*other.collider))
        continue;
      if (&trigger < &other) {
        found.emplace_back(*trigger.collider, *other.collider);
      } else {
        found.emplace_back(*other.collider, *trigger.collider);
      }
    }
  }
  std::sort(found.begin(), found.end());
  return found;
}

using Message = void (Component::*)(const Ptr<Collider>&);

void tell(const std::vector<Contact>& contacts, Callback callback, Message message) {
  for (const Contact& contact : contacts) {
    const auto tellObject = [&](const Ptr<Collider>& self, const Ptr<Collider>& other) {
      // Asked again for each side, since the components of the first object may have switched off
      // or destroyed either collider.
      if (!contact.isAlive()) return;
      // Each component may end the contact for those after it.
      self->object()->tell(callback, [&](Component& component) {
        if (contact.isAlive()) (component.*message)(other);
      });
    };
    tellObject(contact.a, contact.b);
    tellObject(contact.b, contact.a);
  }
}

/// Those of `from` that are not in `others`.
std::vector<Contact> without(const std::vector<Contact>& from, const std::vector<Contact>& others) {
  std::vector<Contact> result;
  // Both inputs must be sorted by `order`. The result is sorted too, so `run` can pass `entered`
  // back in as `others`.
  std::set_difference(from.begin(), from.end(), others.begin(), others.end(), std::back_inserter(result));
  return result;
}

}  // namespace

void ContactFinder::run() {
  auto& state = processState<Contacts>();
  const std::vector<Contact> before = std::move(state.present), now = findContacts();
  // Stored before any component is told, while the loops below work on their own copies: what the
  // components do to the colliders changes neither.
  state.present = now;
  const std::vector<Contact> entered = without(now, before);
  tell(entered, Callback::TriggerEnter, &Component::onTriggerEnter);
  tell(without(now, entered), Callback::TriggerStay, &Component::onTriggerStay);

  tell(without(before, now), Callback::TriggerExit, &Component::onTriggerExit);
}

}  // namespace engine
