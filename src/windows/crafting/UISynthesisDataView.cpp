/*
 * Shows running statistics about fights, automatic hunting, gained items and skills, each on its
 * own tab. While the window is visible, Tick reads g_pPlayStats for the selected tab only, so a
 * tab catches up once it is chosen. The combat and hunt tabs skip their work while the record
 * equals the one last shown. The item and skill lists go through SyncRows, which rebuilds the
 * lines only when the ids differ, and the amounts are then written into the existing lines. Load
 * has to come first, as it binds the texts, pages and panes that everything else uses.
 */
#include "windows/crafting/UISynthesisDataView.h"

#include "base/Changed.h"
#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/Money.h"
#include "world/CurrentZone.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

#include <fmt/chrono.h>

namespace
{
using Group = CPlayStats::Group;
using Texts = std::span<CJ8UIString* const>;

// The captions used at more than one point in the code have a name here; the others stand as bare
// ids in the lists below.
constexpr int32_t kTextAllFights = 941;
constexpr int32_t kTextBasicAttacks = 976;
constexpr int32_t kTextSkills = 184;
constexpr int32_t kTextElapsed = 968;
constexpr int32_t kTextReset = 969;
constexpr int32_t kTextOwnSkills = 988;
constexpr int32_t kTextSkillsSuffered = 989;

// The captions "String_Title_0" and so on; 0 leaves one out.
constexpr std::array kWindowTitles{938, 939, 940};
// The position in the list is the number in the control's name, so an entry cannot be removed
// without shifting those after it. The 0 at position 19 leaves "String_Title_19" alone and keeps
// 972 at "String_Title_20".
constexpr std::array kCombatTitles{941, 942, 943, 944, 945, 946, 947, 948, 949, 950, 951, 952, 953, 954,
                                   955, 964, 965, 966, 967, 0,   972, 971, 973, 974, 971, 975, 983};
constexpr std::array kHuntTitles{941, 942, 943, 944, 945, 977, 978, 701,
                                 979, 980, 972, 971, 973, 974, 971, 975};
constexpr std::array kItemTitles{977, 978, kTextElapsed, 981, 982, 993, 994};
constexpr std::array kSkillTitles{kTextOwnSkills, 985, 986, 987, 983};

constexpr int kRowHeight = 25;
constexpr const char* kFontName = "Arial Black";
constexpr int kFontHeight = 10;

void SetTitles(const ChildBinder& bind, std::span<const int32_t> textIds)
{
    // The number goes up for a 0 as well, which keeps ids and controls in step.
    for (int number = 0; const int32_t textId : textIds)
    {
        if (textId != 0)
            bind.Text(ChildBinder::NumberedID("String_Title_%d", number)).Caption(GetUIString(textId));
        ++number;
    }
}

// Laying a text out anew is slow.
void SetText(CJ8UIString& control, const std::string& text, const std::string& tooltip = {})
{
    if (control.GetString() != text)
        control.SetString(text);
    if (control.GetTooltipText() != tooltip)
        control.SetTooltipText(tooltip);
}

// Rounded, with the whole number in its tooltip.
void ShowAmount(CJ8UIString& control, int64_t amount)
{
    SetText(control, FormatMoneyUnit(amount), FormatNumber(amount));
}

void ShowPercent(CJ8UIString& control, float percent)
{
    SetText(control, fmt::format("{:.2f} %", percent));
}

// Every second value belongs to the same side.
void ShowHits(Texts values, const CPlayStats::Attacks& attacks, const CPlayStats::Hits& hits)
{
    // The caller passes a span that starts at the value of one side, so the steps of two skip the
    // other side's values. The last index used is 8, so the span needs at least nine values.
    ShowPercent(*values[0], attacks.Share(hits));
    SetText(*values[2], FormatNumber(hits.count));
    ShowAmount(*values[4], hits.damage);
    // Smallest and largest hit in short form, with the full numbers in the tooltip.
    SetText(*values[6], fmt::format("{}/{}", FormatMoneyUnit(hits.minimum), FormatMoneyUnit(hits.maximum)),
            fmt::format("{}/{}", FormatNumber(hits.minimum), FormatNumber(hits.maximum)));
    SetText(*values[8], FormatNumber(hits.Average()));
}

// The first values of two of the tabs.
void ShowFights(Texts values, const CPlayStats::RecordSet& record)
{
    const CPlayStats::Attacks& own = record.sides[CPlayStats::kOwnSide];
    const CPlayStats::Attacks& others = record.sides[CPlayStats::kOtherSide];
    // The order here is that of the texts "String_0" to "String_7", which is why the combat and
    // the hunt page must both begin with these eight values.
    const int64_t amounts[] = {own.Attempts(), own.HitCount(), others.Attempts(), others.misses,
                               own.misses,     record.kills,   others.misses,     record.deaths};
    for (size_t i = 0; i < std::size(amounts); ++i)
        ShowAmount(*values[i], amounts[i]);
}

std::string OwnZoneName()
{
    const ZoneTableRow* zone = GetCurrentZone();
    return zone ? zone->name : "?";
}

CJ8UIString* AddText(CJ8UIBase& pane, int row, int left, int width, uint32_t style)
{
    CJ8UIString& text = pane.CreateChild<CJ8UIString>();
    text.SetFont(kFontName, kFontHeight);
    text.SetStyle(style);
    // The region is not relative to the pane, so the pane's position is added. Row 3 begins 3 * 25
    // = 75 below it.
    text.SetRegion(Rect::At(pane.GetPos() + Point{left, row * kRowHeight}, {width, kRowHeight}));
    return &text;
}

CUIItemIcon& AddIcon(CJ8UIBase& pane, int row, const ItemInstance& item, IconKind kind)
{
    UIPtr<CUIItemIcon> icon = MakeUI<CUIItemIcon>();
    icon->SetItem(item, kind);
    icon->SetPos(pane.GetPos() + Point{0, row * kRowHeight});
    icon->SetRegion(Rect::At(icon->GetPos(), {kRowHeight, kRowHeight}));
    icon->SetVisible(true);
    // The pane takes over the icon, so the reference returned is good only as long as the pane
    // keeps its children.
    return static_cast<CUIItemIcon&>(pane.Adopt(std::move(icon)));
}

std::string SkillName(int32_t skillId)
{
    // The table goes first; only an id without a row there is compared with the two special ids.
    // Anything else becomes "?".
    if (const SkillTableRow* skill = SkillTable::Find(skillId))
        return skill->name;
    if (skillId == CPlayStats::kBasicAttack)
        return GetUIString(kTextBasicAttacks);
    return skillId == CPlayStats::kOverTime ? cp949::FromUtf8("지속적 공격") : "?";
}

// Makes the lines anew when they are about other things than before, and keeps the place in the list.
template <class Row, class Entry, class AddRow>
void SyncRows(ScrolledPane& pane, std::vector<Row>& rows, const std::vector<Entry>& entries,
              const AddRow& addRow)
{
    // Only ids, their order and their number count. Rows for 7 and 9 stay while just the amounts
    // change, but entries 7, 9 and 12 cause a rebuild. Afterwards rows[i] belongs to entries[i],
    // which the callers rely on when they fill in the values.
    if (std::ranges::equal(rows, entries, {}, &Row::id, &Entry::id))
        return;
    // Read before the pane is emptied and put back once the new height is set.
    const int position = pane.GetPosition();
    pane.Clear();
    // The rows hold plain pointers to texts in the pane, so both have to be emptied together.
    rows.clear();
    // The size before the push is the index of the new row: 0 for the first, and so on.
    for (const Entry& entry : entries)
        rows.push_back(addRow(static_cast<int>(rows.size()), entry.id));
    pane.SetContentHeight(static_cast<int>(rows.size()) * kRowHeight);
    pane.ScrollTo(position);
}
}  // namespace

