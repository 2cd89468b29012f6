#include "core/resources/version_file.h"

#include <fmt/format.h>

#include <vector>

#include "core/tools/loger.h"
#include "core/tools/number_parser.h"
#include "core/tools/strings.h"

AbConf::AbConf(const std::string& line) {
    const std::vector<std::string> fields = split(line, '|');
    if (fields.size() != ARGS_NUM) return;
    path = fields[0];
    fileSize = nyFramework::ny_Parser::toFloat(fields[1]);
    md5 = fields[2];
}

VersionFile::VersionFile(std::string data) : vDate(std::move(data)) {
    if (trimmed(vDate).empty()) {
        Loger::Debug("------------------ Version File error !!! --------------------");
        return;
    }
    std::vector<std::string> lines = split(vDate, '\n');
    for (std::string& line : lines)
        if (line.ends_with('\r')) line.pop_back();
    fVersion = lines[0];
    for (std::size_t i = 1; i < lines.size(); ++i)
        if (const AbConf conf(lines[i]); !conf.path.empty()) dicAB.emplace(conf.path, conf);
}

std::string VersionFile::ToString() const {
    std::string text = fVersion + "\n";
    for (const auto& [path, conf] : dicAB) text += fmt::format("{}|{}|{}\n", path, conf.fileSize, conf.md5);
    return text;
}
