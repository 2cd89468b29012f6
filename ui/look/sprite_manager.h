#pragma once

#include <functional>
#include <string>
#include <utility>

#include "core/content/data_manager.h"
#include "engine/elements/image.h"
#include "protocol/common/common.pb.h"

/// Puts the game's pictures into images: icons from the file host by a table's row, players' own pictures, and
/// backgrounds from bundles. Of an image's wishes only the last one counts.
class SpriteManager {
  public:
    /// Runs when the picture is there, and also when there is none to be had.
    using Finish = std::function<void()>;
    using Image = engine::Image;

    static std::string iconaddress() { return DataManager::config_url + "Icon/"; }

    /// Called like a function: shows the icon of a table's row. `kind` names the cache that keeps it.
    template <class Row>
    struct IconOf {
        const char* kind;
        void operator()(int ID, Image& image, Finish finish = {}) const {
            LoadImageSprite<Row>(kind, ID, image, std::move(finish));
        }
    };
    static constexpr IconOf<Config::data_00_All> GetAll{"all"}, GetMedal{"medal"};
    static constexpr IconOf<Config::data_01_Prop> GetProp{"prop"};
    static constexpr IconOf<Config::data_02_Segment> GetSegment{"grad"};
    static constexpr IconOf<Config::data_06_Gift> GetBox{"gift"};
    static constexpr IconOf<Config::data_09_emoji> GetEmoji{"emoji"};
    static constexpr IconOf<Config::data_11_MatchTxt> GetMatchTex{"match"};
    /// A gift that is thrown during a match.
    static constexpr IconOf<Config::data_14_gamegift> GetGift{"gamegift"};
    static constexpr IconOf<Config::data_15_map> GetMap{"map"};
    static constexpr IconOf<Config::data_15_1_mapfragment> GetMapfragment{"mapfragment"};

    /// Of the tier that is reached with so much experience.
    static void GetSegmentBySeg(int exp, Image& image);
    static void GetBigSegment(int ID, Image& image, Finish finish = {});
    /// 0 is the head that everybody begins with.
    static void GetSystemHead(int id, Image& image, Finish finish = {});
    /// The player's doll, else his own picture, else the head that everybody begins with.
    static void GetPalyerHead(const Common::UserBasicInfo* info, Image& image, Finish finish = {});
    /// "1" and "2" are system heads, everything else is a picture's address.
    static void GetVoiceRoomVover(const std::string& address, Image& image, Finish finish = {});
    static void GetStore(int ID, Image& image, Finish finish = {});
    static void GetFrame(int ID, Image& image, Finish finish = {});
    /// Of whatever a reward grants.
    static void GetReword(int id, Image& image, Finish finish = {});
    /// A flag, by its country's code in any case.
    static void GetCountry(const std::string& code, Image& image, Finish finish = {});
    /// The background that a prop's quality asks for.
    static void GetPropBg(int id, Image& image, Finish finish = {});
    /// Reads all props' pictures and backgrounds, so that no prop ever waits for either.
    static void fetchProps();
    static void GetRoomBg(int ID, Image& image, Finish finish = {});

    /// A file of the icon folder; ".png" may be left out.
    static void LoadImageSprite(const std::string& kind, const std::string& name, Image& image, Finish finish = {});
    /// The icon of a table's row; of its first row when there is no such.
    template <class T>
    static void LoadImageSprite(const std::string& kind, int ID, Image& image, Finish finish = {}) {
        DataManager::Row<T> row = DataManager::GetConfig<T>(ID);
        if (!row)
            if (const auto rows = DataManager::GetConfigs<T>(); !rows.empty()) row = rows.front();
        if (row) LoadImageSprite(kind, row->Icon, image, std::move(finish));
    }
    /// The icon of a table's row by itself; none when there is no such row or picture.
    using Found = std::function<void(const engine::SpritePtr& picture)>;
    template <class T>
    static void LoadImageSprite(int ID, Found finish) {
        const auto row = DataManager::GetConfig<T>(ID);
        row ? load_spriteweb("", iconaddress() + row->Icon + ".png", std::move(finish)) : finish(nullptr);
    }
    /// Any picture by itself, as PictureLoader::fetch gets it.
    static void load_spriteweb(const std::string& kind, const std::string& url, Found finish,
                               engine::Ref<engine::Component> needs = {});
    /// A bundle's picture. The image is off until it comes, and stays off when there is none. One that was shown before
    /// is there at once.
    static void LoadImageSprite_ab(const std::string& bundle, const std::string& name, Image& image,
                                   Finish finish = {});
    static void cancel_load_image(Image& image);
};
