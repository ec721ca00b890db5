/*
 * Shows a house or a piece of furniture as a turned model with its texts, and sends the owner's
 * requests about removal, tax and visitors. OpenFor and ShowHouse fill the window from an entity,
 * ShowOwnHouse from g_OwnHouse. What is shown is identified by m_kind, m_houseId, m_tableId and
 * m_sid, which the setters and requests read, so they must be set before those run. Tick compares
 * g_OwnHouse with the copy in m_own and brings the window up to date when they differ.
 */
#include "windows/events/UIHouse.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8Chr.h"
#include "input/LocalInput.h"
#include "net/PacketFields.h"
#include "net/commands/HouseCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/chat/ChatMgr.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/House.h"
#include "world/characters/CharacterRef.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/ModelFiles.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int kModelClip = 2;

constexpr int32_t kTextAllow = 1050;
constexpr int32_t kTextPayTax = 1051;
constexpr int32_t kTextRemove = 1052;
constexpr int32_t kTableTextRest = 3100;
constexpr int32_t kTableTextTimes[] = {3101, 3102};  // of a house and of furniture
constexpr int32_t kTableTextTaxes[] = {3103, 3104};
constexpr int32_t kTableTextOwnRest = 3106;
constexpr int32_t kMessageAskTax = 53121;
constexpr int32_t kMessagesAskRemove[] = {53122, 53124, 53123};  // by the kind of what is removed

const HouseTableRow* FindRow(int32_t tableId)
{
    return g_pTableMgr->houses.Find(tableId);
}

template <class... Values>
void Trace(fmt::format_string<const Values&...> format, const Values&... values)
{
    g_pUIHandler->GetChatMgr()->TraceSent(fmt::format(format, values...));
}
}  // namespace

CUIHouse::CUIHouse() : CJ8UIBase(Escape::Closes) {}

// Defined here because the header only declares CJ8Chr, and the unique_ptr needs the complete type
// to destroy the model.
CUIHouse::~CUIHouse() = default;

bool CUIHouse::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIHouse");
    m_title = bind.Text("str_title");
    m_name = bind.Text("str_name");
    m_remove =
        bind.Button("Btn_Remove").Caption(GetUIString(kTextRemove)).Hide().OnClick([this] { AskRemove(); });
    m_payTax = bind.Button("Btn_Tax").Caption(GetUIString(kTextPayTax)).OnClick([this] { AskTax(); });
    CJ8UIButton* close = bind.Button("Btn_Close").OnClick([this] { SetVisible(false); });
    m_restImage = bind.Control("img_rest");
    m_rest = bind.Text("str_rest");
    m_restHome = bind.Control("img_resthome").Hide();
    m_tax = bind.Text("str_Tax");
    m_time = bind.Text("str_Time");
    m_allowed = bind.Control("img_allow");
    m_allowed->SetParent(this);
    CJ8UIBase* allowFrame = bind.Control("img_allowBase");
    CJ8UIString* allowLabel = bind.Text("str_allow").Caption(GetUIString(kTextAllow));
    m_background = bind.Control("img_background");

    // This icon lies over the frame to take the presses. It is in neither drawing list, so Render
    // does not draw it.
    CJ8UIIcon& allowSwitch = CreateChild<CJ8UIIcon>();
    allowSwitch.SetRegion(allowFrame->GetRegion());
    Listen(allowSwitch, UIMessage::IconLeftPress, [this] { ToggleAllowed(); });

    const auto frames = bind.Controls<5>("img_bg%d");
    m_behindModel.assign(frames.begin(), frames.end());
    m_behindModel.insert(m_behindModel.end(), {allowFrame, m_background});
    m_inFront = {m_rest,  m_restImage, m_restHome, close,  m_payTax,  m_remove,
                 m_title, m_time,      m_tax,      m_name, m_allowed, allowLabel};
    m_ofHouses = {allowFrame, m_allowed, allowLabel};
    // Starts the window empty. It writes to the controls, so it has to follow the binding.
    ShowHouse(nullptr);
    return true;
}