CUISynthesisDataView::CUISynthesisDataView() : CJ8UIBase(Escape::Closes) {}

bool CUISynthesisDataView::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUISynthesisDataView").Optional();
    bind.Button("ButtonExit").OnClick([this] { SetVisible(false); });
    bind.Text("String_Title").Caption(GetUIString(937));
    bind.Text("String_Notice").Caption(GetUIString(995));
    SetTitles(bind, kWindowTitles);
    m_gmText = bind.Text("String_GM").Caption(GetUIString(984)).Hide();
    m_gmMark = bind.Image("Image_GM").Hide();
    m_tabMark = bind.Image("Image_Mask");
    // SelectTab uses the pages and tab areas that are bound here, so this has to come before it.
    BindPages(bind);
    SelectTab(Tab::Combat);
    return true;
}

void CUISynthesisDataView::BindPages(const ChildBinder& bind)
{
    const auto tabs = bind.Areas<kTabCount>("Area_Tab_%d").On(UIMessage::IconLeftPress, [this](int tab) {
        OnTabPress(static_cast<Tab>(tab));
    });
    std::ranges::copy(tabs, m_tabs.begin());
    m_pages = bind.Controls<kTabCount>("Base_%d");
    // The index is captured by value, so each page's reset button keeps its own tab.
    for (size_t i = 0; i < kTabCount; ++i)
        bind.Within(*m_pages[i]).Button("Button_0").Caption(GetUIString(kTextReset)).OnClick([this, i] {
            Reset(static_cast<Tab>(i));
        });

    const ChildBinder combat = bind.Within(*m_pages[0]);
    SetTitles(combat, kCombatTitles);
    // SetTitles has just given this text the caption 941, that of all fights. It is kept because
    // ShowNextSet and Reset change it along with m_set.
    m_setTitle = combat.Text("String_Title_0");
    m_combat = combat.Texts<kCombatValues>("String_%d");
    combat.Button("Button_1").OnEachClick([this] { ShowNextSet(); });

    const ChildBinder hunt = bind.Within(*m_pages[1]);
    SetTitles(hunt, kHuntTitles);
    m_hunt = hunt.Texts<kHuntValues>("String_%d");

    const ChildBinder items = bind.Within(*m_pages[2]);
    SetTitles(items, kItemTitles);
    m_items = items.Texts<kItemValues>("String_%d");
    m_itemPane.Attach(*this, *items.Area("Area_Item"), *items.ScrollBar("Scr_0"), kRowHeight);

    const ChildBinder skills = bind.Within(*m_pages[3]);
    SetTitles(skills, kSkillTitles);
    // Starts with the caption for the player's own skills, from kSkillTitles; ShowOtherSkills
    // swaps it.
    m_skillTitle = skills.Text("String_Title_0");
    m_skillPane.Attach(*this, *skills.Area("Area_Skill"), *skills.ScrollBar("Scr_0"), kRowHeight);
    skills.Button("Button_1").OnEachClick([this] { ShowOtherSkills(); });

    // A refresh writes nothing while the record equals the initial empty copy, so these zeros are
    // what the player sees until then.
    for (const auto& values : {Texts(m_combat), Texts(m_hunt), Texts(m_items)})
        for (CJ8UIString* value : values)
            value->SetString("0");
}

