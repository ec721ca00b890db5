/*
 * Shows one character's panel: name, level, class, job, the house with its tax mark, and the time
 * left before a pending deletion. SetCharacter fills it from a list record, Tick counts the
 * minutes down, and Render draws the children itself so that the house model fits between
 * background and texts. Load must have succeeded first, as the other methods use the bound
 * children without checking them. The visibility of m_pCancelDelete also serves as the state that
 * ShowsCountdown reports.
 */
#include "procedures/select/UICharSelectName.h"

#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8Chr.h"
#include "net/PacketFields.h"
#include "net/commands/SessionCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "world/characters/ModelFiles.h"
#include "world/characters/RankTexts.h"
#include "world/items/ItemRules.h"

#include <fmt/format.h>

namespace
{

constexpr uint8_t kSelectedAlpha = 255;
constexpr uint8_t kUnselectedAlpha = 153;
constexpr int kMinuteSeconds = 60;
constexpr int kHourMinutes = 60;

constexpr int32_t kLabelStrings[] = {34, 7, 8, 35};
constexpr int32_t kUIStringHours = 403;
constexpr int32_t kUIStringMinutes = 577;
constexpr int32_t kTextTaxDue = 3103;
constexpr int32_t kTextTaxOverdue = 3104;
constexpr int32_t kMessageKeepCharacter = 53224;

constexpr int kHouseClip = 2;
constexpr int kHouseInset = 2;
constexpr float kHouseYaw = 0.725f;
constexpr float kHousePitch = 0.5f;

// Sends the request that keeps the character; the panel itself is not changed here.
void OnCancelDeleteAnswer(uint8_t slot)
{
    Send(Request(Command::ZoneEntry, CharSelectSub::CancelDeletion).U8(slot));
}

}  // namespace

CUICharSelectName::CUICharSelectName() = default;
// Defaulted here, where J8Chr.h is included, so that the CJ8Chr held by m_pModel can be destroyed.
CUICharSelectName::~CUICharSelectName() = default;

void CUICharSelectName::Release()
{
    m_pModel.reset();
    m_bySlot = 0;
    m_iDeleteMinutes = 0;
    CJ8UIBase::Release();
}

bool CUICharSelectName::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUICharSelectName").Optional();
    m_pBack = bind.Image("image_0");
    m_pSelected = bind.Image("image_1");
    m_pTextName = bind.Text("Text_name");
    m_pTextLevel = bind.Text("Text_Naegong");
    m_pTextClass = bind.Text("Text_Class");
    m_pTextJob = bind.Text("Text_Clan");
    m_pTaxMark = bind.Text("string_tax");
    m_pLabels = bind.Texts<std::size(kLabelStrings)>("string_%d");
    for (size_t i = 0; i < m_pLabels.size(); ++i)
        m_pLabels[i]->SetString(GetUIString(kLabelStrings[i]));

    m_pCancelDelete = bind.Image("Image_delete_cancel").On(UIMessage::ImageLeftPress, [this] {
        // The slot is copied when the image is pressed, so the answer still concerns that
        // character if the panel is filled anew while the question is open.
        AskYesNo(*this, kMessageKeepCharacter, {}, [slot = m_bySlot] { OnCancelDeleteAnswer(slot); });
    });
    m_pCancelDelete->SetClickable(true);
    SetSelected(false);
    return true;
}

void CUICharSelectName::SetCharacter(const CharSelectInfo& character)
{
    const std::string& className = GetTableString(ClassReqToTextId(character.byClass));
    m_bySlot = character.bySlot;
    m_pTextName->SetString(character.szName);
    m_pTextClass->SetString(className);
    m_pTextLevel->SetString(FormatLevelText(character.iLevel));

    // The shape-shifters have no jobs to name.
    const bool showsClass = IsClassLine4(character.byClass) && !className.empty();
    m_pTextJob->SetString(showsClass ? className : CMsgMgr::GetClassName(character.byJob));

    // A character with job 0 gets no countdown, even with seconds left.
    const bool countsDown = character.byJob != 0 && character.IsBeingDeleted();
    m_pCancelDelete->SetVisible(countsDown);
    // Whole minutes, rounded down: 7265 seconds give 121. Below 60 seconds it is 0, yet the image
    // stays visible.
    m_iDeleteMinutes = countsDown ? character.iDeleteSeconds / kMinuteSeconds : 0;
    m_fMinuteTimer = kMinuteSeconds;
    ShowMinutesLeft();

    SetHouse(g_pTableMgr->houses.Find(character.iHouseNpc));
    // Has to follow SetHouse, which decides whether there is a model. Without one the state counts
    // as Paid and the mark is hidden.
    ShowTaxMark(m_pModel ? character.byTaxState : CharSelectInfo::TaxState::Paid);
}

