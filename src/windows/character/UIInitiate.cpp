/*
 * Leads the player through an initiation, from the invitation to the agreed end. Invite and
 * OnInvited settle on a partner, StartAsInviter or StartAsInvited opens the window through Begin,
 * and OnDone or OnEnded closes it. Clicks only send requests; the state moves on when the server's
 * reply arrives. m_partnerSid, m_isInviter, m_isRunning and m_confirmed tell how far things are,
 * and Reset puts them all back when the window is hidden. Tick gives up on answers that stay out
 * too long.
 */
#include "windows/character/UIInitiate.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/SubWindow.h"
#include "windows/character/InitiateInventory.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UICharacterView_New.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UIInventoryView_New.h"
#include "windows/character/UIMugongView_New.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/Initiation.h"
#include "world/ViewedCharacter.h"
#include "world/characters/CharacterRef.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

// The values are sent as they are, as the byte that tells the server which step is meant.
enum class CUIInitiate::Request : uint8_t
{
    Invite = 1,
    Answer = 2,
    Cancel = 4,
    Confirm = 5,
    Money = 7,
};

namespace
{

constexpr int32_t kTextTitle = 357;
constexpr int32_t kTextConfirm = 1;
constexpr int32_t kTextCharacter = 61;
constexpr int32_t kTextBag = 62;
constexpr int32_t kTextQuests = 355;
constexpr int32_t kTextTechniques = 356;

// In the string table.
constexpr int32_t kTextLookAtPartner = 500;
constexpr int32_t kTextWait = 501;
constexpr int32_t kTextPartnerAgrees = 502;
constexpr int32_t kTextAnd = 506;
constexpr int32_t kTextAreDone = 507;
constexpr int32_t kTextDoneAsInviter = 508;
constexpr int32_t kTextDoneAsInvited = 509;

constexpr float kSecondsBetweenRequests = 1;
constexpr float kSecondsToAnswer = 100;

// Stands outside the class because within its methods the name Request means the nested enum,
// which hides the function called here.
ByteWriter Compose(uint8_t request)
{
    return Request(Command::Initiate, request);
}

// Turns what the server sent about the partner into the form kept in g_ViewedCharacter. A slot
// number beyond the array is skipped, and if two items name the same slot the later one stays.
ViewedCharacter Describe(const InitiationPartner& partner)
{
    ViewedCharacter viewed;
    for (const ItemInstance& item : partner.items)
        if (item.slot < item_slot::kCount)
            viewed.items[item.slot] = item;

    const CharacterValues& values = partner.values;
    const ItemInstance* weapon = viewed.ItemIn(partner.weaponSlot);
    // Without a weapon, or with one the item table doesn't know, row is null and the attack kind
    // becomes Unarmed.
    const ItemTableRow* row = weapon ? ItemTable::Find(weapon->itemId) : nullptr;
    viewed.skills = partner.skills;
    const ItemInstance* pet = viewed.ItemIn(item_slot::kPet);
    viewed.sheet = {.level = values.level,
                    .petLevel = pet ? pet->grade : 0,
                    .group = values.job,
                    .classCode = values.classCode,
                    .pkState = values.pkState,
                    .stats = values.attributes,
                    .attackMin = static_cast<int>(values.attack.low),
                    .attackMax = static_cast<int>(values.attack.high),
                    .weaponKind = row ? KindOf(row->kind).attack : AttackKind::Unarmed,
                    .weaponSlot = partner.weaponSlot};
    return viewed;
}
}  // namespace

CUIInitiate::CUIInitiate() : CJ8UIBase(Escape::Closes) {}

CUIInitiate::~CUIInitiate() = default;

bool CUIInitiate::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIInitiate");
    m_money = bind.Text("String_money");
    m_explanation = bind.Text("String_Explain");
    bind.Text("uitext_0").Caption(GetUIString(kTextTitle));
    m_moneyButton = bind.Button("BTN_Money").OnClick([this] {
        g_pUIHandler->GetUICalculation()->Ask(*this, KeypadMode::Initiation);
    });
    bind.Button("BTN_Confirm").Caption(GetUIString(kTextConfirm)).OnClick([this] { AskConfirmation(); });
    // The window stays open after this. It closes when the server's reply reaches OnEnded.
    const auto cancel = [this] { SendRequest(Request::Cancel); };
    bind.Button("BTN_Cancel").Caption(GetUIString(kTextCancel)).OnClick(cancel);
    bind.Button("BTN_Close").OnClick(cancel);
    struct ViewButton
    {
        std::string_view id;
        int32_t caption;
        View view;
    };
    // The quest button has no view of its own: with View::None, Toggle merely closes whichever
    // view is open.
    for (const auto& [id, caption, view] : {ViewButton{"BTN_CharInfo", kTextCharacter, View::Character},
                                            {"BTN_InvenInfo", kTextBag, View::Bag},
                                            {"BTN_QuestInfo", kTextQuests, View::None},
                                            {"BTN_MugongInfo", kTextTechniques, View::Techniques}})
        m_viewButtons.push_back(
            bind.Button(id).Caption(GetUIString(caption)).OnClick([this, view = view] { Toggle(view); }));
    return true;
}

