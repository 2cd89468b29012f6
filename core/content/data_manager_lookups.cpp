/*
 * Holds lookups built on GetConfig and GetConfigs: pairs written as text, the tier for an amount
 * of experience, and sounds by their row. They keep nothing between calls, so a reloaded table
 * takes effect with the next call.
 */
#include "core/content/data_manager.h"
#include "core/resources/audio_manager.h"
#include "core/tools/number_parser.h"
#include "core/tools/strings.h"

// What the game reads out of its tables in more than one place.

Config::Lists DataManager::arrylist(const std::string& info) {
    Config::Lists lists;
    for (const std::string& piece : split(info, '|')) {
        Config::Numbers& numbers = lists.emplace_back();
        if (trimmed(piece).empty())
            numbers = {0, 0};
        else
            for (const std::string& number : split(piece, '_'))
                numbers.push_back(nyFramework::ny_Parser::toInt(number));
    }
    return lists;
}

DataManager::Row<Config::data_02_Segment> DataManager::GetSegment(int exp) {
    const auto tiers = GetConfigs<Config::data_02_Segment>();
    Row<Config::data_02_Segment> reached;
    for (const auto& tier : tiers) {
        // The first tier is taken whatever its Exp, so low or negative experience still gets one.
        // With tiers at 0, 100 and 300, an `exp` of 150 passes 100, stops at 300 and returns the
        // second; exactly 300 returns the third.
        if (reached && exp < tier->Exp) break;
        reached = tier;
    }
    return reached;
}

DataManager::GradeInfo::GradeInfo(int exp) : nowdata(GetSegment(exp)) {
    if (nowdata) nextdata = GetConfig<Config::data_02_Segment>(nowdata->ID + 1);
    // At the top tier no row follows, so both pointers are the same. They are null together when
    // no tiers are loaded.
    if (!nextdata) nextdata = nowdata;
}

void DataManager::PlaySound(int id, float time) {
    const auto sound = GetConfig<Config::data_08_Sound>(id);
    if (!sound) return;
    const std::string type = lowerCase(sound->Type);
    const float volume = static_cast<float>(sound->volume) / 100;
    if (type == "music") Manager::AudioManager::PlayMusic(sound->Name, volume);
    if (type == "effect") Manager::AudioManager::PlayEffect(sound->Name, volume, time, sound->overlay == 1);
}

void DataManager::StopSound(int id) {
    const auto sound = GetConfig<Config::data_08_Sound>(id);
    if (sound && lowerCase(sound->Type) == "effect") Manager::AudioManager::StopEffect(sound->Name);
}
