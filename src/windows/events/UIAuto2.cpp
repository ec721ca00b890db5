/*
 * Lets the player set up the automatic hunt and start or stop it. The controls work on a draft,
 * m_draft, which ShowOptions fills from g_AutoHunt.options; ApplyOptions puts it into effect, and
 * only then can SaveOptions write it or CAutoHunter::SendStartStop send it. Skills, technique,
 * character items and pet items share one run of choice numbers, which leads to the place on
 * screen as well as to the item and value in the options. While a hunt runs, MouseProc and
 * ReceiveMessage turn away nearly all changes, and Tick follows what the hunt alters.
 */
#include "windows/events/UIAuto2.h"

#include "base/Changed.h"
#include "base/Text.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/events/AutoHunter.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHuntFile.h"

#include <fmt/format.h>

namespace
{
using Options = AutoHuntOptions;

constexpr int32_t kTextStart = 195;
constexpr int32_t kTextStop = 676;
constexpr int32_t kTextMinute = 183;  // of the string table
constexpr int32_t kTextOrLess = 1040;
// Indexed by the number of the reaction, as is m_reactionTexts, so the order must follow the
// enumeration.
constexpr std::array<int32_t, 4> kTextReactions{667, 1019, 668, 1020};
constexpr std::array<int32_t, 3> kTextMixing{695, 696, 697};
// Translates in both directions: ChooseMixing stores the value of the button pressed, and
// ShowOptions checks the button whose value is stored. The first button stands for 3.
constexpr std::array<int32_t, 3> kMixingOfButton{3, 1, 2};
constexpr std::array<int32_t, 4> kTextLooting{1091, 1089, 1090, 998};
constexpr std::array<int32_t, 9> kTextCharacter{678, 678, 679, 679, 681, 680, 929, 672, 694};
constexpr std::array<int32_t, 4> kTextPet{678, 679, 686, 673};

constexpr int kSkillsPerGroup = 5;
constexpr int kScrollStep = 15;
constexpr int kGroupGap = 10;
constexpr int kPercent = 100;
constexpr int kMostMinutes = 999;

void Label(const ChildBinder& bind, std::string_view id, int32_t text)
{
    bind.Optional().Text(id).Caption(GetUIString(text));
}

template <size_t N>
void LabelAll(const ChildBinder& bind, std::string_view pattern, const std::array<int32_t, N>& texts)
{
    const auto labels = bind.Optional().Texts<N>(pattern);
    for (size_t i = 0; i < N; ++i)
        labels[i]->SetString(GetUIString(texts[i]));
}

std::string Numbered(std::string_view pattern, size_t number)
{
    return ChildBinder::NumberedID(pattern, static_cast<int>(number));
}

// The timed choice is tested first, since it would otherwise fall under one of the other two
// rules. It is held between 1 and 999, so 0 becomes 1. Choices before the character's keep their
// value, and the rest end at 100, so 250 becomes 100.
int Limit(int choice, int value)
{
    if (choice == Options::kTimedChoice)
        return std::clamp(value, 1, kMostMinutes);
    return choice < Options::kFirstCharacterChoice ? value : std::min(value, kPercent);
}
}  // namespace

CUIAuto2::CUIAuto2() : CJ8UIBase(Escape::Closes) {}

// ---- Loading

bool CUIAuto2::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIAuto2");
    const auto close = [this] { Close(); };
    m_start = bind.Button("Btn_Start").OnClick([this] { OnStart(); });
    // ReceiveMessage lets these three through while a hunt runs; a button that must work then has
    // to be added here.
    m_alwaysUsable = {m_start, bind.Button("Btn_AutoEnd").Caption(GetUIString(675)).OnClick(close),
                      bind.Button("Btn_Close").OnClick(close)};
    // SaveOptions writes the options in effect, not the draft, so the draft has to be applied
    // first.
    bind.Button("Btn_Save").Caption(GetUIString(1014)).OnClick([this] {
        ApplyOptions();
        SaveOptions();
    });
    m_timeLeft = bind.Text("szPlayTimeSet");
    Label(bind, "szAutoUse", 674);
    Label(bind, "szName", 658);

    // The Bind methods below append to this list, so it is emptied before them; a second Load
    // would otherwise keep the entries of the first.
    m_checks.clear();
    BindSkills(bind);
    BindFight(bind);
    BindLooting(bind.Within("base_looting"));
    BindItems(bind);
    FillAreas(bind);
    BindChooser(bind);

    // Both ways end in g_AutoHunt.options, from which ShowOptions then fills the draft and the
    // controls.
    if (!LoadAutoHuntOptions(g_AutoHunt.options))
        ResetOptions();
    ShowOptions();
    return true;
}

