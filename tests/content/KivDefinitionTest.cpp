/*
 * Checks how definitions read from JSON texts or held by data files enter a static registry, and
 * how they are found there by type and id. Small record types stand for real definitions, and
 * KV_RECORD makes their fields known to the reader. The registry outlives a test case, so the
 * cases that fill it empty it at their end. A further case checks how validation findings are put
 * into one text.
 */
#include "content/KivDataMessage.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/KivScriptableDataFile.hpp"
#include "engine/core/Record.hpp"
#include <doctest/doctest.h>

struct SnackDef : KivDefinition {
    int crumbs = 0;
};
// Asks to be told of language changes and uses the inherited crumbs as a counter of those calls.
struct CakeDef : SnackDef {
    bool NotifyLOC() const override { return true; }
    void OnLOCChanged() override { ++crumbs; }
};
struct PicnicFile : KivJSONDefinitionFile<PicnicFile> {
    std::vector<Ptr<SnackDef>> snacks, leftovers;
    std::vector<Ptr<CakeDef>> cakes;
    Ptr<SnackDef> favourite;   // no list: not registered
    int guests = 0;
};
struct Cupboard : KivScriptableDataFile<Cupboard> {
    std::vector<Ptr<SnackDef>> snacks;
};
// Holds its definitions by value instead of through Ptr, which the registry must refuse.
struct Tin {
    std::vector<SnackDef> snacks;
};
KV_RECORD(Tin, void, snacks)
KV_RECORD(SnackDef, KivDefinition, crumbs)
KV_RECORD(CakeDef, SnackDef)
KV_RECORD(PicnicFile, void, snacks, leftovers, cakes, favourite, guests)
KV_RECORD(Cupboard, void, snacks)

static const KivDefinition::Texts PICNIC{{"PicnicFile", R"({"guests": 4,
    "snacks": [{"id": 1, "niceName": "Apple", "enabled": true, "crumbs": 5}, {"id": 2}, {"id": 1, "crumbs": 9}],
    "leftovers": [{"id": 3, "enabled": true}, {"id": 2, "crumbs": 7}],
    "cakes": [{"id": 1, "niceName": "Tart"}],
    "favourite": {"id": 8}})"}};

TEST_CASE("definitions are found by their exact type, and the first one with an id wins") {
    CHECK_FALSE(KivDefinition::LoadJSONFile<PicnicFile>({}));
    const auto file = KivDefinition::LoadJSONFile<PicnicFile>(PICNIC);
    REQUIRE(file);
    CHECK(file->guests == 4);
    CHECK(KivDefinition::LookupDefinition<SnackDef>(1) == file->snacks[0]);
    // The 0 also shows which record won: the later one with id 2, in leftovers, has 7 crumbs.
    CHECK(KivDefinition::LookupDefinition<SnackDef>(2)->crumbs == 0);   // a disabled one is found as well
    CHECK(KivDefinition::LookupDefinition<CakeDef>(1)->ToString() == "Id: 1 (Tart)");
    CHECK_FALSE(KivDefinition::LookupDefinition<SnackDef>(8));
    CHECK_FALSE(KivDefinition::LookupDefinition<KivDefinition>(1));
    // Five snacks are read with the ids 1, 2, 1, 3, 2, so three remain. Ids 1 and 3 are enabled.
    // The cake with id 1 does not clash, because ids are kept apart by type.
    CHECK(KivDefinition::GetDefs<SnackDef>().size() == 3);
    CHECK(KivDefinition::GetEnabledCount<SnackDef>() == 2);

    KivDefinition::NotifyLOCChanged();
    CHECK(file->cakes[0]->crumbs == 1);

    std::vector<KivDataMessage> messages;
    // Id 1 exists and is enabled, so it adds no message; 2 is disabled and 9 unknown, which gives
    // two, in the order of the ids.
    for (const int id : {1, 2, 9})
        KivDefinition::CheckIfDefExistsAndEnabled<SnackDef>("Basket", id, messages, "snack");
    REQUIRE(messages.size() == 2);
    CHECK(messages[0].message == "Basket has an invalid snack of 2, SnackDef is disabled");
    CHECK(messages[1].message == "Basket has an invalid snack of 9, SnackDef wasnt found");

    KivDefinition::StaticCleanup();
    CHECK(KivDefinition::GetDefs<SnackDef>().empty());
}

TEST_CASE("a load that fails half-way leaves the records of before, and data assets stay through all of it") {
    {
        Cupboard cupboard;
        cupboard.snacks.push_back(Ptr<SnackDef>::Make());
        cupboard.snacks[0]->id = 50;
        cupboard.OnLoaded();
        const auto old = KivDefinition::LoadJSONFile<PicnicFile>(PICNIC);
        try {
            // While this object lives, records loaded from JSON before it are out of sight. If it
            // is destroyed without Keep, they come back.
            DefinitionLoad load;
            CHECK_FALSE(KivDefinition::LookupDefinition<SnackDef>(1));
            KivDefinition::LoadJSONFile<PicnicFile>({{"PicnicFile", R"({"snacks": [{"id": 1}]})"}});
            // The text breaks off inside a record, so this call throws and Keep is not reached.
            // Unwinding destroys load, which also discards the id 1 read by the line before.
            KivDefinition::LoadJSONFile<PicnicFile>({{"PicnicFile", R"({"snacks": [{"id")"}});
            load.Keep();
            FAIL("the broken file was taken");
        } catch (const std::runtime_error& error) {
            CHECK(std::string(error.what()).starts_with("PicnicFile cannot be read: "));
        }
        CHECK(KivDefinition::LookupDefinition<SnackDef>(1) == old->snacks[0]);

        DefinitionLoad load;
        KivDefinition::LoadJSONFile<PicnicFile>({{"PicnicFile", R"({"snacks": [{"id": 4}]})"}});
        load.Keep();
    }
    CHECK_FALSE(KivDefinition::LookupDefinition<SnackDef>(1));
    CHECK(KivDefinition::LookupDefinition<SnackDef>(4));
    // Found although its Cupboard was destroyed at the brace above, so the registry keeps the
    // record alive itself.
    CHECK(KivDefinition::LookupDefinition<SnackDef>(50));
    KivDefinition::StaticCleanup();   // the cupboard is gone
    CHECK(KivDefinition::GetDefs<SnackDef>().empty());
}

TEST_CASE("findings of a check in one text") {
    const KivDataValidationResults nothing({});
    CHECK(nothing.valid);
    CHECK(nothing.title == "Verification Complete");
    CHECK(nothing.message == "");
    const KivDataValidationResults warning({{eKivDataMessageSeverity::Warning, "Dry cake"}});
    // The first line counts all three severities, but just those with findings get a section of
    // their own.
    CHECK(warning.message == "Verification Completed with Minor Issues: Errors[0], Warnings[1], Info[0]\n"
                             "--Warnings--\nDry cake\n\n");
    CHECK_FALSE(KivDataValidationResults({KivDataErrorMessage("No cake")}).valid);
}

TEST_CASE("a definition is registered under its own type, and a list by value is refused") {
    PicnicFile file;
    file.snacks = {Ptr<CakeDef>::Make()};
    file.RebuildDefs();
    // The list is declared for SnackDef, but the object's real type decides where it is
    // registered.
    CHECK(KivDefinition::GetDefs<CakeDef>().at(0) == file.snacks[0]);
    CHECK_FALSE(KivDefinition::LookupDefinition<SnackDef>(0));
    CHECK_THROWS(KivDefinition::ProcessAndAddDefs(Tin{{SnackDef()}}));
    KivDefinition::FlushAllDefs();
}
