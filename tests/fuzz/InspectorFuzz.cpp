/*
 * Feeds arbitrary bytes to the inspector, either to its value reader alone or to its handler of
 * whole console messages. The first byte chooses between the two and the rest is the input. A
 * std::runtime_error is an accepted refusal; an exception of another kind ends the run.
 */
#include "devtools/inspector/KNetConnection.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "devtools/inspector/KNetSerializer.hpp"
#include "devtools/inspector/KNetTypeCache.hpp"
#include "tests/inspector/Specimen.hpp"

// Does nothing with what it is told, except that a command line goes through the matcher.
struct Listener : KNetReceiver {
    void SendClientStats(const KNetConnection&) override {}
    void Acknowledge(const KNetConnection&) override {}
    void HandleConsoleCommand(const Ptr<KNetConnection>&, std::string_view line) override {
        KNetHelper::GrepMatch("name", line);
    }
    void StartIfRoutine(const Value&) override {}
};

// Reads what a console can send. Type ids cannot be guessed: the bytes FE and FF stand for two that exist.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const int ids[] = {KNetTypeCache::GetTypeId(TypeOf<Specimen>()),
                              KNetTypeCache::GetTypeId(TypeOf<std::vector<Ptr<Specimen>>>())};
    if (size == 0) return 0;
    BinaryWriter input;
    // The two special bytes grow to four each, so 01 FE 02 becomes six bytes.
    for (const uint8_t byte : ByteView(data + 1, size - 1))
        byte >= 0xFE ? input.Write<int32_t>(ids[byte - 0xFE]) : input.Write<uint8_t>(byte);
    input.bytes.shrink_to_fit();   // so that reading past its end is found
    try {
        if (data[0] % 2 == 0) {
            BinaryReader reader(input.bytes);
            Value value;
            KNetSerializer().Deserialize(reader, value);
        } else {
            const auto specimen = Ptr<Specimen>::Make();
            // One element, so that the inspected graph also holds a list that is not empty.
            specimen->others.resize(1);
            const auto link = Ptr<KNetConnection>::Make();
            link->InspectGraph = KNetHelper::Inspect(KNetValue::Of(specimen), "");
            Listener().HandleConsoleMessage(link, input.bytes);
            link->GetDirtyBytes();
        }
    } catch (const std::runtime_error&) {
    }
    return 0;
}
