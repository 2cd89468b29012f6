/*
 * Serves the table files of the bundles' Config folder from a web server of its own, next to a
 * version list made from their names, and points DataManager at it. The constructor runs frames
 * until the load reports its end.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "core/content/data_manager.h"
#include "tests/support/file_host.h"
#include "tests/support/frames.h"

/// The game's own tables, loaded as the client does it.
class GameTables {
  public:
    GameTables() {
        auto versions = nlohmann::json::array();
        for (const auto& table : std::filesystem::directory_iterator(std::string(BUNDLES) + "/host/Config")) {
            std::ifstream file(table.path());
            const std::string name = table.path().filename();
            host_.put("/Config/" + name, {std::istreambuf_iterator<char>(file), {}});
            versions.push_back({{"name", name}, {"version", "1"}});
        }
        // Written after the loop, since the list has to name each table that was put up.
        host_.put("/Config/version.txt", nlohmann::json{{"files", versions}}.dump());
        DataManager::config_url = host_.address();
        bool loaded = false;
        // Only a part of exactly 1 counts as loaded.
        DataManager::Awake([&](float part) { loaded = part == 1; });
        EXPECT_TRUE(stepUntil([&] { return loaded; }));
    }

  private:
    FileHost host_;
};