// Ties the controls of one place to its choice number. The handlers keep the number rather than
// the place, and use it for the draft as well.
void CUIAuto2::BindPlace(const ChildBinder& bind, int choice, std::string_view cell, std::string_view value,
                         std::string_view open, std::string_view clear)
{
    Place& place = m_places[static_cast<size_t>(choice)];
    place.icon.reset();
    place.cell = bind.Control(cell);
    place.value = bind.Text(value).On(UIMessage::TextLeftPress, [this, choice] { BeginEdit(choice); });
    place.value->SetClickable(true);
    place.open = bind.Button(open).OnClick([this, choice] { OpenChooser(choice); });
    bind.Button(clear).OnClick([this, choice] { Forget(choice); });
}

// The button writes straight into the flag, and m_checks keeps the flag's address for ShowOptions.
// The flags lie in m_draft, which may therefore be assigned to but must stay where it is.
void CUIAuto2::BindCheck(const ChildBinder& bind, std::string_view id, bool& flag)
{
    CJ8UIButton* button = bind.Button(id);
    Listen(*button, UIMessage::Click, [button, &flag] { flag = button->IsChecked(); });
    m_checks.push_back({button, &flag});
}

void CUIAuto2::BindSkills(const ChildBinder& bind)
{
    Label(bind, "szTitle_0", 659);
    Label(bind, "szOrder", 727);
    BindCheck(bind, "ckBtn_order", m_draft.skills.inOrder);
    for (int choice = 0; choice < Options::kTechniqueChoice; ++choice)
    {
        // Choices run on through the groups, while the controls count from 0 in each. Choice 7 is
        // in base_skill_1, since 7 / 5 = 1, and is number 2 there, since 7 % 5 = 2.
        const ChildBinder group =
            bind.Within(ChildBinder::NumberedID("base_skill_%d", choice / kSkillsPerGroup));
        const auto id = [number = choice % kSkillsPerGroup](std::string_view pattern) {
            return ChildBinder::NumberedID(pattern, number);
        };
        Label(group, id("szSec_%d"), 677);
        BindPlace(group, choice, id("imSlot_%d"), id("szSkilltime_%d"), id("Btn_Slot_%d"),
                  id("Btn_Slot_Close_%d"));
    }
}

void CUIAuto2::BindFight(const ChildBinder& bind)
{
    const ChildBinder range = bind.Within("base_range_fury");
    Label(range, "szTitle", 761);
    Label(range, "szAttackRange", 666);
    Label(range, "szFury", 762);
    BindCheck(range, "ckBtn_0", m_draft.range.limited);
    BindCheck(range, "ckBtn_1", m_draft.technique.use);
    BindPlace(range, Options::kTechniqueChoice, "imSlot", "szRange_value", "Btn_Open", "Btn_Close");

    const ChildBinder reaction = bind.Within("base_pkoption");
    Label(reaction, "szTitle", 661);
    m_reaction = reaction.Text("sz_pkmsg").On(UIMessage::TextLeftPress, [this] { OpenReactions(); });
    m_reaction->SetClickable(true);
    m_reactions = bind.Control("base_pk").Hide();
    // The index of the line that is pressed becomes the reaction itself.
    m_reactionTexts =
        bind.Within(*m_reactions).Texts<4>("msg_%d").On(UIMessage::TextLeftPress, [this](int entry) {
            ChooseReaction(static_cast<Options::Reaction>(entry));
        });
    for (size_t i = 0; i < m_reactionTexts.size(); ++i)
    {
        m_reactionTexts[i]->SetString(GetUIString(kTextReactions[i]));
        m_reactionTexts[i]->SetClickable(true);
    }

    const ChildBinder mixing = bind.Within("base_chamhap");
    Label(mixing, "szTitle", 664);
    LabelAll(mixing, "szChamhap_%d", kTextMixing);
    m_mixing = mixing.Buttons<3>("ckBtn_%d").OnClick([this](int button) {
        ChooseMixing(static_cast<size_t>(button));
    });
}

