#pragma once
#include "Ground.h"

namespace brelm_resource {
struct ResCollectionItem;
}

namespace brelm {

/// What a collection actor stands for.
class CollectionData : public Object {
 public:
  CollectionData(int collectionID, bool isPvp) { SetData(collectionID, isPvp); }

  /// An id without a row is logged and shown as row 1.
  void SetData(int collectionID, bool isPvp);
  void RefreshCollecttionData(int collectionID, bool isPvp) { SetData(collectionID, isPvp); }
  /// The description of the buff's first effect, or nothing.
  static std::string GetBuffEffectName(int buffID);

  Ptr<brelm_resource::ResCollectionItem> m_collectionTable;
  /// The server time until which it grows again.
  int m_gatherTime = 0;
  /// The id that was asked for.
  int m_pos = 0;
  /// Only in PvP battles.
  std::string m_buffEffectName;
};

}  // namespace brelm
