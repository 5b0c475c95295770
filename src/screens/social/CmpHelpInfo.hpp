#pragma once
#include "ui/KivCmp.hpp"

class KivButton;

// The ways to help, as the last page of the box on Home.
class CmpHelpInfo : public KivCmp {
public:
    static Ref<CmpHelpInfo> Spawn(const Ref<Transform>& parent);
    void SetContent();

private:
    Ref<KivButton> MailButton_KivButton, ForumButton_KivButton, ChatButton_KivButton;
};