void CUISynthesisDataView::ShowGMMark()
{
    m_isGM = true;
    m_gmText->SetVisible(true);
    m_gmMark->SetVisible(true);
}

void CUISynthesisDataView::AddObtainedItem(const ItemInstance& item)
{
    // A later item with the same id replaces the earlier one. CreateItemRow reads this when it
    // makes a line, so a line that exists already keeps its icon until the list is rebuilt.
    m_obtained[item.itemId] = item;
}

// ---- The tabs

void CUISynthesisDataView::OnTabPress(Tab tab)
{
    // The skill tab opens only after ShowGMMark has been called; otherwise the press has no
    // effect.
    if (tab != Tab::Skills || m_isGM)
        SelectTab(tab);
}

void CUISynthesisDataView::SelectTab(Tab tab)
{
    // Tick and MouseProc go by m_tab, so it has to match the page made visible here.
    m_tab = tab;
    const auto index = static_cast<size_t>(tab);
    for (size_t i = 0; i < kTabCount; ++i)
        m_pages[i]->SetVisible(i == index);
    m_tabMark->SetPos(m_tabs[index]->GetPos());
}

void CUISynthesisDataView::Reset(Tab tab)
{
    switch (tab)
    {
    case Tab::Combat:
        // The view goes back to all fights, and the title has to follow because only this method
        // and ShowNextSet update it.
        m_set = Group::AllFights;
        m_setTitle->SetString(GetUIString(kTextAllFights));
        return g_pPlayStats->ResetDay(Group::AllFights);
    case Tab::AutoHunting: return g_pPlayStats->ResetDay(Group::AutoHunting);
    // Without the remembered items, lines made later show a plain icon built from the id alone.
    case Tab::Items: m_obtained.clear(); return g_pPlayStats->ResetDay(Group::Items);
    case Tab::Skills: return g_pPlayStats->ResetDay(Group::SkillTables);
    }
}