void CUIAuto2::BindLooting(const ChildBinder& bind)
{
    Label(bind, "szTitle", 660);
    LabelAll(bind, "szLooting_%d", kTextLooting);
    Options::Looting& looting = m_draft.looting;
    BindCheck(bind, "ckBtn_0", looting.plain);
    BindCheck(bind, "ckBtn_1", looting.equipment);
    BindCheck(bind, "ckBtn_2", looting.unappraised);
    BindCheck(bind, "ckBtn_3", looting.finest);

    for (size_t i = 0; i < m_looting.size(); ++i)
    {
        LootingSlot& slot = m_looting[i];
        slot.name = bind.Text(Numbered("szItemName_%d", i));
        slot.button = bind.Button(Numbered("btn_add_%d", i)).OnClick([this, i] { OnLootingButton(i); });
        slot.image = bind.Image(Numbered("img_name_%d", i));
        slot.image->SetColor(kMessageRed);
        slot.until = bind.Text(Numbered("sz_time_%d", i)).Caption(GetUIString(917));
    }
}

void CUIAuto2::BindItems(const ChildBinder& bind)
{
    const ChildBinder character = bind.Within("base_chr");
    Label(character, "szTitle", 663);
    Label(character, "szItem_use_0", 682);
    Label(character, "szItem_use_1", 683);
    LabelAll(character, "szChr_%d", kTextCharacter);
    Options::CharacterItems& items = m_draft.character;
    // The buttons are numbered by item, but the flags are not, so kFlagOfItem finds the flag.
    // Buttons 7 and 8 are bound separately below, so the items must not reach that far.
    for (size_t i = 0; i < items.items.size(); ++i)
        BindCheck(character, Numbered("ckBtn_%d", i), items.flags[Options::CharacterItems::kFlagOfItem[i]]);
    BindCheck(character, "ckBtn_7", m_draft.revive);
    BindCheck(character, "ckBtn_8", items.flags.back());  // whether it goes home

    const ChildBinder pet = bind.Within("base_pet");
    Label(pet, "szTitle", 665);
    Label(pet, "szItem_use", 682);
    LabelAll(pet, "szPet_%d", kTextPet);
    for (size_t i = 0; i < m_draft.pet.flags.size(); ++i)
        BindCheck(pet, Numbered("ckBtn_%d", i), m_draft.pet.flags[i]);

    // Takes the choices from first up to, but not including, end. The controls of each group are
    // numbered from 0, hence the subtraction.
    const auto bindPlaces = [this](const ChildBinder& group, int first, int end, std::string_view value) {
        for (int choice = first; choice < end; ++choice)
        {
            const auto number = static_cast<size_t>(choice - first);
            BindPlace(group, choice, Numbered("imSlot_%d", number), Numbered(value, number),
                      Numbered("Btn_Open_%d", number), Numbered("Btn_Close_%d", number));
        }
    };
    bindPlaces(character, Options::kFirstCharacterChoice, Options::kFirstPetChoice, "szChrSet_%d");
    bindPlaces(pet, Options::kFirstPetChoice, Options::kChoiceCount, "szPetSet_%d");
}

