#pragma once

#include <functional>
#include <string>

namespace Manager {

struct DownLoadManager {
    /// Also reads "file://" addresses. The error is empty on success.
    static void loadTXT(const std::string& url,
                        std::function<void(const std::string& error, const std::string& text)> result);
};

}  // namespace Manager
