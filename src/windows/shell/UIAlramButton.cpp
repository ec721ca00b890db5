#include "windows/shell/UIAlramButton.h"

#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "windows/community/UIPost.h"
#include "windows/crafting/UISynthesisDataView.h"
#include "windows/events/UIChamhap.h"
#include "windows/events/UIEventProgress.h"
#include "windows/events/UIHouse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/maps/UIMap.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/quest/UISurvey.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/Mailbox.h"
#include "world/player/MyPlayer.h"

namespace
{
// The first seven lie around the map; any more go in a column on its left.
constexpr Point kPlaces[] = {{-26, 30}, {-31, 65}, {-21, 100}, {4, 131},   {114, 131}, {139, 100},
                             {149, 65}, {-60, 30}, {-60, 65},  {-60, 100}, {-60, 131}};

constexpr float kBlinkOnSeconds = 1;
constexpr float kBlinkSeconds = 1.5f;
constexpr uint8_t kOpaque = 255;

std::string_view TooltipOf(AlarmKind kind)
{
    constexpr int32_t kTextMail = 93, kTextMessenger = 94, kTextMixGame = 461, kTextMission = 719,
                      kTextStatistics = 937;
    constexpr int32_t kTableTextSurvey = 3026, kTableTextEvents = 3108;
    switch (kind)
    {
    case AlarmKind::Mail:
    case AlarmKind::MailList: return GetUIString(kTextMail);
    case AlarmKind::Messenger: return GetUIString(kTextMessenger);
    case AlarmKind::MixGame: return GetUIString(kTextMixGame);
    case AlarmKind::Survey: return GetTableString(kTableTextSurvey);
    case AlarmKind::DungeonMission: return GetUIString(kTextMission);
    case AlarmKind::PlayStatistics: return GetUIString(kTextStatistics);
    case AlarmKind::Events: return GetTableString(kTableTextEvents);
    default: return {};
    }
}

// It may have been open already, behind another window, or belong to the head-up display.
void ShowInFront(CJ8UIBase& window)
{
    window.SetLayer(kWindowLayer);
    window.SetVisible(true);
    g_pJ8UIManager->Raise(window);
}

}  // namespace

void CUIAlramButton::Release()
{
    m_alarms = {};
    m_row.clear();
    CJ8UIBase::Release();
}

bool CUIAlramButton::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const auto images = ChildBinder(*this, "CUIAlramButton").Images<kKindCount>("Image_%d").Hide();
    for (size_t i = 0; i < kKindCount; ++i)
    {
        images[i]->SetTooltipText(TooltipOf(static_cast<AlarmKind>(i)));
        m_alarms[i].image = images[i]->GetParent() == this ? images[i] : nullptr;
    }
    for (const AlarmKind kind : m_row)
        ShowIcon(kind, true);
    if (HasAlarm(AlarmKind::MailList))
        ShowMailOrList();
    return true;
}

Point CUIAlramButton::GetOffset() const
{
    return kPlaces[0];
}

void CUIAlramButton::SetAlarm(AlarmKind kind, bool show)
{
    if (show)
        SetVisible(true);
    if (!At(kind).image)
        return;

    if (show)
        Raise(kind);
    else
        Clear(kind);
}

void CUIAlramButton::Raise(AlarmKind kind)
{
    const bool isNew = !HasAlarm(kind);
    if (isNew)
    {
        m_row.push_back(kind);
        At(kind).image->SetAlpha(kOpaque);
        ShowIcon(kind, true);
    }
    if (kind == AlarmKind::MailList)
        ShowMailOrList();
    if (kind == AlarmKind::Mail || kind == AlarmKind::MailList || (isNew && kind != AlarmKind::House))
        At(kind).blink.Start();
}

void CUIAlramButton::Clear(AlarmKind kind)
{
    if (kind == AlarmKind::Mail || (kind == AlarmKind::MailList && g_Mailbox.IsEmpty()))
        ShowMailOrList();
    else if (kind == AlarmKind::PlayStatistics || kind == AlarmKind::Events)
        ShowIcon(kind, true);
    else if (kind != AlarmKind::MailList && HasAlarm(kind, true))
        ShowIcon(kind, false);
    else
        return;
    SetBlink(kind, false);
}

// They lie in one place.
void CUIAlramButton::ShowMailOrList()
{
    const bool list = HasAlarm(AlarmKind::MailList) && !g_Mailbox.IsEmpty();
    ShowIcon(AlarmKind::MailList, list);
    ShowIcon(AlarmKind::Mail, !list);
}

void CUIAlramButton::ShowIcon(AlarmKind kind, bool show)
{
    if (CJ8UIBase* image = At(kind).image)
        image->SetVisible(show);
}

