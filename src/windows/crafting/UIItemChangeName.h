#pragma once

#include "windows/crafting/RenameWnd.h"

enum class RenameSub : uint8_t;

// Gives the player's character or guild a new name. The server says first whether it is free.
class CUIItemChangeName : public RenameWnd
{
public:
    enum class Mode : uint8_t
    {
        Character = 0,
        Guild = 1,
    };

    // With the rename item that is used.
    void Open(Mode mode, int32_t itemId);
    void OnNameIsFree();

    bool Load(LoadContext& file) override;

private:
    std::string GetOldName() const override;
    Question GetQuestion() const override;
    int32_t GetRefusal() const override;
    void OnNameTyped() override;
    void OnConfirmed() override;
    void OnCancel() override;

    void Ask(RenameSub sub);

    CJ8UIString* m_title = nullptr;
    Mode m_mode = Mode::Character;
    int32_t m_itemId = 0;
    std::string m_checkedName;
};
