/*
 * Writes the audio table as JSON text in one pass over the recipes. Each recipe with an id goes to
 * one of three streams, for tunes, voices or effects, and yields an entry for each of its ids. The
 * streams are joined under their keys at the end, so a list keeps the order of the recipes.
 */
#include "AudioTable.hpp"
#include <sstream>

constexpr int SOUND_BUNDLE = 2, VOICE_BUNDLE = 3;   // "soundfx", "voicecallouts"

// Seconds. What several do in one frame is heard once: twice at once, a sound is only louder.
constexpr const char* LEAST_GAP = "0.04";

std::string WriteAudioTable(const std::vector<Recipe>& sounds) {
    std::ostringstream tunes, effects, voices;
    for (const Recipe& sound : sounds) {
        const RecipeLine& head = sound.head;
        if (!head.Has("id")) continue;
        std::ostringstream& out = sound.IsTune() ? tunes : sound.IsVoice() ? voices : effects;
        // A tune may serve several places of the game.
        for (const float id : head.Numbers("id")) {
            // The comma goes before an entry once its stream holds text, so none follows the last
            // entry, which JSON would refuse.
            out << (out.tellp() > 0 ? ",\n" : "") << "    {\"niceName\": \"" << sound.Name() << "\", ";
            if (sound.IsTune()) {
                out << "\"musicId\": " << int(id) << ", \"clipPath\": \"" << sound.Name()
                    << "\", \"loop\": " << (sound.IsLoop() ? "true" : "false")
                    << ", \"isBaked\": " << (head.Has("baked") ? "true" : "false");
            } else {
                out << "\"soundId\": " << int(id)
                    << ", \"bundleType\": " << (sound.IsVoice() ? VOICE_BUNDLE : SOUND_BUNDLE)
                    << ", \"clipPaths\": [";
                // The name without a comma is found by comparing text with the first, so the names
                // of one sound must differ.
                for (const std::string& clip : sound.ClipNames())
                    out << (clip == sound.ClipNames().front() ? "" : ", ") << '"' << clip << '"';
                out << ']';
                if (sound.IsVoice()) out << ", \"mixerGroup\": \"Voice\"";
                // Copied as text without quotes, so the recipe must write it as a JSON number:
                // 0.5, not .5.
                out << ", \"minimumTimeSinceLastPlay\": " << head.Text("gap", LEAST_GAP);
                if (head.Has("variance")) out << ", \"pitchVariance\": " << head.Text("variance");
            }
            out << '}';
        }
    }
    return "{\n  \"musicData\": [\n" + tunes.str() + "\n  ],\n  \"soundFXData\": [\n" + effects.str() +
           "\n  ],\n  \"voiceData\": [\n" + voices.str() +
           "\n  ],\n"
           "  \"musicFadeOut\": \"0 0, 1 1\",\n  \"musicFadeIn\": \"0 0, 1 1\",\n  "
           "\"MusicCrossFadeDuration\": 1.5\n}\n";
}