void CUISynthesisDataView::ShowNextSet()
{
    switch (m_set)
    {
    // Goes round: all fights, basic attacks, skills, and all fights again. The values follow at
    // the next Tick, where the record of the new set is compared with the one shown.
    case Group::AllFights: m_set = Group::BasicAttacks; break;
    case Group::BasicAttacks: m_set = Group::Skills; break;
    default: m_set = Group::AllFights; break;
    }
    m_setTitle->SetString(GetUIString(m_set == Group::AllFights      ? kTextAllFights
                                      : m_set == Group::BasicAttacks ? kTextBasicAttacks
                                                                     : kTextSkills));
}

void CUISynthesisDataView::ShowOtherSkills()
{
    const bool showsOwn = m_skillSide == CPlayStats::kOwnSide;
    m_skillSide = showsOwn ? CPlayStats::kOtherSide : CPlayStats::kOwnSide;
    m_skillTitle->SetString(GetUIString(showsOwn ? kTextSkillsSuffered : kTextOwnSkills));
    // The lines belong to the side shown before. With the rows emptied, the next refresh builds
    // the list for the new side even if both sides have the same ids.
    m_skillPane.Clear();
    m_skillRows.clear();
}

MouseResult CUISynthesisDataView::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    // Only these two tabs have a list to scroll, and each has a pane of its own.
    if (m_tab == Tab::Items)
        m_itemPane.TakeWheel(point);
    else if (m_tab == Tab::Skills)
        m_skillPane.TakeWheel(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUISynthesisDataView::Tick()
{
    if (IsVisible())
        switch (m_tab)
        {
        case Tab::Combat: RefreshCombatTab(); break;
        case Tab::AutoHunting: RefreshHuntTab(); break;
        case Tab::Items: RefreshItemTab(); break;
        case Tab::Skills: RefreshSkillTab(); break;
        }
    CJ8UIBase::Tick();
}

// ---- Fights

void CUISynthesisDataView::RefreshCombatTab()
{
    const CPlayStats::RecordSet& record = g_pPlayStats->GetRecord(m_set);
    // The copy is compared whatever set it came from. If two sets have equal records, the texts on
    // show are already right.
    if (!Changed(m_combatShown, record))
        return;

    // The two sides take turns.
    constexpr size_t kNormal = 8, kCritical = 18, kTotal = 30;
    const Texts values = m_combat;
    ShowFights(values, record);
    for (size_t side = 0; side < record.sides.size(); ++side)
    {
        const CPlayStats::Attacks& attacks = record.sides[side];
        ShowHits(values.subspan(kNormal + side), attacks, attacks.normal);
        ShowHits(values.subspan(kCritical + side), attacks, attacks.critical);
        ShowAmount(*values[kTotal + side], attacks.Damage());
    }
    // The result of localtime lies in storage that a later call may overwrite, so it is copied.
    const std::tm start = *std::localtime(&record.start);
    SetText(*values[28], fmt::format("{:%Y/%m/%d}", start), fmt::format("({:%H:%M:%S})", start));
    SetText(*values[29], record.elapsedText, GetUIString(kTextElapsed));
}

void CUISynthesisDataView::RefreshHuntTab()
{
    // Comes before the early return, because the player can change zones while the record stays
    // the same.
    SetText(*m_hunt[8], OwnZoneName());
    const CPlayStats::RecordSet& record = g_pPlayStats->GetRecord(Group::AutoHunting);
    if (!Changed(m_huntShown, record))
        return;

    ShowFights(m_hunt, record);
    SetText(*m_hunt[9], FormatMoney(record.money));
    SetText(*m_hunt[10], FormatNumber(record.experience));
    SetText(*m_hunt[11], FormatNumber(record.itemUses));
    SetText(*m_hunt[12], record.elapsedText);
}

// ---- Items

void CUISynthesisDataView::RefreshItemTab()
{
    const CPlayStats::ItemTotals& totals = g_pPlayStats->GetItemTotals();
    SetText(*m_items[0], OwnZoneName());
    SetText(*m_items[1], FormatMoney(totals.money));
    SetText(*m_items[2], totals.elapsedText);
    ShowAmount(*m_items[3], totals.count);

    // Collected first, since SyncRows needs the whole list to compare it with the lines on show.
    std::vector<CPlayStats::ItemGain> gains;
    for (size_t i = 0; i < g_pPlayStats->GetItemCount(); ++i)
        gains.push_back(g_pPlayStats->GetItemAt(i));
    SyncRows(m_itemPane, m_itemRows, gains, [this](int row, int32_t id) { return CreateItemRow(row, id); });
    // The line of an item without a table row has no values, so the inner loop passes over it.
    for (size_t i = 0; i < gains.size(); ++i)
        for (CJ8UIString* count : m_itemRows[i].values)
            SetText(*count, std::to_string(gains[i].count));
}

CUISynthesisDataView::Row CUISynthesisDataView::CreateItemRow(int row, int32_t itemId)
{
    const ItemTableRow* item = ItemTable::Find(itemId);
    // The id is kept even though nothing is drawn. Otherwise the rows would never match the
    // entries and SyncRows would rebuild the list at each Tick.
    if (!item)
        return {.id = itemId};

    CJ8UIBase& pane = m_itemPane.Content();
    const auto obtained = m_obtained.find(itemId);
    // The item as it was obtained is preferred, so the icon can show its own properties; if none
    // was recorded, one with only the id stands in.
    CUIItemIcon& icon =
        AddIcon(pane, row, obtained == m_obtained.end() ? ItemInstance{.itemId = itemId} : obtained->second,
                IconKindOf(*item));
    // The amount gained has its own text at the right, so the icon is set to 1 whatever count the
    // obtained item had.
    icon.SetCount(1, true);
    UpdateAppraisalMark(icon);
    AddText(pane, row, 25, 200, text_style::kLineLeft)->SetString(item->name);
    return {.id = itemId, .values = {AddText(pane, row, 225, 92, text_style::kLineRight)}};
}

// ---- Skills

void CUISynthesisDataView::RefreshSkillTab()
{
    std::vector<CPlayStats::SkillEntry> skills;
    for (size_t i = 0; i < g_pPlayStats->GetSkillStatCount(m_skillSide); ++i)
        skills.push_back(g_pPlayStats->GetSkillStatAt(m_skillSide, i));
    SyncRows(m_skillPane, m_skillRows, skills,
             [this](int row, int32_t id) { return CreateSkillRow(row, id); });
    for (size_t i = 0; i < skills.size(); ++i)
    {
        // CreateSkillRow gives every line three values, even for an unknown id, so these indices
        // hold.
        const std::vector<CJ8UIString*>& values = m_skillRows[i].values;
        SetText(*values[0], FormatNumber(skills[i].damagingHits));
        SetText(*values[1], FormatNumber(skills[i].zeroHits));
        ShowAmount(*values[2], skills[i].damage);
    }
}

CUISynthesisDataView::Row CUISynthesisDataView::CreateSkillRow(int row, int32_t skillId)
{
    CJ8UIBase& pane = m_skillPane.Content();
    // An id without a table row gets no icon, but its name and values are still shown. The icon
    // takes the skill id in the place of an item id, and the kind tells how to read it.
    if (SkillTable::Find(skillId))
        AddIcon(pane, row, {.itemId = skillId}, IconKind::Skill);
    // The first 25 units are left for the icon. The columns follow without gaps: name from 25,
    // then 100, 150 and 200, up to 319.
    AddText(pane, row, 25, 75, text_style::kLineLeft)->SetString(SkillName(skillId));
    return {.id = skillId,
            .values = {AddText(pane, row, 100, 50, text_style::kLineCentre),
                       AddText(pane, row, 150, 50, text_style::kLineCentre),
                       AddText(pane, row, 200, 119, text_style::kLineRight)}};
}
