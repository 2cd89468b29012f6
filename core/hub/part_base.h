#pragma once

#include "core/hub/part_mgr.h"

/// Base of the data singletons that listen to part events.
class PartBase : public IPartListener {
  public:
    void OnPartEvent(PartEvent /*e*/, const engine::Data& /*data*/) override {}
    void AddPartListner(PartEvent e, PartMgr::Action action = {}) { PartMgr::AddListener(*this, e, std::move(action)); }
};
