#pragma once

#include "ui/J8UIBase.h"

#include <string>

class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIImage;
class CUIMessanger;

// Asks for the name of a new group, or for a new name of an old one.
class CUIMSNRegroupName : public CJ8UIBase
{
public:
    explicit CUIMSNRegroupName(CUIMessanger& messenger) : m_messenger(messenger) {}

    void Setup(bool newGroup, std::string_view name);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    // False when the dialog stays open.
    bool Confirm();

    CUIMessanger& m_messenger;
    bool m_newGroup = true;
    std::string m_oldName;

    CJ8UIImage* m_newTitle = nullptr;
    CJ8UIImage* m_renameTitle = nullptr;
    CJ8UIButton* m_ok = nullptr;
    CJ8UIEdit* m_name = nullptr;
};
