/*
 * Entries sit in one chain in order of insertion and, by hash, in buckets linked through
 * sameBucket. An entry dropped during a walk leaves its bucket at once but stays in the chain,
 * marked as removed, until the last Place ends and sweep deletes it.
 */
#include "engine/base/OrderedLinks.h"

#include <algorithm>

namespace engine {

OrderedLinks::~OrderedLinks() {
  // With the count at zero, clear sweeps at once and so deletes the entries.
  walks_ = 0;
  clear();
  delete[] buckets_;
}

void OrderedLinks::clear() noexcept {
  for (Link* link = first_; link; link = link->next) {
    buckets_[indexOf(link->hash)] = nullptr;
    link->removed = hasRemoved_ = true;
  }
  count_ = 0;
  if (walks_ == 0) sweep();
}

void OrderedLinks::adopt(Link* link, size_t hash) {
  // Grows once there are as many entries as buckets: 8 buckets for the first entry, 16 when the
  // ninth arrives.
  if (!buckets_ || count_ >> bucketBits_) {
    const uint8_t bits = std::max(bucketBits_ + 1, 3);
    delete[] std::exchange(buckets_, new Link*[size_t{1} << bits]());
    bucketBits_ = bits;
    // Removed entries are still in the chain but must not return to the index.
    for (Link* old = first(); old; old = skipRemoved(old->next)) index(old);
  }
  link->hash = hash;
  index(link);
  link->previous = last_;
  (last_ ? last_->next : first_) = link;
  last_ = link;
  ++count_;
}

bool OrderedLinks::drop(Link* link) noexcept {
  if (!link) return false;
  Link** place = &buckets_[indexOf(link->hash)];
  while (*place != link) place = &(*place)->sameBucket;
  *place = link->sameBucket;
  --count_;
  if (walks_ > 0) {
    link->removed = hasRemoved_ = true;
  } else {
    unchain(link);
    delete link;
  }
  return true;
}

bool OrderedLinks::trySwap(OrderedLinks& other) noexcept {
  // A Place counts itself on its own table, so its links must not move to another.
  if (walks_ > 0 || other.walks_ > 0) return false;
  std::swap(buckets_, other.buckets_);
  std::swap(bucketBits_, other.bucketBits_);
  std::swap(first_, other.first_);
  std::swap(last_, other.last_);
  std::swap(count_, other.count_);
  return true;
}

void OrderedLinks::index(Link* link) noexcept { link->sameBucket = std::exchange(buckets_[indexOf(link->hash)], link); }

void OrderedLinks::unchain(Link* link) noexcept {
  (link->previous ? link->previous->next : first_) = link->next;
  (link->next ? link->next->previous : last_) = link->previous;
}

void OrderedLinks::sweep() noexcept {
  hasRemoved_ = false;
  // The table is whole before the first entry goes: its destructor may come back here.
  Link *gone = nullptr, **end = &gone;
  for (Link* link = first_; link; link = link->next) {
    if (!link->removed) continue;
    unchain(link);
    *end = link;
    // Removed entries have left the index, so sameBucket is free to link the list of those to
    // delete.
    end = &link->sameBucket;
  }
  *end = nullptr;
  while (gone) delete std::exchange(gone, gone->sameBucket);
}

}  // namespace engine
