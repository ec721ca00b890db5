// What an NPC says and offers: dialogues, quests, and the windows of its services.

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "input/CursorMgr.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "net/commands/NpcServiceCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "ui/Attention.h"
#include "ui/Question.h"
#include "windows/community/UIMunpa_Create.h"
#include "windows/crafting/UIItemChangeDress.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/crafting/UIItemFood.h"
#include "windows/crafting/UIItemHandover.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemPetUpgrade.h"
#include "windows/crafting/UIItemProduction.h"
#include "windows/crafting/UIItemRags.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/crafting/UIItemUpgradeSocket.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIMunpaInvenRental.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/quest/NpcTalk.h"
#include "windows/quest/UINPCConver.h"
#include "windows/quest/UIQuestHelper.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestInfo.h"
#include "windows/quest/UIQuestNotice.h"
#include "windows/quest/UIQuestText.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/Money.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UIFieldSelect.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UIUnlockInven2.h"
#include "windows/shell/UIWarpMenu.h"
#include "windows/shell/WhileOpen.h"
#include "world/ConversationMusic.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"
#include "world/quests/MsInfoMgr.h"

namespace
{
// The value that opens each NpcService packet and decides how the rest is read. FindReceiver turns
// it into a function, and IsNews tells whether it may be handled at any time. A new value needs a
// case in the first and, if it opens and closes no window, a place in the second. The numbers are
// those of the packet, so they cannot be changed or closed up here.
enum class ServiceReply : uint8_t
{
    Dialogue = 2,
    ItemShop = 3,
    Farewell = 4,
    SecondInventory = 5,
    SellValues = 6,
    Bag = 7,
    Upgrade = 8,
    Job = 9,
    Item = 10,
    Money = 11,
    Chime = 12,
    FoundGuild = 13,
    Making = 15,
    Music = 17,
    Picture = 18,
    MusicEnds = 19,
    DialogueEnds = 20,
    Sound = 21,
    MakingInventory = 22,
    UpgradeInventory = 23,
    PKList = 24,
    SecondFarewell = 32,
    ClassChange = 33,
    Confirm = 34,
    QuestStamp = 35,
    RentGuildStorage = 36,
    ConfirmMoney = 37,
    ConfirmCount = 38,
    DeleteItems = 39,
    Rags = 40,
    Channels = 41,
    Warp = 48,
    PetUpgrade = 49,
    MakingWithStones = 50,
    Reward = 55,
    Handover = 56,
    Sockets = 57,
    EmptySockets = 58,
    Production = 59,
    Cooking = 61,
    QuestState = 64,
    ChangeLook = 65,
    Auction = 66,
    RestoreLook = 67,
    Voice = 68,
    FineMaking = 69,
    FineMakingWithStones = 70,
    Speech = 71,
    VoiceOnClosing = 72,
    UpgradeAppraised = 73,
    Scene = 80,
};

// Heard both for a Chime and when a quest becomes finished.
constexpr int32_t kSoundDone = 15;
constexpr int32_t kSoundQuestAccepted = 16;
// RecvSound plays this one like any other and then stops the conversation's music.
constexpr int32_t kSoundThatEndsMusic = 55;

// The state byte for a service that opens. RecvHandover and RecvRags have codes of their own, and
// in the latter 0 opens.
constexpr uint8_t kOpens = 1;
// Rewards beyond this number are read from the packet but not shown.
constexpr size_t kRewardPlaces = 4;

CUIHandler& UI()
{
    return *g_pUIHandler;
}

// ---- The conversation and its services

// A service takes the place of the dialogue that has led to it.
void LeaveDialogue()
{
    UI().ShowHUD(true);
    // This closes every window, so a receiver has to call LeaveDialogue before it opens its own;
    // the other way round it would close that one as well.
    UI().CloseAll();
}

void OpenBag()
{
    UI().SetInfo(InfoButton::Inventory, true);
}

void OpenBagIfHidden()
{
    if (!UI().GetInventory()->IsVisible())
        OpenBag();
}

// Reads whether the server opens the service.
bool BeginService(ByteReader& in)
{
    // The dialogue is left even when the server says no, and the result then only keeps the
    // service shut. A packet cut short changes nothing.
    const uint8_t state = in.U8();
    if (in.Failed())
        return false;
    LeaveDialogue();
    return state == kOpens;
}

// For a window that needs no more than the state byte. FindReceiver names the window as the
// template argument.
template <class Window>
void RecvBagService(ByteReader& in)
{
    if (BeginService(in))
        OpenWithBag(*UI().Get<Window>());
}

// The mode is a template argument because receivers are plain function pointers, which cannot
// carry a value with them.
template <class Window, int mode>
void RecvBagServiceInMode(ByteReader& in)
{
    if (!BeginService(in))
        return;
    // Set before the window opens, so that it does not appear in the mode of an earlier visit.
    UI().Get<Window>()->SetMode(mode);
    OpenWithBag(*UI().Get<Window>());
}

// Reads no state byte, unlike the other bag services: the reply itself opens the window.
template <int mode>
void RecvSockets(ByteReader&)
{
    LeaveDialogue();
    UI().GetUIItemUpgradeSocket()->SetMode(mode);
    OpenWithBag(*UI().GetUIItemUpgradeSocket());
}

// Does not use BeginService, because the shop's id follows the state and both must be read before
// the dialogue is closed.
void RecvItemShop(ByteReader& in)
{
    const uint8_t state = in.U8();
    const int32_t shopId = in.I32();
    if (in.Failed())
        return;

    LeaveDialogue();
    if (state != kOpens)
        return;
    OpenBag();
    UI().GetUIItemShop()->OpenShop(shopId);
    UI().ShowItemShop(true);
    // The use of an item that is still pending ends once the shop is open.
    g_PendingItems.use.End();
}

// The items are handed over before the state is looked at, so they reach the player and the bag is
// shown even if the second inventory does not open.
void RecvSecondInventory(ByteReader& in)
{
    const uint8_t state = in.U8();
    std::vector<ItemInstance> items(in.U8());
    // Every item is read before the first is added, so a packet cut short adds none. The count is
    // one byte, so there are at most 255.
    for (ItemInstance& item : items)
        item = ReadItem(in);
    if (in.Failed())
        return;

    LeaveDialogue();
    for (const ItemInstance& item : items)
        g_pMyPlayer->AddInvenItem(item);
    OpenBag();
    if (state != kOpens)
        return;

    OpenWithBag(*UI().GetUIChrInventory2());
    CUILockInven2::ShowLockNotice();
    // Existing gives null when there is no such window, so none is made merely to be cancelled.
    if (CUIUnlockInven2* unlocking = UI().Existing<CUIUnlockInven2>())
        unlocking->Cancel();
    // The key to it has been used.
    g_PendingItems.use.End();
}

// This service has no window of its own: the bag opens, and the cursor shows what an item sells
// for.
void RecvSellValues(ByteReader& in)
{
    if (!BeginService(in))
        return;
    g_pCursorMgr->SetShowsSellValue(true);
    OpenBag();
}

void RecvProduction(ByteReader& in)
{
    // A kind and not a state, so no value of it keeps the window shut. It is stored before the
    // window is shown.
    const uint8_t kind = in.U8();
    if (in.Failed())
        return;

    LeaveDialogue();
    CUIItemProduction& production = *UI().GetUIItemProduction();
    production.productionKind = kind;
    production.SetVisible(true);
}

// Does not go through LeaveDialogue but hides single windows: the quest text when the handover
// opens, the handover itself when it closes. The illustration goes in either case, and also for a
// state that is neither.
void RecvHandover(ByteReader& in)
{
    enum : uint8_t
    {
        kOpen = 1,
        kClose = 2,
    };

    const uint8_t state = in.U8();
    if (in.Failed())
        return;

    if (state == kOpen)
    {
        OpenBag();
        CUIItemHandover& handover = *UI().GetUIItemHandover();
        handover.SetVisible(true);
        UI().GetInventory()->Dock(handover, 0);
        UI().HideExisting<CUIQuestText>();
    }
    else if (state == kClose)
    {
        UI().HideExisting<CUIItemHandover>();
        OpenBag();
    }
    UI().HideVisible<CUIQuestIllustration>();
}

// A single reply serves both for opening the window and for the outcome of a request made there: 1
// brings the item obtained, 2 says that nothing came of it.
void RecvRags(ByteReader& in)
{
    enum : uint8_t
    {
        kOpen = 0,
        kObtained = 1,
        kNothing = 2,
    };

    const uint8_t state = in.U8();
    // Only kObtained is followed by an id; for the other states nothing more is read.
    const int32_t itemId = state == kObtained ? in.I32() : 0;
    if (state > kNothing)
        in.Fail();
    // Lateness matters only for opening. An outcome is taken however late it comes, since the
    // request would otherwise stay pending. RecvNpcService leaves this test to us.
    if (in.Failed() || (state == kOpen && OpensTooLate()))
        return;

    CUIItemRags& rags = *UI().GetUIItemRags();
    if (state == kOpen)
        OpenBagIfHidden();
    // Opens the window for kOpen and closes it for both outcomes.
    rags.SetVisible(state == kOpen);
    rags.request.End();

    if (state == kNothing)
        g_pMsgMgr->ShowWarning(kMessageDoesNotGoThere);
    else if (const ItemTableRow* row = ItemTable::Find(itemId))
        g_pMsgMgr->ShowMessage(kMessageGotItem, row->name, kGainColour);
}

void RecvPKList(ByteReader& in)
{
    const bool listOnly = in.Bool8();
    if (in.Failed())
        return;
    LeaveDialogue();
    UI().GetUIPKSystem()->SetMode(listOnly);
}

// Ends the conversation by itself and not through LeaveDialogue, so other windows stay open.
void OpenPetUpgrade()
{
    UI().HideExisting<CUINPCConver>();
    CUINPCConver::EndConversation();
    g_pMyPlayer->PutMountAway();
    UI().GetUIItemPetUpgrade()->SetVisible(true);
    OpenBagIfHidden();
}

void OpenAuction()
{
    UI().HideExisting<CUIQuestText>();
    // An auction house already in view is left as it is when the reply comes again.
    if (!UI().IsAnyVisible<CUIAuctionHouse>())
        UI().GetUIAuctionHouse()->SetVisible(true);
}

// ---- Questions about a price

// When the answer is slow and the player has pressed again, the price of a service comes twice: the new
// question takes the old one's place. With an action for a no, it waits for its turn.
void AskPrice(NpcServiceSub service, int32_t id, int32_t messageId, const MessageArg& price,
              std::function<void()> onYes, std::function<void()> onNo)
{
    // Service and id together identify a question. The pet's questions carry an id from the
    // server, while RecvConfirm passes 0 and so has at most one open.
    struct Asked
    {
        NpcServiceSub service;
        int32_t id;
        Question question;
    };
    // Outlives the call, so that a later price can find the question it replaces.
    static std::vector<Asked> s_asked;
    // Withdraws the question with the same service and id, then drops whatever is no longer open,
    // be it withdrawn just now or answered earlier. With Confirm 0 and ConfirmCount 5 open, a new
    // ConfirmCount 5 withdraws the second and keeps the first.
    std::erase_if(s_asked, [&](const Asked& asked) {
        if (asked.service == service && asked.id == id)
            asked.question.Withdraw();
        return !asked.question.IsOpen();
    });
    // Asked after the old one is withdrawn, so the same price is not on the screen twice.
    s_asked.push_back(
        {service, id, AskYesNo(Asker::Npc, messageId, price, std::move(onYes), std::move(onNo))});
}

void RecvConfirm(ByteReader& in)
{
    const int64_t cost = in.I64();
    if (in.Failed())
        return;
    LeaveDialogue();
    // The empty function at the end is not the same as none: having an action for a no makes the
    // question wait for its turn.
    AskPrice(
        NpcServiceSub::Confirm, 0, kMessageConfirmCost, FormatMoney(cost),
        [] { SendCommand(Request(Command::NpcService, NpcServiceSub::Confirm)); }, [] {});
}

void RecvWarp(ByteReader& in)
{
    const uint16_t result = in.U16();
    // The cost is in the packet only on success. Reading it after a refusal would fail the reader,
    // and OnRefused would not be reached.
    const int64_t cost = IsSuccess(result) ? in.I64() : 0;
    if (in.Failed())
        return;

    if (AcceptResult(result))
        UI().GetUIWarpMenu()->AskToConfirm(cost);
    else
        UI().GetUIWarpMenu()->OnRefused();
}

// For a service to the pet. The server hears a no as well.
void AskPetPrice(int32_t messageId, const MessageArg& price, NpcServiceSub sub, int32_t id)
{
    // Makes the action for either answer. It runs long after this function has returned, so it
    // holds copies of sub, id and yes and no references. The answer goes out as 1 for yes and 0
    // for no, behind the id.
    const auto answer = [sub, id](bool yes) {
        return [=] { Send(Request(Command::NpcService, sub).I32(id).U16(yes)); };
    };
    AskPrice(sub, id, messageId, price, answer(true), answer(false));
}

void RecvConfirmMoney(ByteReader& in)
{
    constexpr int32_t kMessageConfirmMoney = 30063;
    const int32_t id = in.I32();
    const int64_t amount = in.I64();
    if (!in.Failed())
        AskPetPrice(kMessageConfirmMoney, FormatMoney(amount, MoneyWords::NoCurrency),
                    NpcServiceSub::ConfirmMoney, id);
}

// Differs from RecvConfirmMoney in that the price is a plain count, shown without the formatting
// of money.
void RecvConfirmCount(ByteReader& in)
{
    constexpr int32_t kMessageConfirmCount = 30064;
    const int32_t id = in.I32();
    const uint32_t count = in.U32();
    if (!in.Failed())
        AskPetPrice(kMessageConfirmCount, count, NpcServiceSub::ConfirmCount, id);
}

// ---- Dialogues and quests

struct Answer
{
    // RecvDialogue reads answers directly as an array of this struct, so the order and size of its
    // fields are those of the packet: 8 bytes for each answer.
    int32_t menuId;
    int32_t value;
};

struct Dialogue
{
    int32_t npcId = 0;
    int32_t scriptId = 0;
    std::vector<Answer> answers;
};

// An answer that is not offered leaves its place to the next.
void AddAnswers(const Dialogue& dialogue, const auto& add)
{
    // The row moves on only when add has accepted the answer. With three answers of which the
    // second is refused, they are tried at rows 0, 1 and 1, so the third closes the gap.
    int row = 0;
    for (const Answer& answer : dialogue.answers)
        row += add(answer.menuId, answer.value, row) ? 1 : 0;
}

void ShowSpeech(const Dialogue& dialogue)
{
    CUIQuestIllustration& speech = *UI().GetUIQuestIllustration();
    speech.SetDialogue(dialogue.npcId, dialogue.scriptId);
    AddAnswers(dialogue, std::bind_front(&CUIQuestIllustration::SetButton, &speech));
    speech.SetVisible(true);
    // The player may have come from another villager, whose answers no longer count.
    UI().HideVisible<CUIQuestText>();
}

// The replies are added before the layout, which has to make room for them, and the window is
// shown after both. If the bag is open, it is docked to the text.
void ShowQuestText(const Dialogue& dialogue)
{
    CUIQuestText& text = *UI().GetUIQuestText();
    text.SetQuest(dialogue.npcId, dialogue.scriptId);
    AddAnswers(dialogue, std::bind_front(&CUIQuestText::AddReply, &text));
    text.LayoutForReplies(static_cast<int>(dialogue.answers.size()));
    text.SetVisible(true);
    g_Attention.Renew(text);
    if (UI().GetInventory()->IsVisible())
        UI().GetInventory()->Dock(text);
}

// While the speech window is visible, a plain dialogue goes there too, so that one conversation
// does not change windows halfway.
void RecvDialogue(ByteReader& in, bool asSpeech)
{
    // Within braces the reads run from left to right, so the NPC's id is taken before the
    // script's. As arguments of an ordinary call they would have no fixed order.
    Dialogue dialogue{in.I32(), in.I32(), {}};
    dialogue.answers = in.Array<Answer>(in.U8());
    if (in.Failed())
        return;

    if (asSpeech || UI().IsAnyVisible<CUIQuestIllustration>())
        ShowSpeech(dialogue);
    else
        ShowQuestText(dialogue);
}

// The reward belongs to the dialogue in view: it goes to the speech window if that is visible and
// otherwise to the quest text. The dialogue therefore has to come before it.
void RecvReward(ByteReader& in)
{
    struct Item
    {
        int32_t id;
        uint16_t count;
    };

    const uint32_t experience = in.U32();
    const int64_t money = in.I64();
    std::vector<Item> items(in.U8());
    // Read field by field, since an entry takes 6 bytes in the packet but 8 in memory with its
    // padding. The braces keep the id before the count.
    for (Item& item : items)
        item = {in.I32(), in.U16()};
    if (in.Failed())
        return;

    // Cut only after all have been read: of six items the first four are shown.
    items.resize(std::min(items.size(), kRewardPlaces));
    CUIQuestIllustration* speech = UI().IfVisible<CUIQuestIllustration>();
    CUIQuestText& text = *UI().GetUIQuestText();
    if (speech)
        speech->SetRewardMoney(money, experience);
    else
        text.SetReward(money, experience);

    for (int place = 0; const Item& item : items)
    {
        if (speech)
            speech->SetRewardItem(place++, item.id, item.count);
        else
            text.AddRewardItem(place++, item.id, item.count);
    }
    if (speech)
        speech->ArrangeRewards();
}

// The picture takes the place of the speech, which is closed if it is visible.
void RecvPicture(ByteReader& in)
{
    const int32_t imageId = in.I32();
    if (in.Failed())
        return;

    UI().GetUIQuestInfo()->SetImage(imageId);
    UI().GetUIQuestInfo()->SetVisible(true);
    if (CUIQuestIllustration* speech = UI().IfVisible<CUIQuestIllustration>())
        speech->Close();
}

// False without a usable script.
bool UpdateQuest(int32_t id, QuestKind kind, const QuestValues& values)
{
    MsInfo* quest = g_pMsInfoMgr->Load(id, &values);
    if (!quest)
        return false;

    UI().GetUIQuestNotice()->Show(id, kind);
    // The former kind is kept, because the steps below go by the change. The same state sent twice
    // neither adds the quest to the helper again nor repeats its sound.
    const QuestKind before = std::exchange(quest->kind, kind);
    // A quest that goes from Running to Accepted is already in the helper, so it is not added
    // again, though the sound below still plays.
    if (kind == QuestKind::Accepted && !IsOneOf(before, QuestKind::Accepted, QuestKind::Running))
    {
        UI().GetUIQuestHelper()->AddQuest(id, true);
        UI().GetUIQuestHelper()->SetVisible(true);
    }
    if (before != kind && kind == QuestKind::Accepted)
        PlayOwnSound(kSoundQuestAccepted);
    else if (before != kind && kind == QuestKind::Finished)
        PlayOwnSound(kSoundDone);
    return true;
}

void RecvQuestState(ByteReader& in)
{
    const int32_t id = in.I32();
    const QuestKind kind{static_cast<uint8_t>(in.U16())};
    QuestValues values{};
    // Only these three kinds are followed by values. For the others nothing more is read, and the
    // quest is loaded with zeros.
    if (IsOneOf(kind, QuestKind::Accepted, QuestKind::Running, QuestKind::Failed))
        values = in.Read<QuestValues>();
    // Failed is the highest kind that is accepted; anything above it counts as a damaged packet.
    if (kind > QuestKind::Failed)
        in.Fail();
    if (in.Failed())
        return;

    // One that the player has no more tells nothing of the quest that it followed.
    if (kind == QuestKind::None)
        g_pMsInfoMgr->Remove(id);
    else if (!UpdateQuest(id, kind, values))
        return;

    UI().GetUIQuestHelper()->RefreshAll();
    UI().GetUIQuestWindow()->OnQuestsChanged();
}

// ---- What the player has

void RecvItem(ByteReader& in)
{
    const ItemInstance item = ReadItem(in);
    if (in.Failed())
        return;

    ApplyListedItem(item);
    UI().GetUIPremiumItemDraw()->ShowWithCoupon();
}

// A class without a table row fails the reader, so the change starts only for a class that the
// client knows.
void RecvClassChange(ByteReader& in)
{
    const uint8_t classCode = in.U8();
    if (!PlayerTable::Find(classCode))
        in.Fail();
    if (in.Failed())
        return;
    g_pMyPlayer->m_classChange.StartClassChange(classCode);
}

// ---- Sounds and scenes

void RecvSound(ByteReader& in)
{
    const int32_t soundId = in.I32();
    if (in.Failed())
        return;
    PlayOwnSound(soundId);
    if (soundId == kSoundThatEndsMusic)
        g_ConversationMusic.Stop();
}

void RecvVoice(ByteReader& in)
{
    const int32_t soundId = in.I32();
    if (in.Failed())
        return;
    // A reference to the window's own handle: the voice still speaking is stopped through it, and
    // the new one is stored in it for the next stop. Without the reference, voices would run over
    // each other.
    int& voice = UI().GetUIQuestIllustration()->voice;
    g_pSoundMgr->StopSound(voice);
    voice = g_pSoundMgr->PlaySoundByID(soundId, &g_pMyPlayer->GetPosition());
}

void RecvVoiceOnClosing(ByteReader& in)
{
    const int32_t soundId = in.I32();
    // The value is not used, but it must be there: a packet without it fails and leaves the window
    // as it was.
    in.Skip(sizeof(int32_t));
    if (in.Failed())
        return;
    CUIQuestIllustration& speech = *UI().GetUIQuestIllustration();
    g_pSoundMgr->StopSound(speech.farewell);
    // Nothing is played here. The id waits in the window, and a farewell still sounding from
    // before has been stopped above.
    speech.farewellId = soundId;
}

// Lets one entity act out a moment of the story. Without the actor only the dialogue is closed;
// without the target the actor just does not turn. A clip of 0 means no animation, while effect
// and sound are started in any case.
void RecvScene(ByteReader& in)
{
    const int32_t actorSid = in.I32();
    const int32_t targetSid = in.I32();
    const int32_t clip = in.I32();
    const int32_t effect = in.I32();
    const int32_t soundId = in.I32();
    if (in.Failed())
        return;

    LeaveDialogue();
    CLifeEntity* actor = FindEntity(actorSid);
    if (!actor)
        return;
    if (const CLifeEntity* target = FindEntity(targetSid))
        actor->LookAt(target, false);
    if (clip != 0)
        actor->QueueClip({clip});
    g_pFXManager->TriggerFX(effect, actor->GetMidPos());
    g_pMsgMgr->PlaySound(soundId, &actor->GetPosition());
}

// ---- The family

using Receive = void (*)(ByteReader&);

// The small receivers are lambdas without captures, which is what lets them turn into plain
// function pointers. An unknown reply gives null, which RecvNpcService tests before it calls.
Receive FindReceiver(ServiceReply reply)
{
    switch (reply)
    {
    case ServiceReply::Dialogue: return [](ByteReader& in) { RecvDialogue(in, false); };
    case ServiceReply::Speech: return [](ByteReader& in) { RecvDialogue(in, true); };
    case ServiceReply::Reward: return RecvReward;
    case ServiceReply::Picture: return RecvPicture;
    case ServiceReply::QuestState: return RecvQuestState;
    case ServiceReply::QuestStamp: return [](ByteReader&) {};  // nothing shows it
    case ServiceReply::Farewell:
    case ServiceReply::SecondFarewell: return [](ByteReader&) { LeaveDialogue(); };
    case ServiceReply::DialogueEnds:
        return [](ByteReader&) {
            // Hides just the conversation window, where the farewells close all windows. The
            // close-up is left even if that window does not exist.
            CUINPCConver::LeaveCloseUp();
            UI().HideExisting<CUINPCConver>();
        };

    case ServiceReply::ItemShop: return RecvItemShop;
    case ServiceReply::SecondInventory: return RecvSecondInventory;
    case ServiceReply::SellValues: return RecvSellValues;
    case ServiceReply::Bag:
        return [](ByteReader& in) {
            if (BeginService(in))
                OpenBag();
        };
    case ServiceReply::Upgrade: return RecvBagServiceInMode<CUIItemUpgrade, 0>;
    case ServiceReply::UpgradeAppraised: return RecvBagServiceInMode<CUIItemUpgrade, 1>;
    case ServiceReply::Making: return RecvBagServiceInMode<CUIItemMaking, 0>;
    case ServiceReply::MakingWithStones: return RecvBagServiceInMode<CUIItemMaking, 1>;
    case ServiceReply::FineMaking: return RecvBagServiceInMode<CUIItemMaking, 2>;
    case ServiceReply::FineMakingWithStones: return RecvBagServiceInMode<CUIItemMaking, 3>;
    case ServiceReply::MakingInventory: return RecvBagService<CUIItemMakingInv>;
    case ServiceReply::UpgradeInventory: return RecvBagService<CUIItemUpgradeInv>;
    case ServiceReply::Sockets: return RecvSockets<0>;
    case ServiceReply::EmptySockets: return RecvSockets<1>;
    case ServiceReply::Production: return RecvProduction;
    case ServiceReply::Cooking:
        return [](ByteReader&) {
            LeaveDialogue();
            UI().GetUIItemFood()->SetVisible(true);
        };
    case ServiceReply::ChangeLook:
        return [](ByteReader&) {
            LeaveDialogue();
            UI().GetUIItemChangeDress()->Open(CUIItemChangeDress::Mode::TakeLook);
        };
    case ServiceReply::RestoreLook:
        // Leaves the dialogue as it is, unlike ChangeLook.
        return [](ByteReader&) { UI().GetUIItemChangeDress()->Open(CUIItemChangeDress::Mode::RestoreLook); };
    case ServiceReply::DeleteItems:
        return [](ByteReader&) {
            OpenBagIfHidden();
            UI().GetUIItemDelete()->SetVisible(true);
        };
    case ServiceReply::Rags: return RecvRags;
    case ServiceReply::Handover: return RecvHandover;
    case ServiceReply::PetUpgrade: return [](ByteReader&) { OpenPetUpgrade(); };
    case ServiceReply::Auction: return [](ByteReader&) { OpenAuction(); };
    case ServiceReply::FoundGuild:
        return [](ByteReader&) {
            LeaveDialogue();
            UI().GetUIMunpa_Create()->SetVisible(true);
        };
    case ServiceReply::RentGuildStorage:
        return [](ByteReader&) {
            LeaveDialogue();
            UI().GetUIMunpaInvenRental()->Open();
        };
    case ServiceReply::PKList: return RecvPKList;
    case ServiceReply::Channels: return [](ByteReader& in) { UI().Get<CUIFieldSelect>()->ReadChannels(in); };

    case ServiceReply::Confirm: return RecvConfirm;
    case ServiceReply::ConfirmMoney: return RecvConfirmMoney;
    case ServiceReply::ConfirmCount: return RecvConfirmCount;
    case ServiceReply::Warp: return RecvWarp;

    case ServiceReply::Item: return RecvItem;
    case ServiceReply::Money:
        return [](ByteReader& in) {
            // The amount is the new total and replaces the old one; it is not added to it.
            if (const int64_t money = in.I64(); !in.Failed())
                g_pMyPlayer->m_llMoney = money;
        };
    case ServiceReply::Job:
        return [](ByteReader& in) {
            if (const uint8_t job = in.U8(); !in.Failed())
                g_pMyPlayer->m_iJob = job;
        };
    case ServiceReply::ClassChange: return RecvClassChange;

    case ServiceReply::Chime: return [](ByteReader&) { PlayOwnSound(kSoundDone); };
    case ServiceReply::Sound: return RecvSound;
    case ServiceReply::Music:
        return [](ByteReader& in) {
            if (const int32_t soundId = in.I32(); !in.Failed())
                g_ConversationMusic.Play(soundId);
        };
    case ServiceReply::MusicEnds:
        return [](ByteReader& in) {
            // The number is skipped without being used, but a packet that lacks it does not stop
            // the music.
            if (in.Skip(sizeof(int32_t)); !in.Failed())
                g_ConversationMusic.Stop();
        };
    case ServiceReply::Voice: return RecvVoice;
    case ServiceReply::VoiceOnClosing: return RecvVoiceOnClosing;
    case ServiceReply::Scene: return RecvScene;
    default: return nullptr;
    }
}

// It opens nothing, and closes nothing.
bool IsNews(ServiceReply reply)
{
    using enum ServiceReply;
    // What is listed here is handled even when OpensTooLate holds, and does not reach
    // npc_talk::OnSaid. A reply that changes what the player has must be in the list, or a late
    // one would be lost.
    return IsOneOf(reply, Item, Money, Job, ClassChange, QuestState, QuestStamp, ConfirmMoney, ConfirmCount,
                   Warp, Chime, Sound, Music, MusicEnds, Voice, VoiceOnClosing);
}

// Reads the reply, looks up its receiver, and lets that read the rest. Replies that open or close
// windows first go to npc_talk::OnSaid and are then dropped if they come too late.
void RecvNpcService(ByteReader& in)
{
    const auto reply = in.Read<ServiceReply>();
    const Receive receive = FindReceiver(reply);
    // Told before the lateness test, so it also hears of replies that are then dropped and of
    // unknown ones, for which there is no receiver.
    if (!IsNews(reply))
        npc_talk::OnSaid();
    // That about rags may also be the answer to a request, and sees for itself.
    if (receive && (IsNews(reply) || reply == ServiceReply::Rags || !OpensTooLate()))
        receive(in);
}
}  // namespace

PacketRows NpcServicePackets()
{
    // Static, because the rows are used after this function has returned.
    static constexpr PacketRow kRows[] = {
        {Command::NpcService, RecvNpcService},
    };
    return kRows;
}
