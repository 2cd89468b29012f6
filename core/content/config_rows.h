/*
 * Gives each downloaded table a row type and ties it to its file. TABLE_COLUMNS turns a struct's
 * member list into the names that init looks up in the JSON row, and a member's C++ type picks the
 * readColumn overload that fills it. AllRows at the end is what data_all goes through to list the
 * files and to make a row for one of them, so a struct that is not in it is never loaded.
 * DataManager finds the way back from a struct to its table through `file`.
 */
#pragma once

#include <tuple>

#include "core/content/config_row.h"

/// The rows of all tables; assets/tables/README.md tells what they hold. The columns' spelling is that of the files.
namespace Config {

/// An item: everything that can be granted, bought or shown.
struct data_00_All final : data_base {
    std::string Type, Name, Icon, des;
    // Expands to the names "ID, Type, Name, Icon, des" and to an init that passes these five
    // members in the same order, so a name and its member cannot drift apart. A member that is not
    // listed here is never read and keeps its default.
    TABLE_COLUMNS("00_All.txt", Type, Name, Icon, des)
};

/// A named constant: a number, or pairs that DataManager::arrylist reads.
struct data_00_define final : data_base {
    std::string Value, des;
    TABLE_COLUMNS("00_define.txt", Value, des)
};

struct data_01_1_Propfragment final : data_base {
    int Count = 0, Prop = 0, PropCount = 0;
    TABLE_COLUMNS("01_1_Propfragment.txt", Count, Prop, PropCount)
};

struct data_01_2_PropRate final : data_base {
    Numbers propsID, propsRate;
    TABLE_COLUMNS("01_2_PropRate.txt", propsID, propsRate)
};

struct data_01_Prop final : data_base {
    int Quality = 0, engine = 0, free = 0;
    Lists Cost;
    int number = 0;
    std::string Icon;
    // A number here, but text in other rows such as data_04_Store. A cell of the wrong kind makes
    // init throw, and data_all::read then leaves out the whole row.
    int Des = 0;
    TABLE_COLUMNS("01_Prop.txt", Quality, engine, free, Cost, number, Icon, Des)
};

struct data_02_1_SegmentRewrad final : data_base {
    int Exp = 0;
    Lists reward;
    std::string Des;
    TABLE_COLUMNS("02_1_SegmentRewrad.txt", Exp, reward, Des)
};

/// A ranked tier.
struct data_02_Segment final : data_base {
    // GetSegment goes through the rows in file order and stops at the first Exp that is too high,
    // so Exp must rise from row to row. GradeInfo looks for the following tier under ID + 1, so
    // the IDs must have no gaps.
    int Segment = 0, Exp = 0;
    std::string Icon;
    int name = 0, winExp = 0, loseExp = 0, Rate = 0, PropRate = 0;
    Lists otherRewards;
    TABLE_COLUMNS("02_Segment.txt", Segment, Exp, Icon, name, winExp, loseExp, Rate, PropRate, otherRewards)
};

struct data_03_Sigin final : data_base {
    std::string name;
    Lists award;
    std::string Icon;
    TABLE_COLUMNS("03_Sigin.txt", name, award, Icon)
};

struct data_04_Store final : data_base {
    std::string Type;
    int Limit = 0;
    Lists Cost;
    std::string name;
    Lists goods;
    std::string Icon, Des;
    TABLE_COLUMNS("04_Store.txt", Type, Limit, Cost, name, goods, Icon, Des)
};

struct data_05_SpinReward final : data_base {
    Lists reward;
    int Base = 0;
    std::string des;
    TABLE_COLUMNS("05_SpinReward.txt", reward, Base, des)
};

struct data_06_Gift final : data_base {
    std::string type;
    Lists reward;
    int Count = 0;
    std::string Icon, des;
    TABLE_COLUMNS("06_Gift.txt", type, reward, Count, Icon, des)
};

struct data_07_1_AvatarParts final : data_base {
    /// The first is the part's own type; it takes the place of all of them.
    Texts Type;
    std::string Icon;
    Numbers SlotsBoy, SlotsGirl;
    std::string des;
    TABLE_COLUMNS("07_1_AvatarParts.txt", Type, Icon, SlotsBoy, SlotsGirl, des)
};

struct data_07_2_AvatarSlots final : data_base {
    std::string slotName, Icon;
    Numbers scale;
    int rotation = 0;
    std::string des;
    TABLE_COLUMNS("07_2_AvatarSlots.txt", slotName, Icon, scale, rotation, des)
};

struct data_07_Avatar final : data_base {
    std::string Spine, Gender, Icon, aNormal, aWin, aLoss, aCheer, des;
    TABLE_COLUMNS("07_Avatar.txt", Spine, Gender, Icon, aNormal, aWin, aLoss, aCheer, des)
};

struct data_08_Sound final : data_base {
    // PlaySound compares Type in lower case with "music" and "effect"; a row of another type plays
    // nothing.
    std::string Type, Name;
    // `overlay` matters for effects alone, and only when it is exactly 1. `volume` is in
    // hundredths: 80 is played at 0.8.
    int overlay = 0, volume = 0;
    std::string des;
    TABLE_COLUMNS("08_Sound.txt", Type, Name, overlay, volume, des)
};

struct data_09_emoji final : data_base {
    std::string spine, animation, Icon, des;
    TABLE_COLUMNS("09_emoji.txt", spine, animation, Icon, des)
};

struct data_10_unlock final : data_base {
    std::string Type, Condition, Des;
    TABLE_COLUMNS("10_unlock.txt", Type, Condition, Des)
};

struct data_11_MatchTxt final : data_base {
    int TxtID = 0;
    std::string Icon, Des;
    TABLE_COLUMNS("11_MatchTxt.txt", TxtID, Icon, Des)
};

struct data_12_Guide final : data_base {
    int tipsID = 0;
    // The name must match the file's key letter by letter: under another one the column would
    // count as absent and the list would stay empty without an error.
    Lists rewrad;
    std::string des;
    TABLE_COLUMNS("12_Guide.txt", tipsID, rewrad, des)
};

struct data_13_SeasonReward final : data_base {
    Lists Rewards;
    TABLE_COLUMNS("13_SeasonReward.txt", Rewards)
};

struct data_14_gamegift final : data_base {
    // One flat list, unlike the Lists called Cost in data_01_Prop and data_04_Store: numberIn
    // needs just a place here, but a list and a place there.
    Numbers Cost;
    std::string res, Icon;
    int charm = 0, wealth = 0;
    TABLE_COLUMNS("14_gamegift.txt", Cost, res, Icon, charm, wealth)
};

struct data_15_1_mapfragment final : data_base {
    int mapID = 0;
    std::string Icon;
    TABLE_COLUMNS("15_1_mapfragment.txt", mapID, Icon)
};

struct data_15_map final : data_base {
    std::string name, Icon, Image;
    Numbers fragments;
    int Des = 0;
    TABLE_COLUMNS("15_map.txt", name, Icon, Image, fragments, Des)
};

struct data_16_AdsReward final : data_base {
    Lists Rewards;
    int tipsID = 0;
    std::string des;
    TABLE_COLUMNS("16_AdsReward.txt", Rewards, tipsID, des)
};

/// In the order in which start-up reads them.
using AllRows = std::tuple<data_00_All, data_00_define, data_01_1_Propfragment, data_01_2_PropRate, data_01_Prop,
                           data_02_1_SegmentRewrad, data_02_Segment, data_03_Sigin, data_04_Store, data_05_SpinReward,
                           data_06_Gift, data_07_1_AvatarParts, data_07_2_AvatarSlots, data_07_Avatar, data_08_Sound,
                           data_09_emoji, data_10_unlock, data_11_MatchTxt, data_12_Guide, data_13_SeasonReward,
                           data_14_gamegift, data_15_1_mapfragment, data_15_map, data_16_AdsReward>;

}  // namespace Config
