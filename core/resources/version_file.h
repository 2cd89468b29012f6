#pragma once

#include <map>
#include <string>

/// A bundle in a list of bundles.
struct AbConf {
    static constexpr int ARGS_NUM = 3;

    AbConf() = default;
    /// Reads "path|kilobytes|digest"; a line of another form leaves everything empty.
    explicit AbConf(const std::string& line);

    std::string path;
    float fileSize = 0;
    std::string md5;
};

/// The list "files.txt" beside a set of bundles: the set's version, then a line for each bundle.
struct VersionFile {
    explicit VersionFile(std::string data);

    std::string ToString() const;
    void UpdateAbConf(const AbConf& conf) { dicAB.insert_or_assign(conf.path, conf); }

    std::string fVersion;
    /// The whole text.
    std::string vDate;
    std::map<std::string, AbConf> dicAB;
};
