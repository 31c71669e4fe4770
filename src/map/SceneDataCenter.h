#pragma once
#include "Ground.h"

namespace brelm_resource {
struct ResMapType;
struct ResScenario;
struct ResScenarioBasic;
struct map;
}  // namespace brelm_resource

namespace brelm {

/// The table rows of the level that is being played. A row that was found is kept until `Clear`, whatever the scripts
/// say meanwhile; none is asked for again.
class SceneDataCenter : public Object {
 public:
  Ptr<brelm_resource::ResScenario> GetCurrentMapResScenario();
  Ptr<brelm_resource::ResScenarioBasic> GetCurrentMapResScenarioBasic();
  Ptr<brelm_resource::ResMapType> GetCurrentMapResMapType();
  Ptr<brelm_resource::map> GetCurrentMap();
  /// The templates of the level's monsters go as well.
  void Clear();

 private:
  Ptr<brelm_resource::ResScenario> m_currResScenario;
  Ptr<brelm_resource::ResScenarioBasic> m_currResScenarioBasic;
  Ptr<brelm_resource::ResMapType> m_resMapType;
  Ptr<brelm_resource::map> m_currentMap;
};

}  // namespace brelm
