// A page of the hub with a scrolling list, and a popup over it that borrows one of its rows by way of the pool.
#include "devtools/SamplePage.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/ScrollView.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/UIInnerScreen.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupWindow.hpp"

constexpr int ROWS = 12;

// The row that page and popup have in common. Spawn sets place, text and click each time, so a row
// from the pool keeps nothing of these from its last use.
class CmpSampleRow : public KivCmp {
public:
    static Ref<CmpSampleRow> Spawn(const Ref<Transform>& parent, int index, std::function<void()> onClick) {
        const auto row = ObjFromPrefab<CmpSampleRow>(parent);
        row->transform->SetLocalPosition(Vec3(0));
        // The index counts from 0 and the label from 1: index 4 reads "Row 5".
        row->RowLabel_Label->SetText("Row " + std::to_string(index + 1));
        row->RowButton_KivButton->clickCallback = std::move(onClick);
        return row;
    }

private:
    Ref<KivButton> RowButton_KivButton;
    Ref<Label> RowLabel_Label;
};
KV_RECORD(CmpSampleRow, KivCmp, RowButton_KivButton, RowLabel_Label)

struct PopupSampleContent {
    int index = 0;
    std::function<void()> onClosed;
};
// The callback is left out of the record, which lists just the index.
KV_RECORD(PopupSampleContent, void, index)

class PopupSample : public PopupWindow {
public:
    void SetContent(const UIContent& given) override { content = given.As<PopupSampleContent>(); }
    // Reads the content, so SetContent has to come first. A click on the borrowed row tries to
    // close the popup.
    void Init() override {
        PopupWindow::Init();
        row = CmpSampleRow::Spawn(RowContainer_Transform, content->index, [this] { TryClose(); });
    }
    // Empties the field before the row is destroyed, so that the popup doesn't hold on to a row it
    // has given up.
    void Cleanup() override { std::exchange(row, {})->Destroy(); }
    // Called without a check, so whoever opens this popup has to set onClosed.
    void OnClosed() override { content->onClosed(); }

private:
    Ref<Transform> RowContainer_Transform;
    Ref<CmpSampleRow> row;
    Ptr<PopupSampleContent> content;
};
KV_RECORD(PopupSample, PopupWindow, RowContainer_Transform)

class InnerScreenSample : public UIInnerScreen {
public:
    eMainSelectionType ScreenType() const override { return eMainSelectionType::Team; }
    void Init(bool initialInit) override {
        initialized = true;
        // The initial call makes no rows; they come with a later call and go again in OnLeft. As
        // rows are appended, a second call without OnLeft in between would double them.
        if (initialInit) return;
        for (int i = 0; i < ROWS; ++i) rows.push_back(SpawnRow(i));
        // The order matters: the grid places the rows, the bounds are measured from those places,
        // and the scroll position is reset within the bounds.
        Rows_Grid->Reposition();
        List_ScrollView->UpdateBounds();
        List_ScrollView->ResetPosition();
    }
    void OnLeft() override { KivCmp::CleanupKivCmpList(rows); }

private:
    Ref<CmpSampleRow> SpawnRow(int index) {
        return CmpSampleRow::Spawn(Rows_Grid->transform, index, [this, index] { Lend(index); });
    }
    // Gives up the clicked row while the popup shows one with the same index, and puts a new one
    // in its slot when the popup closes.
    void Lend(int index) {
        auto& row = rows[size_t(index)];
        // The place is read now, as the slot is empty from the exchange on. The slot itself is
        // held by reference until the popup closes, so the vector mustn't change its size in the
        // meantime.
        const auto takeBack = [this, index, &row, place = row->transform->LocalPosition()] {
            row = SpawnRow(index);
            // Spawn puts the row at the grid's origin. Setting the old place saves laying out the
            // grid again, which leaves the other rows where they are.
            row->transform->SetLocalPosition(place);
        };
        const auto lent = std::exchange(row, {});
        KivUI::Queue<PopupSample>(PopupSampleContent{index, takeBack});
        lent->Destroy();
    }

    Ref<ScrollView> List_ScrollView;
    Ref<Grid> Rows_Grid;
    std::vector<Ref<CmpSampleRow>> rows;
};
KV_RECORD(InnerScreenSample, UIInnerScreen, List_ScrollView, Rows_Grid)

void InstallSamplePage() {
    // ScreenMain has to exist by now, as the page is handed to its instance like an inner screen
    // that has been loaded.
    const auto page = Assets::Load<Template>("UI/Kit/InnerScreenSample")->Instantiate(KivUI::uiCameraT);
    ScreenMain::instance->OnInnerScreenLoaded(page->GetComponent<UIInnerScreen>());
    // Set before scrolling is enabled, so that the setting is already in place for that call.
    GameDefinition().useInnerScreenScrolling = true;
    ScreenMain::instance->EnableScrolling(true);
}
