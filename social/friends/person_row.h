#pragma once

#include "engine/scene/node.h"
#include "protocol/common/common.pb.h"

/// The parts that all rows of players share: who somebody is, and a button at his head that opens his card.
void showPerson(engine::Node& row, const Common::UserInfo& player);
/// The same while he is not known yet, so that the row does not show who stood there before.
void showNobody(engine::Node& row);
/// A heart for those who follow each other.
void showRelation(engine::Node& row, Common::FollowRelation relation);
