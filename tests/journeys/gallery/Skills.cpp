/*
 * Photographs the skill book and the tooltips of skills, items and plain text. Both tests build on
 * GameGallery, which loads the tables and gives the player fixed class, level and attributes. The
 * first test fills the global g_SkillBook before it opens the book. All tooltip pictures go
 * through the one g_pUITooltip, so each must be taken before the next text replaces it.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "ui/J8UITooltip.h"
#include "windows/character/UINewChosicInfo.h"
#include "windows/character/UISingong.h"
#include "windows/character/UISkillItem.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
// A gallery with the game's tables, its windows and a swordsman to judge by.
struct GameGallery : Gallery
{
    // The player and the windows are members, so they already exist when this body loads the
    // tables.
    GameGallery()
    {
        g_pTableMgr->LoadGameTables(0);
        me.m_iClass = 53;
        me.m_iLevel = 12;
        me.m_info.attributes = {20, 15, 15, 10, 10, 10};
        me.m_skillDamage = {.skillRate = 100, .damageScale1 = 1, .damageScale2 = 1};
    }

    void ShowTooltip(std::string_view name, CUIItemIcon& icon)
    {
        // The icon fills the shared tooltip, and the other overload then pins and photographs it.
        icon.ShowTooltip();
        ShowTooltip(name);
    }

    // With what it holds.
    void ShowTooltip(std::string_view name)
    {
        g_pUITooltip->SetPinned(true);
        g_pUITooltip->GetChildByID("Button_Close")->SetVisible(false);
        // A fixed place keeps the picture the same wherever the icon lies.
        g_pUITooltip->SetPos(100, 50);
        Show(name, *g_pUITooltip);
    }

    CMyPlayer me;
    CUIHandler windows;
};

TEST(Journey, GalleryOfSkills)
{
    GameGallery gallery;
    g_SkillBook.SetRow(0, 7001);
    g_SkillBook.SetRowPoints(0, {2, 1, 3}, LearnedTechnique::kPromotedAllowance);
    const int levels[] = {6, 10, 2, 1, 0};
    // Cell 0 gets item 7101 at level 6, cell 2 gets 7103 at level 2, and the last cell gets 7105
    // at level 0.
    for (int cell = 0; cell < std::ssize(levels); ++cell)
        g_SkillBook.SetRowItem(0, cell, 7101 + cell, levels[cell]);
    // This row gets no items, unlike row 0.
    g_SkillBook.SetRow(1, 7002);
    g_SkillBook.AddArt(0, 7301, 6);
    g_SkillBook.AddArt(art_code::kMovement, 7302, 2);
    g_SkillBook.AddArt(art_code::kFirstFury, 7401);
    g_SkillBook.lockLevel = 1;
    g_SkillBook.availablePoints = 3;
    g_SkillBook.experience = 12345;
    CUISingong& book = *g_pUIHandler->GetUISingong();
    book.SetVisible(true);
    gallery.RunFor(0.5);

    // Set after the half second above has run, so that none of the 90 is spent on it.
    g_SkillBook.SetCellCooldown(0, 3, 90);
    gallery.Click("Button_Chosic_0");
    gallery.Show("skill_panel", *book.GetPanel(0));
    gallery.Show("skill_book", book);
    gallery.ShowTooltip("tooltip_skill", *book.GetPanel(0)->GetIcon(2));
    const UIPtr<CUISkillItem> art = MakeUI<CUISkillItem>();
    art->SetSkill({.itemId = 7301}, 6, IconKind::Shinkung);
    gallery.ShowTooltip("tooltip_inner_art", *art);
    // No icon supplies this text, hence the overload that takes only a name.
    g_pUITooltip->SetText("Opens the skill book.");
    gallery.ShowTooltip("tooltip_text");
}

TEST(Journey, GalleryOfItemTooltips)
{
    GameGallery gallery;
    ItemInstance sabre{.itemId = 1002, .count = 1, .options = {1, 2}};
    sabre.options[25] = 2;  // appraised, with the first outcome
    sabre.options[26] = 1;
    // The icon is a temporary. It lives until the end of the statement, and so through the
    // picture.
    gallery.ShowTooltip("tooltip_weapon", *CUIItemIcon::Create(sabre, nullptr));
    gallery.ShowTooltip("tooltip_set_piece", *CUIItemIcon::Create({.itemId = 2001, .count = 1}, nullptr));

    // Two values share the count: 80 in the low byte and 95 in the next, together 95 * 256 + 80 =
    // 24400.
    ItemInstance fox{.itemId = 6001, .grade = 5, .count = 80 | 95 << 8, .options = {60, 0, 20, 0, 120}};
    // The five letters take options 16 to 20. Those after them stay zero from the initialiser.
    std::ranges::copy(std::string_view("Ember"), fox.options.begin() + 16);
    gallery.ShowTooltip("tooltip_pet", *CUIItemIcon::Create(fox, nullptr));
}
}  // namespace