void CUIInitiate::SetVisible(bool visible)
{
    // However shortly after another request: the server would go on without the player.
    if (!visible && m_isRunning)
        Send(Compose(static_cast<uint8_t>(Request::Cancel)));
    // Reset also refuses an invitation that is still open, so hiding the window never leaves an
    // inviter without an answer being attempted.
    if (!visible)
        Reset();
    CJ8UIBase::SetVisible(visible);
}

void CUIInitiate::Reset()
{
    // Must come first: the refusal carries m_partnerSid, which is wiped below.
    RefuseInvitation();
    m_items.reset();
    m_character.reset();
    m_bag.reset();
    m_techniques.reset();
    g_ViewedCharacter.reset();

    m_partnerSid = kNobody;
    m_isInviter = true;
    m_isRunning = false;
    m_confirmed = false;
    m_lastRequest.reset();
    m_invitation.End();
    m_beginning.End();
    // The window can be hidden before Load has bound its texts. ShowMoney needs them too, and it
    // relies on the partner having been forgotten above to make the money button usable again.
    if (m_explanation)
    {
        m_explanation->SetString("");
        ShowMoney(0);
    }
}

void CUIInitiate::Tick()
{
    // Answering clears m_invitedAt, so the refusal goes out once and not on every later tick.
    if (m_invitedAt && GetElapsedTime() - *m_invitedAt > kSecondsToAnswer)
        RefuseInvitation();
    // No reply came to our invitation or to our acceptance. Forgetting the partner lets the same
    // player be invited again, which Invite otherwise declines to do.
    if (m_invitation.HasRunOut() || m_beginning.HasRunOut())
        ForgetPartner();
    CJ8UIBase::Tick();
}

// ---- Requests

bool CUIInitiate::IsRequestDue()
{
    // A true result also starts the next waiting time, so call this only when about to send. After
    // a request at 10.0, one at 10.6 is turned down without moving the mark, and one at 11.1
    // passes.
    const TimePoint now = GetElapsedTime();
    if (m_lastRequest && now - *m_lastRequest <= kSecondsBetweenRequests)
        return false;
    m_lastRequest = now;
    return true;
}

void CUIInitiate::SendRequest(Request request)
{
    // Drops a Cancel when nothing is running and a Confirm that has already been acknowledged.
    // Steps that must reach the server regardless of the pace call Send directly.
    if (IsRequestDue() && (request != Request::Cancel || m_isRunning) &&
        (request != Request::Confirm || !m_confirmed))
        Send(Compose(static_cast<uint8_t>(request)));
}

void CUIInitiate::Invite(int sid)
{
    if (sid < 0 || sid == g_pMyPlayer->GetSID() || sid == m_partnerSid)
        return;
    // Who has not been asked is no partner, and can be asked again.
    if (!IsRequestDue())
        return;
    // Only one partner is kept at a time, so an invitation still open from someone else is
    // declined before m_partnerSid is overwritten.
    RefuseInvitation();
    m_invitation = Send(Compose(static_cast<uint8_t>(Request::Invite)).U16(static_cast<uint16_t>(sid)));
    if (m_invitation)
        m_partnerSid = sid;
}

void CUIInitiate::OfferMoney(int64_t amount)
{
    // The partner learns only of what is sent.
    if (!m_confirmed && IsRequestDue() && Send(Compose(static_cast<uint8_t>(Request::Money)).I64(amount)))
        ShowMoney(amount);
}

