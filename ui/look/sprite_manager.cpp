/*
 * Turns ids, country codes and addresses into pictures on images. A getter works out a table's row
 * or a file name and then goes one of two ways: through PictureLoader::show for files, or through
 * LoadImageSprite_ab for bundles; GetRoomBg tries the bundle first and the file second. GetStore
 * and GetReword read the item's type and hand over to the getter listed for it. PictureLoader also
 * keeps the bundles' pictures, which fetchProps loads ahead.
 */
#include "ui/look/sprite_manager.h"

#include <map>
#include <utility>

#include "core/content/content_ids.h"
#include "core/hub/frame_hub.h"
#include "core/resources/resource_manager.h"
#include "core/settings/settings.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "ui/look/picture_loader.h"

namespace {

using Getters = std::map<std::string, std::function<void(int id, engine::Image& image, SpriteManager::Finish finish)>>;

// FirstHead stands in for the id 0 and for the voice room address "1", SecondHead for "2".
constexpr int FirstHead = 10001_item, SecondHead = 10002_item;
constexpr const char* PropBackgrounds = "sprite/propbg.ab";

// Quality 3 gives "propbg3". GetPropBg and fetchProps must agree on this name, or the pictures
// loaded ahead are not found in the cache.
std::string backgroundOf(const Config::data_01_Prop& prop) {
    return "propbg" + std::to_string(prop.Quality);
}

/// A bundle answers in a later frame; a picture that came once is kept and answers at once.
void loadBundled(const std::string& bundle, const std::string& name, const SpriteManager::Found& finish) {
    // Here `finish` runs before this function returns, so a caller must have its image ready
    // beforehand. A null from the cache counts as not known, and the bundle is asked again.
    if (const engine::SpritePtr known = PictureLoader::instance().cached(bundle, name)) return finish(known);
    // Captures copies: the answer comes in a later frame, when the caller's strings and callback
    // may be gone.
    Manager::ResourceManager::LoadAssetSprite(bundle, name, [=](const engine::SpritePtr& picture) {
        PictureLoader::instance().keep(bundle, name, picture);
        finish(picture);
    });
}

/// The storage service makes them small enough for a head.
constexpr const char* SmallPicture = "?x-oss-process=image/resize,m_lfit,h_100,w_100,limt_0/auto-orient,0";

// Takes the address by value because the suffix may be appended to it.
void loadPlayersPicture(std::string url, engine::Image& image, SpriteManager::Finish finish) {
    const std::string& own = Settings::current().avatarStorage;
    // An empty storage setting must be ruled out first: searching for an empty string succeeds at
    // position 0, so every address would get the suffix.
    if (!own.empty() && url.find(own) != std::string::npos) url += SmallPicture;
    PictureLoader::instance().show(url, image, "player_avator", std::move(finish));
}

}  // namespace

// --- by a number or a name -------------------------------------------------------------------------------------------

void SpriteManager::GetSegmentBySeg(int exp, Image& image) {
    // The experience is turned into a tier, whose ID then picks the icon. Without a tier the image
    // stays as it is.
    if (const auto tier = DataManager::GetSegment(exp)) GetSegment(tier->ID, image);
}

void SpriteManager::GetBigSegment(int ID, Image& image, Finish finish) {
    // The files are numbered from one, the IDs from zero: ID 0 shows "biggrad/biggrad1".
    LoadImageSprite("biggrad", "biggrad/biggrad" + std::to_string(ID + 1), image, std::move(finish));
}

void SpriteManager::GetFrame(int ID, Image& image, Finish finish) {
    // Frame 0 is a fixed file. Looked up as an ID without a row, it would show the icon of the
    // table's first row instead.
    if (ID == 0) return LoadImageSprite("avatarframe", "avatarframe/frame0", image, std::move(finish));
    LoadImageSprite<Config::data_00_All>("avatarframe", ID, image, std::move(finish));
}

void SpriteManager::GetCountry(const std::string& code, Image& image, Finish finish) {
    const std::string country = lowerCase(code);
    // An empty code and "cn" both show the "us" file. Lowering the case comes first, so "CN" is
    // caught as well.
    const std::string file = country.empty() || country == "cn" ? "us" : country;
    LoadImageSprite("countrys", "countrys/" + file, image, std::move(finish));
}

// --- by what an item is ----------------------------------------------------------------------------------------------

void SpriteManager::GetStore(int ID, Image& image, Finish finish) {
    static const Getters byType{{"prop", GetProp}, {"gift", GetBox}, {"gamedoll", GetSystemHead}};
    const auto item = DataManager::GetConfig<Config::data_00_All>(ID);
    // An item without a row gets an empty type, which is not in the map, so it takes the same way
    // as an unlisted type: the store table's icon.
    if (const auto getter = byType.find(item ? item->Type : ""); getter != byType.end())
        return getter->second(ID, image, std::move(finish));
    LoadImageSprite<Config::data_04_Store>("store", ID, image, std::move(finish));
}

