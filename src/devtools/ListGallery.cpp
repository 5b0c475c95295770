/*
 * Shows a list of 500 entries by way of a few reused rows, and next to it five pages to turn. The
 * list asks AddRow for rows and ShowEntry to fill them; Update ticks the list and writes down
 * where both stand.
 */
#include "devtools/ListGallery.hpp"
#include "core/Formatted.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivCenterOnChild.hpp"

KV_RECORD(ListGallery, Component, list, pages, row, firstPage, listNote, pageNote)

constexpr int ENTRIES = 500, PAGES = 5;

static void Write(const Ref<SceneObject>& object, const std::string& text) {
    object->GetComponentInChildren<Label>()->SetText(text);
}

void ListGallery::OnStarted() {
    const auto view = list->object->GetComponentInParent<ScrollView>();
    // Starts with the row from the scene, and further ones are copies of it under the same parent.
    // Both callbacks fill the whole row, so a reused one keeps nothing of its former entry.
    list->Initialize(
        {AddRow(row)}, ENTRIES, view, view->OwnPanel(), [this](ISvItem& i) { ShowEntry(i); },
        [this](ISvItem& i) { ShowEntry(i); }, [this] { return AddRow(row->Copy(row->transform->Parent())); });
    view->onStoppedMoving = [list = list] { list->CenterOnItem(list->GetHotItem()); };
    list->Tick();
    list->CenterOnFirst();
    Write(firstPage, "Page 1");
    // Page 1 is the original, so the copies start at 2.
    for (int i = 2; i <= PAGES; ++i) Write(firstPage->Copy(pages->transform), Formatted("Page {0}", i));
    // The grid places the copies first, as centering goes by where the pages are.
    pages->object->GetComponent<Grid>()->Reposition();
    pages->InstaCenterOn(firstPage->transform);
}

ISvItem* ListGallery::AddRow(const Ref<SceneObject>& made) {
    // The list keeps plain pointers to the rows. Holding them by unique_ptr keeps their addresses
    // when the vector grows.
    rows.push_back(std::make_unique<Row>());
    rows.back()->transform = made->transform;
    return rows.back().get();
}

void ListGallery::ShowEntry(ISvItem& entry) {
    const auto& object = entry.SvTrans()->object;
    Write(object, Formatted("Entry {0}", entry.SvIndex + 1));
    object->GetComponent<Sprite>()->SetSprite(entry.SvHot ? "Plaque" : "ListRow");
}

void ListGallery::Update() {
    list->Tick();
    const ISvItem* hot = list->GetHotItem();
    // Without a hot item it reads 0, as entries are shown counting from 1.
    listNote->SetText(Formatted("{0} of {1}, {2} rows", hot ? hot->SvIndex + 1 : 0, ENTRIES, rows.size()));
    if (const auto page = pages->centeredObject())
        pageNote->SetText(page->GetComponentInChildren<Label>()->GetText());
}