// Each invitation is answered once, whatever else has just been sent. Who is refused is forgotten.
void CUIInitiate::Answer(bool accepted)
{
    // m_invitedAt marks an open invitation. The player's answer, the time limit and Reset can all
    // lead here, and whichever comes first clears it, so the others do nothing.
    if (!m_invitedAt)
        return;
    m_invitedAt.reset();
    const bool sent = Send(
        Compose(static_cast<uint8_t>(Request::Answer)).U8(accepted).U16(static_cast<uint16_t>(m_partnerSid)));
    // After a yes the server has to start the initiation within this wait. A yes that could not be
    // sent counts as a no, and the partner is forgotten.
    m_beginning = sent && accepted;
    if (!m_beginning)
        ForgetPartner();
}

void CUIInitiate::RefuseInvitation()
{
    // The question goes first, so that the player can't accept what is being refused.
    m_question.Withdraw();
    Answer(false);
}

void CUIInitiate::ForgetPartner()
{
    // Inviter is the resting state; only OnInvited changes it.
    m_partnerSid = kNobody;
    m_isInviter = true;
}

void CUIInitiate::AskConfirmation()
{
    if (!m_confirmed)
        m_question =
            AskYesNo(*this, kMessageAskConfirm, PartnerName(), [this] { SendRequest(Request::Confirm); });
}

// ---- Replies

void CUIInitiate::OnInvited(int inviterSid)
{
    // A repeated invitation from the same player is ignored rather than refused, because the
    // question about the first one is still on the screen.
    const bool asksAgain = m_invitedAt && inviterSid == m_partnerSid;
    if (inviterSid == g_pMyPlayer->GetSID() || asksAgain)
        return;
    if (HasPartner() || !MayBeginWithAnother() || g_pUIHandler->IsAnyVisible<CUINPCConver>())
    {
        // Sent directly and not through Answer, which would address the current partner and close
        // that invitation instead.
        Send(Compose(static_cast<uint8_t>(Request::Answer)).U8(0).U16(static_cast<uint16_t>(inviterSid)));
        return;
    }

    // Set before the inviter is looked up, so that Tick can refuse even one who is not found here.
    m_invitedAt = GetElapsedTime();
    m_partnerSid = inviterSid;
    const CLifeEntity* inviter = g_pLifeEntityMgr->Find(inviterSid);
    if (!inviter)
        return;  // refused when the time is up
    m_isInviter = false;
    // Meanwhile the other may have gone, or the player have begun something else.
    const auto accept = [this, asked = CharacterRef(*inviter)] {
        // If either test fails this is a refusal, so the inviter is told at once instead of
        // waiting for the time limit.
        Answer(asked.Find() && MayBeginWithAnother());
    };
    m_question = AskYesNo(Asker::Others, kMessageHasOffer, PartnerName(), accept, [this] { Answer(false); });
}

void CUIInitiate::Begin(InitiationRole role, int32_t explanation)
{
    g_pUIHandler->CloseOpenWindows();
    // These waits are over now that the server has started. Left running, they would make Tick
    // refuse or forget the partner in the middle of the initiation.
    m_invitation.End();
    m_invitedAt.reset();
    m_beginning.End();
    m_isRunning = true;
    g_InitiationRole = role;
    SetVisible(true);
    Explain(explanation);
    // The inviter has nothing of the partner's to look at.
    for (CJ8UIButton* button : m_viewButtons)
        button->SetUsable(role == InitiationRole::Invited);
    g_pMyPlayer->PutMountAway();
    g_pLifeEntityMgr->SelectTarget(kNoSid);
}

// The partner may have taken very long.
bool CUIInitiate::MayStart()
{
    if (MayBeginWithAnother(this))
        return true;
    // The server already counts the initiation as started, so it has to be told. SendRequest would
    // drop this Cancel, as m_isRunning is not set yet.
    Send(Compose(static_cast<uint8_t>(Request::Cancel)));
    Reset();
    return false;
}

void CUIInitiate::StartAsInviter()
{
    if (!MayStart())
        return;
    Begin(InitiationRole::Inviter, kTextWait);
    ShowMoney(0);
}

void CUIInitiate::StartAsInvited(InitiationPartner partner)
{
    if (!MayStart())
        return;
    Begin(InitiationRole::Invited, kTextLookAtPartner);
    // Name and looks are taken from the character in the world. If that player is not found, the
    // name is empty and lookItems stays as it was passed in.
    partner.values.name = PartnerName();
    if (const CPlayer* player = g_pLifeEntityMgr->FindPlayer(m_partnerSid))
        partner.lookItems = {player->m_iHeadId, player->m_iFaceId};
    g_ViewedCharacter = Describe(partner);

    // Created before the views, which are handed a reference to it.
    m_items = std::make_unique<CInitiateInventory>();
    for (const ItemInstance& item : partner.items)
        m_items->SetItem(item);
    m_character = OpenSubWindow<CUICharacterView_New>(CUICharacterView_New::kLayoutFile, UIAnchor::None,
                                                      partner, *m_items);
    m_bag = OpenSubWindow<CUIInventoryView_New>(CUIInventoryView_New::kLayoutFile, UIAnchor::Right, *m_items);
    m_techniques = OpenSubWindow<CUIMugongView_New>(CUISingong::kLayoutFile, UIAnchor::None, partner.skills);
}