// ---- What it shows

void CUIHouse::OpenFor(const CHouseEntity* house)
{
    EndQuestions();
    SetVisible(true);
    SetPos(g_pLocalInput->MousePos());
    ShowHouse(house);
}

void CUIHouse::ShowHouse(const CHouseEntity* house)
{
    // Taken at once, so that the next Tick does not treat what is shown now as a change.
    m_own = g_OwnHouse;
    const HouseTableRow* row = house ? house->GetRow() : nullptr;
    // An entity without a table row leaves the former content in place.
    if (house && !row)
        return;

    if (!house)
    {
        m_model.reset();
        m_title->SetString("");
        m_name->SetString("");
        SetAllowed(false);
        m_remove->SetVisible(false);
        m_sid = 0;
        m_houseId = 0;
        SetRest(0, false);
        SetTaxState(0);
        return SetTimeText("");
    }

    m_name->SetString(house->m_strOwnerName);
    // This clears m_sid and the time text and hides the remove button, so all three are set only
    // after it. It also sets m_tableId, which SetTimeText needs for the tooltip.
    ShowNpcModel(row->id);
    m_sid = house->GetSID();
    m_houseId = house->m_iHouseId;
    m_kind = row->kind;
    SetTimeText(house->m_strTimeText);
    SetRest(row->rest, false);
    SetAllowed(house->m_bOpenToVisitors);
    // ShowsOwnHouse reads m_kind and m_houseId, which are therefore set above. Furniture of the
    // own house shows no tax, yet the remove button below asks only for the house id and so
    // appears for it too.
    SetTaxState(ShowsOwnHouse() ? g_OwnHouse.taxWeek : 0);
    m_remove->SetVisible(g_OwnHouse.Is(m_houseId));
}

void CUIHouse::ShowOwnHouse()
{
    EndQuestions();
    m_own = g_OwnHouse;
    m_houseId = g_OwnHouse.id;
    SetAllowed(g_OwnHouse.open);
    m_kind = kHouseKind;
    ShowOwnRest();
    // For a known table row this leaves m_sid at 0, which later tells FollowOwnHouse that the
    // window was filled from g_OwnHouse and not from an entity. It also blanks the time text, so
    // that is set afterwards.
    ShowNpcModel(static_cast<int32_t>(g_OwnHouse.tableId));
    SetTaxState(g_OwnHouse.taxWeek);
    SetTimeText(g_OwnHouse.time);
    m_name->SetString(g_pMyPlayer->GetName());
    SetVisible(true);
}

void CUIHouse::Tick()
{
    CJ8UIBase::Tick();
    if (m_own != g_OwnHouse)
        FollowOwnHouse(std::exchange(m_own, g_OwnHouse));
    // The visitors mark of another's house, or of furniture, follows the entity on each tick. The
    // own house takes it from g_OwnHouse instead.
    if (const auto* house = dynamic_cast<const CHouseEntity*>(FindEntity(m_sid)); house && !ShowsOwnHouse())
        SetAllowed(house->m_bOpenToVisitors);
}

void CUIHouse::FollowOwnHouse(const OwnHouse& former)
{
    const bool isAnother = former.id != g_OwnHouse.id;
    // An open question may name the former house or the former tax, so it is withdrawn when either
    // changes.
    if (isAnother || former.taxWeek != g_OwnHouse.taxWeek)
        EndQuestions();
    // The window still shows the house that was the player's own until now, so it is emptied.
    // Furniture stays.
    if (isAnother && former.Is(m_houseId) && m_kind == kHouseKind)
        return ShowHouse(nullptr);
    if (!ShowsOwnHouse())
        return;
    SetAllowed(g_OwnHouse.open);
    SetTimeText(g_OwnHouse.time);
    SetTaxState(g_OwnHouse.taxWeek);
    // Only a window without an entity shows the player's own rest. With one, the rest comes from
    // the table row and stays.
    if (m_sid == 0)
        ShowOwnRest();
}

