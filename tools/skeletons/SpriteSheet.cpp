/*
 * Reads an atlas once and looks pictures up in it by name, giving both their place in the texture
 * and their place in the drawing they belong to.
 */
#include "SpriteSheet.hpp"
#include <fstream>
#include <rapidjson/istreamwrapper.h>

SpriteSheet::SpriteSheet(const std::string& path) {
    std::ifstream file(path + ".atlas");
    rapidjson::IStreamWrapper in(file);
    if (!file || json.ParseStream(in).HasParseError())
        throw std::runtime_error("cannot read " + path + ".atlas");
}

std::optional<SpriteSheet::Sprite> SpriteSheet::Find(const std::string& name) const {
    const auto found = json["sprites"].FindMember(name.c_str());
    if (found == json["sprites"].MemberEnd()) return {};
    const auto& s = found->value;
    const auto padding = [&s](unsigned side) {
        return s.HasMember("padding") ? s["padding"][side].GetFloat() : 0;
    };
    const float scale = json["scale"].GetFloat();
    const Vec2 place(s["x"].GetFloat(), s["y"].GetFloat()), drawn(s["w"].GetFloat(), s["h"].GetFloat());
    const Vec2 before(padding(0), padding(3)), after(padding(2), padding(1));
    const Vec2 texture(json["width"].GetFloat(), json["height"].GetFloat());
    // Padding is the empty rim in texture pixels, and the scale leads back to the drawing. At
    // scale 0.5, a left padding of 10 and a width of 100 reach from 20 to 220.
    const Vec2 from = before / scale, to = (before + drawn) / scale;
    return Sprite{from.x, from.y, to.x, to.y, place / texture, (place + drawn) / texture, to + after / scale};
}
