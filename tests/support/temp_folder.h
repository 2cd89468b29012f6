#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

/// An empty folder of a test's own, gone with the test. Other runs of the same test have others.
class TempFolder {
  public:
    explicit TempFolder(const std::string& name)
        : path(std::filesystem::temp_directory_path() / ("wool-" + name + "-" + std::to_string(getpid()))) {
        std::filesystem::remove_all(path);
        std::filesystem::create_directories(path);
    }
    ~TempFolder() { std::filesystem::remove_all(path); }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    std::string write(const std::string& name, const std::string& text) const {
        std::ofstream(path / name, std::ios::binary) << text;
        return path / name;
    }

    const std::filesystem::path path;
};