bool CUIHouse::ShowsOwnHouse() const
{
    return m_kind == kHouseKind && g_OwnHouse.Is(m_houseId);
}

void CUIHouse::ShowNpcModel(int32_t tableId)
{
    SetTimeText("");
    const HouseTableRow* row = FindRow(tableId);
    // Without a row only the time text has been cleared, and the model, title and ids stay as they
    // were.
    if (!row)
        return;

    m_model = std::make_unique<CJ8Chr>();
    m_model->SetResourceSet(ResourceSet::Kept);
    if (const ResourceRef<CJ8Chr> body = g_ChrResManager.GetOrLoad(row->modelFile, ResourceSet::Kept))
        body->CopyTo(*m_model);
    if (IsPartFile(row->partFile))
    {
        m_model->PartAlloc(1);
        m_model->PartSet(0, row->partFile);
    }
    m_model->SetAnimation(kModelClip);
    m_model->UpdateJoints();
    m_remove->SetVisible(false);
    m_title->SetString(row->name);
    m_tableId = tableId;
    m_sid = 0;
}

void CUIHouse::SetTimeText(const std::string& text)
{
    // The tooltip depends on the row of m_tableId: kind 1 takes text 3101, kind 2 takes 3102, and
    // other kinds clear it.
    m_time->SetString(text);
    if (const HouseTableRow* row = FindRow(m_tableId))
        m_time->SetTooltipText(row->kind == 1 || row->kind == 2
                                   ? GetTableString(kTableTextTimes[row->kind - 1])
                                   : std::string());
}

void CUIHouse::SetAllowed(bool allowed)
{
    m_allowed->SetVisible(allowed);
}

void CUIHouse::SetRest(int value, bool own)
{
    const bool rested = value >= 1;
    m_restImage->SetTooltipText(GetTableString(own ? kTableTextOwnRest : kTableTextRest));
    m_restImage->SetVisible(rested);
    m_rest->SetString(rested ? std::to_string(value) : "");
    // This can only hide the home mark, never show it.
    if (!rested || !own)
        m_restHome->SetVisible(false);
}

void CUIHouse::ShowOwnRest()
{
    // Has to come before SetRest, which hides the mark again when there is no rest left.
    UpdateRestHome();
    SetRest(g_OwnHouse.rest[0], true);
}

void CUIHouse::UpdateRestHome()
{
    m_restHome->SetVisible(IsAtHome());
}

void CUIHouse::SetTaxState(int taxState)
{
    // State 1 gives "!" with text 3103 and state 2 gives "!!" with 3104. Any other value hides
    // both the mark and the pay button.
    const bool due = taxState == 1 || taxState == 2;
    m_tax->SetString(due ? std::string(static_cast<size_t>(taxState), '!') : "");
    if (due)
        m_tax->SetTooltipText(GetTableString(kTableTextTaxes[taxState - 1]));
    m_tax->SetVisible(due);
    m_payTax->SetVisible(due);
}

// ---- What the owner may do

void CUIHouse::AskRemove()
{
    const HouseTableRow* row = FindRow(m_tableId);
    const CLifeEntity* house = FindEntity(m_sid);
    // The kind serves as an index below, less one, so it must lie within 1 to 3. Kind 2, for
    // example, asks with message 53124.
    if (!house || !row || row->kind < 1 || row->kind > int32_t{std::size(kMessagesAskRemove)})
        return;
    // The sid and kind are kept from the moment of asking, since the window may show something
    // else by the time of the answer. Nothing is sent if the entity is gone by then.
    const auto remove = [this, asked = CharacterRef(*house), sid = m_sid, kind = row->kind] {
        if (!asked.Find())
            return;
        Send(Request(Command::House, HouseSub::Leave).I32(sid).I32(kind));
        Trace("Send : SUB_HOUSE_UNIT_NPCOUT : dwSocketID({}) dwType({})", sid, kind);
        SetVisible(false);
    };
    AskYesNo(*this, kMessagesAskRemove[row->kind - 1], {}, remove);
}