void SpriteManager::GetReword(int id, Image& image, Finish finish) {
    // A fragment shows the whole prop it belongs to: its row names the prop, and GetProp draws
    // that one.
    static constexpr auto propOfFragment = [](int fragment, Image& target, Finish done) {
        if (const auto row = DataManager::GetConfig<Config::data_01_1_Propfragment>(fragment))
            GetProp(row->Prop, target, std::move(done));
    };
    // An avatar takes its icon from the store table, while frames and dolls go to getters that
    // handle the id 0 themselves.
    static const Getters byType{{"propfragment", propOfFragment},
                                {"gamedoll", GetSystemHead},
                                {"avatar", IconOf<Config::data_04_Store>{"store"}},
                                {"avatarframe", GetFrame},
                                {"system", GetAll},
                                {"skill", GetAll},
                                {"currency", GetAll},
                                {"mapfragment", GetMapfragment},
                                {"gift", GetBox},
                                {"prop", GetProp},
                                {"medal", GetMedal}};
    // Must come before the lookup, so that the type and the picture both belong to item 1.
    if (id == 0) id = 1;
    const auto item = DataManager::GetConfig<Config::data_00_All>(id);
    // A type that is not listed leaves the image as it is; there is no fallback to the store table
    // as in GetStore.
    if (const auto getter = byType.find(item ? item->Type : ""); getter != byType.end())
        getter->second(id, image, std::move(finish));
}

// --- players ---------------------------------------------------------------------------------------------------------

void SpriteManager::GetSystemHead(int id, Image& image, Finish finish) {
    LoadImageSprite<Config::data_00_All>("head", id == 0 ? FirstHead : id, image, std::move(finish));
}

void SpriteManager::GetPalyerHead(const Common::UserBasicInfo* info, Image& image, Finish finish) {
    // A doll wins over an own picture. With no doll and an empty avatar the id passed on is 0,
    // which GetSystemHead turns into FirstHead; a null `info` ends there too.
    if (info && info->game_doll() == 0 && !info->avatar().empty())
        loadPlayersPicture(info->avatar(), image, std::move(finish));
    else
        GetSystemHead(info ? info->game_doll() : 0, image, std::move(finish));
}

void SpriteManager::GetVoiceRoomVover(const std::string& address, Image& image, Finish finish) {
    Loger::Debug("vover:" + address);
    if (address == "1" || address == "2")
        return GetSystemHead(address == "1" ? FirstHead : SecondHead, image, std::move(finish));
    // Goes the players' way, so an address in the own storage is asked for in the small size here
    // too.
    loadPlayersPicture(address, image, std::move(finish));
}

// --- from bundles ----------------------------------------------------------------------------------------------------

void SpriteManager::GetPropBg(int id, Image& image, Finish finish) {
    if (const auto prop = DataManager::GetConfig<Config::data_01_Prop>(id))
        LoadImageSprite_ab(PropBackgrounds, backgroundOf(*prop), image, std::move(finish));
}

void SpriteManager::fetchProps() {
    for (const auto& prop : DataManager::GetConfigs<Config::data_01_Prop>()) {
        // The callbacks do nothing, as filling the caches is the whole purpose. Props of one
        // quality share a background, which is answered from the cache once it has come.
        loadBundled(PropBackgrounds, backgroundOf(*prop), [](const engine::SpritePtr&) {});
        // Uses GetProp's own kind, so that the icon is kept in the cache where GetProp looks for
        // it.
        load_spriteweb(GetProp.kind, iconaddress() + prop->Icon + ".png", [](const engine::SpritePtr&) {});
    }
}

void SpriteManager::GetRoomBg(int ID, Image& image, Finish finish) {
    const std::string number = std::to_string(ID);
    // Room 3 asks the bundle for "roombg3" and, failing that, the icon folder for "roombg/3.png".
    // The second try hangs on the bundle's answer, which is dropped when the image has been
    // claimed for something else meanwhile.
    LoadImageSprite_ab("sprite/roombg.ab", "roombg" + number, image,
                       [number, target = engine::Ref(image), finish = std::move(finish)] {
                           // Still off: the bundle has no such picture.
                           if (!target->on()) LoadImageSprite("roombg", "roombg/" + number, *target, finish);
                       });
}

// --- loading ---------------------------------------------------------------------------------------------------------

void SpriteManager::LoadImageSprite(const std::string& kind, const std::string& name, Image& image, Finish finish) {
    std::string url = iconaddress() + name;
    // "avatarframe/frame0" becomes "Icon/avatarframe/frame0.png" behind the configured address; a
    // name that brings its own ending keeps it.
    if (url.find(".png") == std::string::npos && url.find(".jpg") == std::string::npos) url += ".png";
    PictureLoader::instance().show(url, image, kind, std::move(finish));
}

void SpriteManager::LoadImageSprite_ab(const std::string& bundle, const std::string& name, Image& image,
                                       Finish finish) {
    // What the image waited for so far must not come over this one.
    const auto wanted = PictureLoader::instance().claim(image);
    nyFramework::ny_update::ClearLater(image);
    // Must happen before loadBundled, which may answer at once: afterwards it would switch off the
    // picture just shown.
    image.setOn(false);
    loadBundled(bundle, name,
                [wanted, target = engine::Ref(image), finish = std::move(finish)](const engine::SpritePtr& picture) {
                    // An overtaken answer stops here, before the cancelling below could hit the
                    // newer load, and without running `finish`.
                    if (!wanted()) return;
                    cancel_load_image(*target);
                    // Without a picture the image stays off, yet `finish` still runs. GetRoomBg
                    // relies on both to start its second try.
                    if (picture) {
                        target->setSprite(picture);
                        target->setOn(true);
                    }
                    if (finish) finish();
                });
}

void SpriteManager::load_spriteweb(const std::string& kind, const std::string& url, Found finish,
                                   engine::Ref<engine::Component> needs) {
    PictureLoader::instance().fetch(url, kind, std::move(finish), needs);
}

void SpriteManager::cancel_load_image(Image& image) {
    PictureLoader::instance().cancel(image);
}