// The groups stand one under the other in their areas.
void CUIAuto2::FillAreas(const ChildBinder& bind)
{
    // One list for each area, from top to bottom; a group's place in its list decides where it
    // stands.
    const std::vector<std::string_view> groups[kAreaCount] = {
        {"base_skill_0", "base_skill_1", "base_skill_2"},
        {"base_range_fury", "base_pkoption", "base_looting", "base_chamhap"},
        {"base_chr", "base_pet"}};
    for (size_t area = 0; area < kAreaCount; ++area)
    {
        ScrolledPane& pane = m_panes[area];
        pane.Attach(*this, *bind.Control(Numbered("area_%d", area)),
                    *bind.ScrollBar(Numbered("scbar_%d", area)), kScrollStep);
        const Point top = pane.Content().GetPos();
        int height = 0;
        for (const std::string_view id : groups[area])
        {
            CJ8UIBase* group = bind.Control(id);
            group->SetParent(&pane.Content());
            // Each group starts at the content's own position plus the height used so far.
            group->SetPos(top + Point{0, height});
            group->SetClipRect(*pane.Content().GetClipRect());
            height += group->GetHeight() + kGroupGap;
        }
        // The last group needs no gap beneath it. Groups 100 and 80 high stand at 0 and 110 and
        // leave height at 200, so the content is 190 high.
        pane.SetContentHeight(height - kGroupGap);
    }

    // Two edit boxes serve all the places; BeginEdit moves one of them over the value that is
    // pressed.
    m_edits = bind.GetAll<CJ8UIEdit, 2>("EditBox_%d");
    for (size_t i = 0; i < m_edits.size(); ++i)
        m_typing[i].Bind(*this, nullptr, *m_edits[i], [this](const std::string& text) { TakeEdit(text); });
}

// ---- The options

void CUIAuto2::ApplyOptions()
{
    Options& applied = g_AutoHunt.options;
    // The whole draft takes effect at once, flags and values included; the former options are
    // needed only for the comparison below.
    Options former = std::exchange(applied, m_draft);
    // What is the same item as before keeps its stack.
    for (int choice = 0; choice < Options::kChoiceCount; ++choice)
        if (former.ChoiceAt(choice).itemId == applied.ChoiceAt(choice).itemId)
            applied.ChoiceAt(choice) = former.ChoiceAt(choice);
}

// The file is the account's. What another character has chosen, or what has been used up, stays in it until
// the player takes or empties its place.
void CUIAuto2::SaveOptions()
{
    // The gaps are filled in a copy, so the hunt itself does not get back an item that only the
    // file remembers.
    Options saved = g_AutoHunt.options;
    Options former;
    if (LoadAutoHuntOptions(former))
        for (int choice = 0; choice < Options::kChoiceCount; ++choice)
            if (saved.ChoiceAt(choice).itemId == 0 && !m_forgotten.contains(choice))
                saved.ChoiceAt(choice) = former.ChoiceAt(choice);
    SaveAutoHuntOptions(saved);
    m_forgotten.clear();
}

void CUIAuto2::ShowOptions()
{
    // Items that the table does not know are removed from the options in effect, not just from the
    // draft, so they are neither sent nor saved again.
    for (int32_t& itemId : g_AutoHunt.options.looting.itemIds)
        if (!ItemTable::Find(itemId))
            itemId = 0;

    // Whatever was changed in the draft but not applied is lost here. The assignment leaves the
    // addresses in m_checks valid.
    m_draft = g_AutoHunt.options;
    m_forgotten.clear();
    for (int choice = 0; choice < Options::kChoiceCount; ++choice)
    {
        ShowValue(choice);
        ShowIcon(choice);
    }
    for (const Check& check : m_checks)
        check.button->SetChecked(*check.flag);
    for (size_t slot = 0; slot < m_looting.size(); ++slot)
        ShowLootingItem(slot);
    // A stored value that belongs to no button leaves all three unchecked.
    for (size_t i = 0; i < m_mixing.size(); ++i)
        m_mixing[i]->SetChecked(kMixingOfButton[i] == m_draft.mixing);
    ShowReaction(m_draft.reaction);
}

// The technique, and whether a pet is revived, stay as they are.
void CUIAuto2::ResetOptions()
{
    DeleteAutoHuntFile();
    // The copy is needed because the assignment below sets all that it does not name back to its
    // default, including the pet flag that is read from the copy afterwards.
    const Options former = g_AutoHunt.options;
    g_AutoHunt.options = {.technique = former.technique, .reaction = Options::Reaction::UseItem};
    g_AutoHunt.options.pet.flags[3] = former.pet.flags[3];
}

void CUIAuto2::OnStart()
{
    // SendStartStop reads the options in effect, so the draft must be applied before either
    // request.
    ApplyOptions();
    if (g_AutoHunt.running)
    {
        CAutoHunter::SendStartStop(false);
        return;
    }
    // After a refusal the window stays open, so that the player can put things right. The options
    // are saved in both cases, but not when a hunt is being stopped.
    if (CAutoHunter::SendStartStop(true))
        Close();
    SaveOptions();
    constexpr int32_t kMessageLootingEndsSoon = 53200;
    if (IsLootingSlotExpiring())
        Refuse(kMessageLootingEndsSoon);
}

