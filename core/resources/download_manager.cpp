/*
 * Fetches a text and passes error and content to one callback, which also runs after a failure,
 * then with whatever text came or an empty one.
 */
#include "core/resources/download_manager.h"

#include "core/tools/loger.h"
#include "engine/files/web_request.h"

void Manager::DownLoadManager::loadTXT(const std::string& url,
                                       std::function<void(const std::string&, const std::string&)> result) {
    engine::getTextOrFile(url, [url, result = std::move(result)](const engine::WebAnswer& answer) {
        if (!answer.error.empty()) Loger::Error("TXT下载失败(" + answer.error + "): " + url);
        result(answer.error, answer.text.value_or(""));
    });
}
