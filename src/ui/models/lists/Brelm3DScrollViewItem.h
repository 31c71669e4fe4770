#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Object.h"
#include "engine/base/Ptr.h"
#include "engine/math/Vector3.h"

namespace engine {
class Transform;
class UiWidget;
}  // namespace engine

namespace brelm {

class UIEventData;

/// One copy of a 3D list's template.
class Brelm3DScrollViewItem : public Object {
 public:
  explicit Brelm3DScrollViewItem(const Ptr<Transform>& trans);
  ~Brelm3DScrollViewItem() override;

  void Init(const Ptr<Transform>& parent, const Vector3& position, int index);
  bool GetUse() const;
  void SetUse(bool use);
  /// It is about to be filled for the entry of its index.
  void BeginEntry();
  /// Lifts all its widgets by so much above their own depths.
  void SetDepth(int offset);
  void RevertDepth() { SetDepth(0); }
  /// A quarter larger in the middle of the list, and over its neighbours; as it is from one extent away.
  void SetScale(float distance, float extent);

  const Ptr<Transform> m_trans;
  /// Of the entry that it shows.
  int m_index = 0;
  const Ptr<UIEventData> m_data;

 private:
  List<Ptr<UiWidget>> m_widgets;
  int m_depthChanged = 0;
  /// The index for which it was filled; -1 while it is not in use.
  int m_filledFor = -1;
};

}  // namespace brelm
