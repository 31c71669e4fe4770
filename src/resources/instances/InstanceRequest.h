#pragma once
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

/// What somebody asks of the pool of instances.
struct InstanceInitParam {
  InitializeInstanceCallback m_InitCallback;
  InitializeInstanceFailCallback m_FailCallBack;
  Ptr<Object> m_Param;
  LifePtr<Transform> m_parentTrans;
  bool m_bSyncLoad = true;
  JobPriority m_priority = JobPriority::Normal;
  RessStorgeType m_storeType = RessStorgeType::RST_Never;

  // For a model that is merged from parts.
  EnumMergeType m_mergeType = EnumMergeType::EMT_NONE;
  List<std::string> m_mergePathLs, materialPathArray;
};

/// A request that waits for its template. The cache of templates knows it by the number of its instance.
struct ResourceLoadedParam : Object {
  Ptr<InstanceObject> m_InstanceObject;
  InstanceInitParam m_InitParam;
};

}  // namespace brelm