void CUICharSelectName::SetSelected(bool selected)
{
    m_pBack->SetAlpha(selected ? kSelectedAlpha : kUnselectedAlpha);
    m_pSelected->SetVisible(selected);
}

bool CUICharSelectName::ShowsCountdown() const
{
    return m_pCancelDelete->IsVisible();
}

void CUICharSelectName::Tick()
{
    // At 0 the count stops, but the image stays visible, so ShowsCountdown remains true until
    // SetCharacter runs again.
    if (m_iDeleteMinutes <= 0)
        return;

    m_fMinuteTimer -= g_fFrameTime;
    if (m_fMinuteTimer < 0)
    {
        m_fMinuteTimer = kMinuteSeconds;
        --m_iDeleteMinutes;
        ShowMinutesLeft();
    }
}

void CUICharSelectName::ShowMinutesLeft()
{
    std::string text = fmt::format("{} {}", m_iDeleteMinutes % kHourMinutes, GetUIString(kUIStringMinutes));
    // Hours are put in front only if there are some: 121 minutes show as 2 hours and 1 minute, 45
    // as minutes alone.
    if (const int hours = m_iDeleteMinutes / kHourMinutes)
        text = fmt::format("{} {} {}", hours, GetUIString(kUIStringHours), text);
    m_pCancelDelete->SetTooltipText(text);
}

void CUICharSelectName::SetHouse(const HouseTableRow* house)
{
    // Dropped first, so that a character without a house, or with one whose model can't be had,
    // doesn't keep the previous character's.
    m_pModel.reset();
    const auto cached = house ? g_ChrResManager.GetOrLoad(house->modelFile) : ResourceRef<CJ8Chr>();
    if (!cached)
        return;

    m_pModel = std::make_unique<CJ8Chr>();
    // The panel gets its own CJ8Chr, so the part and animation set below are not set on the cached
    // one.
    cached->CopyTo(*m_pModel);
    if (IsPartFile(house->partFile))
    {
        m_pModel->PartAlloc(1);
        m_pModel->PartSet(0, house->partFile);
    }
    m_pModel->SetAnimation(kHouseClip);
    m_pModel->UpdateJoints();
}

void CUICharSelectName::ShowTaxMark(CharSelectInfo::TaxState state)
{
    const bool overdue = state == CharSelectInfo::TaxState::Overdue;
    // The state comes from the wire as a bare byte; a value outside the enum hides the mark just
    // as Paid does.
    m_pTaxMark->SetVisible(overdue || state == CharSelectInfo::TaxState::Due);
    m_pTaxMark->SetString(overdue ? "!!" : "!");
    m_pTaxMark->SetTooltipText(GetTableString(overdue ? kTextTaxOverdue : kTextTaxDue));
}

void CUICharSelectName::Render()
{
    if (!IsVisible())
        return;

    // The order of drawing decides what covers what: the background first, then the house with its
    // mark, then texts and labels, and the cancel image on top.
    RenderChild(*m_pBack);
    RenderChild(*m_pSelected);
    if (m_pModel)
    {
        RenderHouse();
        RenderChild(*m_pTaxMark);
    }
    for (CJ8UIString* text : {m_pTextName, m_pTextLevel, m_pTextClass, m_pTextJob})
        RenderChild(*text);
    for (CJ8UIString* label : m_pLabels)
        RenderChild(*label);
    RenderChild(*m_pCancelDelete);
}

// Seen from above and aside, from as far as makes it fit.
void CUICharSelectName::RenderHouse()
{
    const Rect& panel = GetRegion();
    const Rect area{panel.left + kHouseInset, panel.top + kHouseInset, panel.right - kHouseInset,
                    panel.bottom - kHouseInset};
    // Also keeps the division by the area's height below from meeting a zero.
    if (area.IsEmpty())
        return;

    const BoundingBox box = m_pModel->GetBox().Transformed(m_pModel->GetMatrix());
    // Turned by the negative angles, the box lies as the viewer sees it, so its x and y extents
    // are the width and height that have to fit.
    const BoundingBox seen = box.Transformed(Matrix44::RotationXYZ({-kHousePitch, -kHouseYaw, 0}));
    const Vector3 extent = seen.max - seen.min;
    const int aspect = area.Width() / area.Height();
    const float size = extent.x >= extent.y * static_cast<float>(aspect) ? extent.x : extent.y;

    m_pModel->RenderInRect({
        .area = area,
        .target = box.Center(),
        .distance = 2 * size,
        .fovDivisor = std::atan(0.25f) / 2,
        .yaw = kHouseYaw,
        .pitch = kHousePitch,
    });
}
