#include "windows/items/UIItemPopup.h"

#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "settings/Scramble.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemLock.h"
#include "windows/shell/CommonTexts.h"

namespace
{
constexpr int kMaxPasswordLength = 8;

constexpr int32_t kTextNewPassword = 339;
constexpr int32_t kTextPassword = 340;
constexpr int32_t kTextTitle = 1079;
constexpr int32_t kTextsOfChange[] = {1083, 1084, 1085};

constexpr int32_t kMessageBadPassword = 30039;

bool IsLetterOrDigit(char c)
{
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

// Passwords that exist already are not held against this.
bool CheckNewPassword(const std::string& password, const std::string& repeated)
{
    if (password.empty() || repeated.empty() || !std::ranges::all_of(password, IsLetterOrDigit))
        return Refuse(kMessageBadPassword);
    return password == repeated || Refuse(kMessagePasswordsDiffer);
}

bool CheckPassword(const std::string& password)
{
    return !password.empty() || Refuse(kMessageBadPassword);
}
}  // namespace

CUIItemPopup::CUIItemPopup(const CUIItemLock& lock) : CJ8UIBase(Escape::Closes), m_lock(lock) {}

bool CUIItemPopup::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemPopup");
    m_fields = bind.GetAll<CJ8UIEdit, kFieldCount>("Edit_Pass_%d")
                   .On(UIMessage::EditEnter, [this](int) { Confirm(); })
                   .On(UIMessage::EditTab, [this](int field) { FocusAfter(field); });
    for (CJ8UIEdit* field : m_fields)
        field->SetMaxLength(kMaxPasswordLength);
    m_frames = bind.Images<kFieldCount>("EditBox_%d");
    m_labels = bind.Texts<5>("String_%d", 1);
    m_background = bind.Images<3>("Image_%d");
    bind.Text("String_0").Caption(GetUIString(kTextTitle));

    const auto hide = [this] { SetVisible(false); };
    m_ok = bind.Button("Button_0").Caption(GetUIString(kTextOk)).OnClick([this] { Confirm(); });
    m_cancel = bind.Button("Button_1").Caption(GetUIString(kTextCancel)).OnClick(hide);
    bind.Button("Button_2").OnClick(hide);
    HideRows();
    return true;
}

void CUIItemPopup::Open(ItemLockTask task)
{
    m_task = task;
    m_labels[0]->SetString(GetUIString(kTextNewPassword));
    m_labels[1]->SetString(GetUIString(kTextPassword));
    if (task == ItemLockTask::Change)
        for (size_t i = 0; i < std::size(kTextsOfChange); ++i)
            m_labels[i]->SetString(GetUIString(kTextsOfChange[i]));
    SetVisible(true);
}

void CUIItemPopup::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
    {
        SetParent(GetParent());  // in front of the icons that have come since
        return Arrange();
    }
    for (CJ8UIEdit* field : m_fields)
    {
        field->SetString("");
        field->KillFocus();
    }
}

// ---- The rows: a label, a field and its frame each

void CUIItemPopup::HideRows()
{
    for (CJ8UIString* label : m_labels)
        label->SetVisible(false);
    for (size_t i = 0; i < kFieldCount; ++i)
    {
        m_fields[i]->SetVisible(false);
        m_frames[i]->SetVisible(false);
    }
}

void CUIItemPopup::ShowRow(size_t row, std::optional<int> labelTop, std::optional<int> fieldTop)
{
    const auto show = [](CJ8UIBase& part, std::optional<int> top) {
        part.SetPos(part.GetPos().x, top.value_or(part.GetPos().y));
        part.SetVisible(true);
    };
    show(*m_labels[row], labelTop);
    show(*m_frames[row], fieldTop);
    show(*m_fields[row], fieldTop);
}

void CUIItemPopup::FrameRows(int top, int bottom)
{
    const auto [upper, middle, lower] = m_background;
    const int x = middle->GetPos().x;
    upper->SetPos(x, top);
    lower->SetPos(x, bottom);
    middle->SetPos(x, top + upper->GetHeight());
    middle->SetSize(middle->GetWidth(), bottom - top - lower->GetHeight());
}

// The buttons' tops stand for the first and the second row.
void CUIItemPopup::Arrange()
{
    constexpr int kMargin = 5;
    const int first = m_ok->GetPos().y + kMargin;
    const int second = m_cancel->GetPos().y + kMargin;

    HideRows();
    switch (m_task)
    {
    case ItemLockTask::Choose:
        ShowRow(0, first, first);
        ShowRow(1, second, second);
        FrameRows(first - 10, second + 25);
        break;
    case ItemLockTask::Apply:
    case ItemLockTask::Clear:
        ShowRow(1, second - 18, second - 19);
        FrameRows(second - 25, second);
        break;
    case ItemLockTask::Change:
        ShowRow(0, first - 8, first - 8);
        ShowRow(1, second - 15, second - 15);
        ShowRow(2);
        m_labels[3]->SetVisible(true);
        FrameRows(first - 15, second + 33);
        break;
    }
    m_fields[m_fields[0]->IsVisible() ? 0 : 1]->SetFocus();
}

void CUIItemPopup::FocusAfter(int field)
{
    auto next = static_cast<size_t>(field);
    do
        next = (next + 1) % kFieldCount;
    while (!m_fields[next]->IsVisible());
    m_fields[next]->SetFocus();
}

// ---- Sending

const std::string& CUIItemPopup::Typed(size_t field) const
{
    return m_fields[field]->GetString();
}

void CUIItemPopup::Confirm()
{
    if (SendFor(m_task))
        SetVisible(false);
}

bool CUIItemPopup::SendFor(ItemLockTask task) const
{
    switch (task)
    {
    case ItemLockTask::Choose:
        if (!CheckNewPassword(Typed(0), Typed(1)))
            return false;
        SendItems(true, Typed(0));
        break;
    case ItemLockTask::Apply:
        if (!CheckPassword(Typed(1)))
            return false;
        SendItems(false, Typed(1));
        break;
    case ItemLockTask::Change:
        if (!CheckPassword(Typed(0)) || !CheckNewPassword(Typed(1), Typed(2)))
            return false;
        Send(Request(Command::InvenLock, InvenLockSub::ChangePassword)
                 .Text8(ScrambleString(Typed(0)))
                 .Text8(ScrambleString(Typed(1))));
        break;
    case ItemLockTask::Clear:
        if (!CheckPassword(Typed(1)))
            return false;
        Send(Request(Command::InvenLock, InvenLockSub::ClearPassword).Text8(ScrambleString(Typed(1))));
        break;
    }
    return true;
}

void CUIItemPopup::SendItems(bool isNewPassword, const std::string& password) const
{
    const std::string scrambled = ScrambleString(password);
    const std::vector<uint16_t> locked = m_lock.GetSlotsToLock();
    const std::vector<uint16_t> released = m_lock.GetSlotsToRelease();
    if (!locked.empty())
        Send(Request(Command::InvenLock, InvenLockSub::LockItems)
                 .U8(!isNewPassword)
                 .U8(locked.size())
                 .Array(locked)
                 .Text8(scrambled));
    if (!released.empty())
        Send(Request(Command::InvenLock, InvenLockSub::ReleaseItems)
                 .U8(released.size())
                 .Array(released)
                 .Text8(scrambled));
}
