/*
 * Photographs the login window, the server list and the server plate, which are loaded from their
 * layout files through Gallery::Open.
 */
#include "procedures/login/UILogin.h"
#include "procedures/login/UIServerSelect.h"
#include "tests/journeys/gallery/Gallery.h"
#include "ui/J8UITooltip.h"
#include "windows/shell/UIServerInfo.h"
#include "world/ServerList.h"

TEST(Journey, GalleryOfTheLogIn)
{
    Gallery gallery;

    auto& login = gallery.Open<CUILogin>("UI\\Login.uif");
    gallery.Click("edit_id");
    // The typed text goes to the field that the click has just focused.
    gallery.Type("바람의검");
    gallery.Show("login", login);

    g_ServerGroups = {
        {0, {.name = "East"}}, {1, {.name = "West"}}, {2, {.name = "South"}}, {3, {.name = "North"}}};
    int16_t id = 0;
    for (const char* name : {"Plum Blossom", "Willow Bank", "Red Cliffs", "Jade Gate", "Old Harbour",
                             "Snow Pass", "Singing Sands", "Cloud Terrace", "Iron Bridge", "Lotus Lake"})
    {
        // The third value runs 12, 49, 86, 8 and so on, and stays below the 100 beside it for
        // these ten ids. The last is false for id 4, Old Harbour, alone.
        g_ServerGroups[0].servers[id] = {id, name, (id * 37 + 12) % 115, 100, id % 6, id != 4};
        ++id;
    }
    auto& servers = gallery.Open<CUIServerSelect>("UI\\ui_ServerSelect.uif");
    servers.FillServerWindow();
    gallery.Click("Area_Server5");
    gallery.Show("server_select", servers);

    g_strServerName = "Plum Blossom";
    auto& plate = gallery.Open<CUIServerInfo>("UI\\ui_serverview.uif");
    gallery.MoveMouse(gallery.Find("test_exp")->GetRegion().Center());
    EXPECT_EQ(g_pUITooltip->GetLineCount(), 5);
    // Takes the pointer off the plate, so the tooltip just checked is not in the picture.
    gallery.MoveMouse({});
    gallery.Show("server_info", plate);
}
