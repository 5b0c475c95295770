/*
 * Declares the gallery with its scene references, and the small adapter through which the list
 * reaches the transform of a row.
 */
#pragma once
#include "ui/KivHotGrid.hpp"

class KivCenterOnChild;
class Label;

// A long list with few rows, and pages that turn, for UI/Kit/Lists.
class ListGallery : public Component {
public:
    Ref<KivHotGrid> list;
    Ref<KivCenterOnChild> pages;
    Ref<SceneObject> row, firstPage;
    Ref<Label> listNote, pageNote;

    void OnStarted() override;
    void Update() override;

private:
    struct Row : ISvItem {
        Ref<Transform> transform;
        Ref<Transform> SvTrans() const override { return transform; }
        // Nothing to undo, as ShowEntry writes both the text and the sprite anew.
        void SvReset() override {}
    };
    ISvItem* AddRow(const Ref<SceneObject>& made);
    void ShowEntry(ISvItem& entry);

    std::vector<std::unique_ptr<Row>> rows;
};
