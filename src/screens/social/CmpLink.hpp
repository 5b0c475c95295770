#pragma once
#include "ui/KivCmp.hpp"

class BoxCollider2D;
class Grid;
class KivButton;
class KivLabel;
struct KivLink;

// A line that opens a web page.
class CmpLink : public KivCmp {
public:
    static Ref<CmpLink> Spawn(const Ref<Transform>& parent);
    void SetContent(const KivLink& link);

private:
    Ref<KivLabel> Address_KivLabel;
    Ref<KivButton> Address_KivButton;
    Ref<BoxCollider2D> Address_BoxCollider2D;
};

// The links of a piece of news, one below the other.
struct KivLinks {
    std::vector<Ref<CmpLink>> cmpLinks;
    Bounds bounds;   // in the world

    void Init(const Ref<Grid>& grid, const std::vector<KivLink>& links);
};