void CUIHouse::AskTax()
{
    // While a payment is out no second one is asked for. EndTaxRequest allows the next.
    if (m_taxPayment)
        return;
    AskYesNo(*this, kMessageAskTax, FormatMoney(g_OwnHouse.taxPrice, MoneyWords::NoCurrency),
             [this, houseId = m_houseId, price = g_OwnHouse.taxPrice] {
                 // The player agreed to the price in the question. If it was 500 then and is 600
                 // now, the question is put again with 600.
                 if (price != g_OwnHouse.taxPrice)
                     return AskTax();
                 if (m_taxPayment.Send(Request(Command::House, HouseSub::Tax).I32(houseId)))
                     Trace("Send : SUB_HOUSE_TAX : dwHouseID({})", houseId);
             });
}

// The mark changes with the server's answer.
void CUIHouse::ToggleAllowed()
{
    const HouseTableRow* row = FindRow(m_tableId);
    if (!g_OwnHouse.Is(m_houseId) || !row)
        return;
    // A house is named by its house id, any other kind by the sid of its entity.
    const int32_t id = row->kind == kHouseKind ? m_houseId : m_sid;
    const int allow = m_allowed->IsVisible() ? 0 : 1;
    Send(Request(Command::House, HouseSub::Allow).I32(id).I32(row->kind).U8(static_cast<uint8_t>(allow)));
    Trace("Send : SUB_HOUSE_ALLOW : dwHouseID({}) dwType({}) byAllow({})", id, row->kind, allow);
}

// ---- Drawing

void CUIHouse::Render()
{
    // The base class's drawing is not called, so a control appears only if it is in one of the two
    // lists. The model comes between them, over the frames and under the texts and buttons.
    if (!IsVisible())
        return;

    const auto draw = [this](const std::vector<CJ8UIBase*>& parts) {
        for (CJ8UIBase* part : parts)
            if (m_kind == kHouseKind || std::ranges::count(m_ofHouses, part) == 0)
                RenderChild(*part);
    };
    draw(m_behindModel);
    RenderModel();
    draw(m_inFront);
}

// From above and aside, as far away as its size asks for.
void CUIHouse::RenderModel() const
{
    const Rect& area = m_background->GetRegion();
    // An empty area would also mean a division by zero below, where the width is divided by the
    // height.
    if (!m_model || area.IsEmpty())
        return;

    constexpr float kYaw = 0.725f;
    constexpr float kPitch = 0.5f;
    m_model->ReCalcMatrix();
    const BoundingBox box = m_model->GetBox().Transformed(m_model->GetMatrix());
    // Turned against the camera's angles, the box shows how wide and high the model looks from
    // there. Only its size is used, and the camera aims at the centre of the unturned box.
    const BoundingBox seen = box.Transformed(Matrix44::RotationXYZ({-kPitch, -kYaw, 0}));
    const Vector3 size = seen.max - seen.min;
    // Whole-number division: an area of 300 by 200 gives 1. A model seen 4 wide and 3 high is then
    // viewed from 2 * 4 = 8, and one 2 wide and 3 high from 2 * 3 = 6.
    const int wholeShape = area.Width() / area.Height();
    const auto shape = static_cast<float>(wholeShape);
    m_model->RenderInRect({.area = area,
                           .target = box.Center(),
                           .distance = 2 * (size.x < shape * size.y ? size.y : size.x),
                           .fovDivisor = std::atan(0.25f) * 0.5f,
                           .yaw = kYaw,
                           .pitch = kPitch});
}