void CUIAuto2::ShowReaction(Options::Reaction reaction)
{
    // A number outside the list, which loaded options might hold, leaves the text as it was. A
    // negative one becomes a huge size_t and fails the same test.
    if (const auto entry = static_cast<size_t>(reaction); entry < m_reactionTexts.size())
        m_reaction->SetString(m_reactionTexts[entry]->GetString());
}

void CUIAuto2::ChooseReaction(Options::Reaction reaction)
{
    // Only the draft changes; the reaction counts once ApplyOptions has run.
    m_draft.reaction = reaction;
    ShowReaction(reaction);
    m_reactions->SetVisible(false);
}

// An earlier choice that has not taken effect is forgotten.
void CUIAuto2::OpenReactions()
{
    m_draft.reaction = g_AutoHunt.options.reaction;
    m_reactions->SetPos(m_reaction->GetPos() - Point{5, 0});
    m_reactions->SetParent(this);
    m_reactions->SetVisible(true);
}

void CUIAuto2::CloseReactions()
{
    m_reactions->SetVisible(false);
    // OpenReactions has put the reaction in effect back into the draft, so closing the list
    // without a choice shows that one.
    ShowReaction(m_draft.reaction);
}

void CUIAuto2::ChooseMixing(size_t button)
{
    m_draft.mixing = kMixingOfButton[button];
    // All the buttons are set, not only the one pressed, so exactly one stays checked even if it
    // was checked before and the click has just cleared it.
    for (size_t i = 0; i < m_mixing.size(); ++i)
        m_mixing[i]->SetChecked(i == button);
}

// ---- Values

void CUIAuto2::BeginEdit(int choice)
{
    // Must come before m_edited changes, or a number still being typed for the previous place
    // would go to the new one.
    CommitEdit();
    m_edited = choice;
    // The first box serves the skills and the technique, the second the character and the pet.
    const size_t field = choice < Options::kFirstCharacterChoice ? 0 : 1;
    const CJ8UIString& value = *m_places[static_cast<size_t>(choice)].value;
    m_edits[field]->SetParent(value.GetParent());
    m_edits[field]->SetPos(value.GetPos());
    // The box opens empty. Leaving it so keeps the old value, because TakeEdit ignores an empty
    // text.
    m_typing[field].Begin("");
}

void CUIAuto2::TakeEdit(const std::string& text)
{
    // Only digits count, so "-5" or "3a" leaves the value alone.
    const bool isNumber = !text.empty() && text.find_first_not_of("0123456789") == std::string::npos;
    if (!isNumber)
        return;
    // A number that ParseNumber cannot give, such as one too large, counts as the largest int32_t.
    // Limit then brings it down to 999 for the timed choice and to 100 for the other items of
    // character and pet.
    m_draft.ValueAt(m_edited) = Limit(m_edited, ParseNumber<int32_t>(text).value_or(INT32_MAX));
    ShowValue(m_edited);
}

void CUIAuto2::CommitEdit()
{
    for (size_t field = 0; field < m_typing.size(); ++field)
        if (m_typing[field].IsOpen())
        {
            // The text has to be taken before the box is closed.
            TakeEdit(m_edits[field]->GetString());
            m_typing[field].End();
        }
}

void CUIAuto2::ShowValue(int choice)
{
    m_places[static_cast<size_t>(choice)].value->SetNumber(m_draft.ValueAt(choice));
}

// ---- The window