void CUIAlramButton::PlaceAroundMap()
{
    const Point anchor = g_pUIHandler->GetUIMap()->GetMapImagePos();
    for (size_t place = 0; place < m_row.size(); ++place)
        At(m_row[place]).image->SetPos(anchor + kPlaces[place]);

    if (const CJ8UIBase* mail = At(AlarmKind::Mail).image; mail && HasAlarm(AlarmKind::MailList))
        At(AlarmKind::MailList).image->SetPos(mail->GetPos());
}

void CUIAlramButton::SetBlink(AlarmKind kind, bool on)
{
    Alarm& alarm = At(kind);
    if (!alarm.image)
        return;

    if (!on)
    {
        alarm.blink.Stop();
        alarm.image->SetAlpha(kOpaque);
    }
    else if (!alarm.blink.IsRunning())
        alarm.blink.Start();
}

bool CUIAlramButton::HasAlarm(AlarmKind kind, bool remove)
{
    return remove ? std::erase(m_row, kind) > 0 : std::ranges::count(m_row, kind) > 0;
}

void CUIAlramButton::ShowMailIcon()
{
    SetAlarm(AlarmKind::Mail, true);
    SetBlink(AlarmKind::Mail, false);
}

void CUIAlramButton::OnMailArrived()
{
    if (!g_pUIHandler->IsAnyVisible<CUIPost, CUIPostSub>())
        SetAlarm(AlarmKind::Mail, true);
}

// The alarm goes out when the box opens.
void CUIAlramButton::OnMailClicked()
{
    if (g_AutoHunt.running)
        Refuse(kMessageNotWhileAutoHunting);
    else if (g_pUIHandler->IsAnyVisible<CUIPost, CUIPostSub>())
        g_pUIHandler->HideExisting<CUIPost, CUIPostSub>();
    else
        g_pUIHandler->GetUIPost()->Open();
}

// The alarm goes out when the window opens.
void CUIAlramButton::OpenMixGame()
{
    if (g_pMyPlayer->IsDyingOrDead())
        return;
    if (CUIChamhap::HasRoomForPrize())
        return g_pUIHandler->GetUIChamhap()->AskMode();
    g_pUIHandler->HideExisting<CUIChamhap>();
    Refuse(kMessageBagTooFull);
}

void CUIAlramButton::OnAlarmClicked(AlarmKind kind)
{
    CUIHandler& ui = *g_pUIHandler;
    switch (kind)
    {
    case AlarmKind::Mail:
    case AlarmKind::MailList: return OnMailClicked();
    case AlarmKind::Messenger: ui.GetUIMessanger()->ShowFriendRequest(); break;
    case AlarmKind::MixGame: return OpenMixGame();
    case AlarmKind::WarNotice:
        if (!ui.IsAnyVisible<CUIZazaWarNotice>())
            SendCommand(Request(Command::WarNotice));
        break;
    case AlarmKind::Survey:
        ui.GetUISurvey()->SetMode(CUISurvey::Mode::Question);
        ShowInFront(*ui.GetUISurvey());
        break;
    case AlarmKind::DungeonMission: ShowInFront(*ui.GetUIDunGeonMission()); break;
    case AlarmKind::PlayStatistics: ShowInFront(*ui.GetUISynthesisDataView()); break;
    case AlarmKind::House: ui.GetUIHouse()->ShowOwnHouse(); return ShowInFront(*ui.GetUIHouse());
    case AlarmKind::Events:
        ShowInFront(*ui.GetUIEventProgress());
        ui.GetUIEventProgress()->UpdateAlarm();
        break;
    default: return;
    }

    SetAlarm(kind, false);
    if (m_row.empty())
        SetVisible(false);
}

MouseResult CUIAlramButton::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    for (size_t i = 0; i < kKindCount; ++i)
    {
        const CJ8UIBase* image = m_alarms[i].image;
        if (!image || !image->IsVisible() || !image->IsIn(point))
            continue;
        if (!(flags & mouse::kLeftPress))
            return CJ8UIBase::MouseProc(flags, point, previous);
        // A double click opens the mail, and does not close it again.
        if (!g_pLocalInput->IsSecondPress())
            OnAlarmClicked(static_cast<AlarmKind>(i));
        return kMouseTaken;
    }
    return kMouseIgnored;
}

void CUIAlramButton::ShowBlink(Alarm& alarm)
{
    if (!alarm.image || !alarm.image->IsVisible())
        alarm.blink.Stop();
    if (alarm.blink.IsRunning())
        alarm.image->SetAlpha(alarm.blink.IsLit(kBlinkOnSeconds, kBlinkSeconds) ? kOpaque : 0);
}

void CUIAlramButton::Tick()
{
    if (!IsVisible())
        return;

    PlaceAroundMap();
    for (Alarm& alarm : m_alarms)
        if (&alarm != &At(AlarmKind::WarNotice) && &alarm != &At(AlarmKind::PlayStatistics))
            ShowBlink(alarm);
    CJ8UIBase::Tick();
}
