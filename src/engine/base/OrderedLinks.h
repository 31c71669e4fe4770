#pragma once
#include <cstddef>
#include <cstdint>
#include <utility>

namespace engine {

/// What all ordered maps and sets have in common whatever they hold: the chain of their entries, the index by hash and
/// the count of walks. It is no template, so it is compiled once. See OrderedTable for the promises.
class OrderedLinks {
 public:
  /// The head of an entry.
  struct Link {
    virtual ~Link() = default;
    Link *previous = nullptr, *next = nullptr, *sameBucket = nullptr;
    size_t hash = 0;
    /// It has left the index, and stays in the chain until the last walk has ended.
    bool removed = false;
  };

  /// Where a walk stands. While there is one, no link leaves the chain.
  class Place {
   public:
    Place() = default;
    Place(const OrderedLinks* table, Link* link) noexcept : table_(table), link_(link) {
      if (table_) ++table_->walks_;
    }
    Place(const Place& other) noexcept : Place(other.table_, other.link_) {}
    Place& operator=(Place other) noexcept {
      std::swap(table_, other.table_);
      std::swap(link_, other.link_);
      return *this;
    }
    ~Place() {
      if (table_ && --table_->walks_ == 0 && table_->hasRemoved_) const_cast<OrderedLinks*>(table_)->sweep();
    }
    friend bool operator==(const Place& a, const Place& b) noexcept { return a.link_ == b.link_; }

   protected:
    void advance() noexcept { link_ = skipRemoved(link_->next); }
    const OrderedLinks* table_ = nullptr;
    Link* link_ = nullptr;
  };

  OrderedLinks(const OrderedLinks&) = delete;
  int count() const noexcept { return static_cast<int>(count_); }
  size_t size() const noexcept { return count_; }
  bool empty() const noexcept { return count_ == 0; }
  void clear() noexcept;

 protected:
  OrderedLinks() = default;
  ~OrderedLinks();

  Link* first() const noexcept { return skipRemoved(first_); }
  Link* bucketOf(size_t hash) const noexcept { return count_ ? buckets_[indexOf(hash)] : nullptr; }
  /// Owns the link from now on, as the last of the chain.
  void adopt(Link* link, size_t hash);
  /// Tells whether there was a link.
  bool drop(Link* link) noexcept;
  /// Refuses while one of the two is walked.
  bool trySwap(OrderedLinks& other) noexcept;

 private:
  static Link* skipRemoved(Link* link) noexcept {
    while (link && link->removed) link = link->next;
    return link;
  }
  /// Addresses and round numbers differ in few bits: the multiplication spreads them over the highest.
  size_t indexOf(size_t hash) const noexcept { return (hash * 0x9E3779B97F4A7C15ull) >> (64 - bucketBits_); }
  void index(Link* link) noexcept;
  void unchain(Link* link) noexcept;
  void sweep() noexcept;

  Link** buckets_ = nullptr;
  Link *first_ = nullptr, *last_ = nullptr;
  size_t count_ = 0;
  mutable int walks_ = 0;
  uint8_t bucketBits_ = 0;
  bool hasRemoved_ = false;
};

}  // namespace engine