void CUIAuto2::SetVisible(bool visible)
{
    // While the shop is visible, this window can be neither opened nor closed.
    if (g_pUIHandler->IsAnyVisible<CUIPersonShop>())
    {
        Refuse(kMessageFinishFirst);
        return;
    }

    // Ends the typing without TakeEdit, so a number not yet committed is dropped here.
    for (EditableText& typing : m_typing)
        typing.End();
    EndItemSearch();
    if (visible)
    {
        CloseChooser();
        m_reactions->SetVisible(false);
        for (ScrolledPane& pane : m_panes)
            pane.ScrollTo(0);
        // During a hunt the draft is left alone, so a reaction chosen for the next hunt outlasts
        // closing and opening the window.
        if (!g_AutoHunt.running)
            ShowOptions();
        RefreshSlots();
        ShowTimeLeft();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIAuto2::Tick()
{
    // What changes while the window is hidden is noticed at the first tick after it is shown, as
    // the remembered values stay untouched until then.
    if (!IsVisible())
        return;
    if (Changed(m_startStops, g_AutoHunt.running))
        m_start->SetText(GetUIString(g_AutoHunt.running ? kTextStop : kTextStart));
    if (Changed(m_learned, g_SkillBook))
        RefreshSlots();
    ShowTimeLeft();
    CJ8UIBase::Tick();
}

void CUIAuto2::ShowTimeLeft()
{
    // A minute that has begun counts in full: 60 seconds give 1, 61 give 2, and only 0 gives 0.
    const uint32_t minutes = g_AutoHunt.secondsLeft / 60 + (g_AutoHunt.secondsLeft % 60 != 0);
    // Called on each tick while visible, so the text is built anew only when the minute changes.
    if (m_minutesShown == minutes)
        return;
    m_minutesShown = minutes;

    std::string text = std::to_string(minutes);
    if (const std::string& unit = GetTableString(kTextMinute); minutes > 0 && !unit.empty())
        text += " " + unit;
    // Because of the rounding, 1 stands for anything from 1 to 60 seconds, and the text says so.
    if (minutes == 1)
        text += GetUIString(kTextOrLess);
    m_timeLeft->SetString(text);
}

bool CUIAuto2::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // Other messages pass even during a hunt. Returning true below keeps the click from the
    // handlers bound in Load, so saving is refused as well.
    const bool changesOptions = message == UIMessage::Click || message == UIMessage::TextLeftPress;
    if (g_AutoHunt.running && changesOptions && std::ranges::count(m_alwaysUsable, sender) == 0)
    {
        Refuse(kMessageNotDuringHunt);
        // The reaction can be chosen all the same, for the next hunt.
        if (sender != m_reaction && std::ranges::count(m_reactionTexts, sender) == 0)
            return true;
    }
    return CJ8UIBase::ReceiveMessage(sender, message);
}

// A check button has changed by the time that it reports a click.
bool CUIAuto2::IsOnCheck(Point point) const
{
    // Hidden buttons must not count, or a press on whatever is shown in their place would be
    // refused.
    const auto isHit = [point](const CJ8UIButton* button) {
        return button->IsShown() && button->IsHit(point);
    };
    return std::ranges::any_of(m_checks, isHit, &Check::button) || std::ranges::any_of(m_mixing, isHit);
}

MouseResult CUIAuto2::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    // The order from here on matters: the picked item follows the mouse first, then open lists and
    // typing are settled, and only what is left reaches the ordinary controls.
    CUIItemWndBase::DragPickedItem(point, false);
    if (flags & mouse::kLeftPress)
    {
        // A press beside the open list closes it and then goes on to what lies under the mouse,
        // since the test further down no longer finds the list visible.
        if (m_reactions->IsVisible() && !m_reactions->IsIn(point))
            CloseReactions();
        // Every left press commits the number being typed before any button acts, so pressing save
        // or start already includes it.
        CommitEdit();
        if (CUIItemWndBase::IsItemPicked() && IsIn(point))
            CUIItemWndBase::CancelPickedItem();
    }
    if (TakeChooserMouse(flags, point))
        return kMouseTaken;
    if ((flags & mouse::kLeftPress) && m_reactions->IsVisible())
    {
        m_reactions->MouseProc(flags, point, previous);  // nothing behind it
        return kMouseTaken;
    }

    // Has to be caught at the press, because refusing the click in ReceiveMessage would leave the
    // button showing the opposite of its flag.
    if (g_AutoHunt.running && (flags & mouse::kLeftPress) && IsOnCheck(point))
    {
        Refuse(kMessageNotDuringHunt);
        return kMouseTaken;
    }
    // Scrolling moves the places, so the chooser that was opened from one of them is closed.
    for (ScrolledPane& pane : m_panes)
        if (pane.TakeWheel(point))
            CloseChooser();
    return CJ8UIBase::MouseProc(flags, point, previous);
}
