#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/content/config_row.h"

namespace Config {

/// The rows of one file.
struct Table {
    std::vector<std::shared_ptr<const data_base>> rows;
    std::map<int, std::shared_ptr<const data_base>> byId;
};

struct data_all {
    /// In the order in which start-up reads them.
    static std::span<const std::string_view> files();
    /// An empty row for that file, or none when there is no such table.
    static std::unique_ptr<data_base> DataFactory(std::string_view file);
    /// Throws when the text is no table. Single rows that cannot be used are logged and left out.
    static Table read(std::string_view file, std::string text);
};

}  // namespace Config
