/*
 * Logs the player in to a social network by way of the phone. Init has to come first: it adds the
 * listener that takes the answer to Login, keeps the id and token and calls the stored finish.
 */
#include "account/social_login.h"

#include "account/login_part.h"
#include "core/hub/native_bridge.h"
#include "core/tools/util_json.h"

using nyFramework::nyNative;

namespace SDK {

void SocialLogin::Init() {
    nyNative::AddListener(key_, [this](const nlohmann::json& answer) {
        if (answer.at("method") != "login") return;
        // A field that the answer lacks keeps its earlier value, while an empty one overwrites it.
        const auto take = [&](const std::string& field, std::string& value) {
            if (const auto found = answer.find(field); found != answer.end()) value = Util_Json::toText(*found);
        };
        take(idField_, id_);
        take("token", token);
        // A copy, because it may log in again.
        if (const Finish finish = login_finish_) finish(!id_.empty());
    });
}

void SocialLogin::Login(Finish finish) {
    // A second login before the answer replaces the first one's finish, which then never runs.
    login_finish_ = std::move(finish);
    nyNative::SendToNative(key_, "login");
}

SocialLogin* socialLoginOf(Sso::LoginMethodType type) {
    return type == Sso::LmtFacebook ? &FaceBook : type == Sso::LmtGoogle ? &Google : nullptr;
}

bool isFacebook() {
    return LoginPart::ins().loginType == Sso::LmtFacebook;
}

bool isGoogle() {
    return LoginPart::ins().loginType == Sso::LmtGoogle;
}

}  // namespace SDK