void CUIInitiate::OnConfirmed(int sid)
{
    // The server reports both sides' confirmations here. The partner's matters only to the
    // inviter, who then learns which of the invited players it is; our own locks the price and
    // further confirming.
    if (sid != g_pMyPlayer->GetSID())
    {
        if (!m_isInviter || !m_isRunning)
            return;
        m_partnerSid = sid;  // of several who were invited
        return Explain(kTextPartnerAgrees);
    }
    m_confirmed = true;
    if (!m_isInviter)
        Explain(kTextWait);
}

// Only the invited player names a price, and only once.
void CUIInitiate::ShowMoney(int64_t amount)
{
    // Any call made while there is a partner switches the button off. StartAsInviter does so at
    // once with ShowMoney(0). StartAsInvited makes no such call, so the invited player keeps the
    // button until a first price is shown.
    m_moneyButton->SetUsable(!HasPartner());
    if (!m_isInviter && m_confirmed)
        return;
    // Compared as formatted text. If the player is being asked to confirm at 500 and 600 comes in,
    // the question disappears; if 500 comes in again, it stays.
    const std::string money = FormatMoney(amount);
    // The player was about to agree to another sum.
    if (m_money->GetString() != money)
        m_question.Withdraw();
    m_money->SetString(money);
}

void CUIInitiate::OnDone()
{
    std::string text;
    // Read before the window is hidden, since Reset forgets the partner and the role. If the
    // partner is no longer found, only the closing sentence is shown.
    if (const std::string partner = PartnerName(); !partner.empty())
        text = g_pMyPlayer->GetName() + GetTableString(kTextAnd) + " " + partner +
               GetTableString(kTextAreDone) + " ";
    text += GetTableString(m_isInviter ? kTextDoneAsInviter : kTextDoneAsInvited);
    g_pMsgMgr->ShowString(DisplayKind::Box, text);

    // Cleared before hiding, or SetVisible would send a Cancel for an initiation that has just
    // succeeded.
    m_isRunning = false;
    SetVisible(false);
    RebuildPreviews();
}

void CUIInitiate::OnEnded()
{
    // Whoever has ended it awaits no answer.
    m_question.Withdraw();
    // With this and m_isRunning cleared, hiding the window sends neither a refusal nor a Cancel.
    m_invitedAt.reset();
    m_isRunning = false;
    SetVisible(false);
    g_InitiationRole = InitiationRole::None;
}

// ---- The views

// Of the three at most one is open.
void CUIInitiate::Toggle(View view)
{
    const auto show = [this, view](CJ8UIBase* window, View own) {
        if (!window)
            return;
        // Opens the chosen view if it was hidden; in all other cases the window is closed.
        // Clicking the button of an open view therefore closes it. The inviter has no views, and
        // the null test above covers that.
        const bool opens = view == own && !window->IsVisible();
        if (opens)
            Place(*window);
        window->SetVisible(opens);
    };
    show(m_character.get(), View::Character);
    show(m_bag.get(), View::Bag);
    show(m_techniques.get(), View::Techniques);
}

// Beside the hub, whose buttons it must not cover, or under it where the screen is too narrow for both.
void CUIInitiate::Place(CJ8UIBase& view)
{
    // A hub 300 wide and a view 400 wide stand side by side on a screen of 1024. On one of 640 the
    // hub moves to the top edge first, because the view is then placed at the hub's new bottom.
    if (GetWidth() + view.GetWidth() < g_UIScreen.size.width)
        return view.PlaceNextTo(*this, ui_side::kLeft | ui_side::kTop);
    SetPos(GetPos().x, 0);
    view.SetPos(0, GetRegion().bottom);
}

void CUIInitiate::Explain(int32_t textId)
{
    m_explanation->SetString(GetTableString(textId));
}

std::string CUIInitiate::PartnerName() const
{
    // Empty when there is no partner or the character is not found.
    const CLifeEntity* partner = g_pLifeEntityMgr->Find(m_partnerSid);
    return partner ? partner->GetName() : "";
}
