/*
 * Puts the question, survey, server move and killer search windows into fixed states and has the
 * gallery take their pictures. The test loads the tables, sets up a player and a CUIHandler, and
 * lends each window to a helper. A helper fills its window through setters or clicks on named
 * controls, then passes it to Gallery::Show under a picture name, so the data must be in place
 * before that call. The server names go into the global g_ServerGroups.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/quest/UIKillerSearch.h"
#include "windows/quest/UIQuestion.h"
#include "windows/quest/UISurvey.h"
#include "windows/shell/UIHandler.h"
#include "world/ServerList.h"
#include "world/player/MyPlayer.h"

namespace
{
void ShowSurvey(Gallery& gallery, CUISurvey& survey)
{
    survey.ShowQuestion(10);
    survey.SetMode(CUISurvey::Mode::Question);
    gallery.Click("btnselect2");
    gallery.Show("survey", survey);
    // The votes add up to the total, 7 + 4 + 1 = 12, and the survey id is that of the question
    // shown before.
    survey.ShowResults({.surveyId = 10, .votes = {7, 4, 1}, .total = 12});
    gallery.Show("survey_results", survey);
}

void ShowServerMove(Gallery& gallery, CUIItemServerMove& move)
{
    // The numbers serve as indexes into the group's servers here and as the list handed to
    // SetServerList below, so both places must agree.
    for (const auto& [id, name] : {std::pair{2, "Willow Bank"}, {4, "Red Cliffs"}})
        g_ServerGroups[0].servers[static_cast<int16_t>(id)].name = name;
    move.SetVisible(true);
    move.SetServerList(std::array<uint8_t, 2>{2, 4});
    gallery.Click("Btn_SelectServer");
    gallery.Show("server_list", move);

    move.SetVisible(true);
    move.SetRequirements({0, 0, 0, 0, 1, 0, 0, 0});
    gallery.Click("Image_check_base");
    gallery.Show("server_move", move);
}

void ShowKillers(Gallery& gallery, CUIKillerSearch& killers)
{
    const KillerEntry located{.dwID = 1,
                              .strName = "Kang",
                              .dwLevel = 30,
                              .byZone = 2,
                              .fPosX = 250,
                              .fPosZ = 230,
                              .byMonth = 5,
                              .byDay = 14,
                              .byMinute = 59};
    // The copy differs from the located entry in id and level alone, which gives two rows with the
    // same name, place and time.
    KillerEntry equal = located;
    equal.dwID = 2;
    equal.dwLevel = 8;
    // The entries go in with ids 3, 2, 1, and the first has nothing but an id and a name. Refresh
    // follows once all are set.
    for (const KillerEntry& entry : {KillerEntry{.dwID = 3, .strName = "Mira"}, equal, located})
        killers.SetEntry(entry);
    killers.Refresh();
    killers.SetVisible(true);
    gallery.Show("killer_search", killers);
}

TEST(Journey, GalleryOfQuestions)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    g_pTableMgr->LoadZoneAndTipTables(0);
    CMyPlayer me;
    me.m_iLevel = 10;
    CUIHandler ui;

    ui.GetUIQuestion()->Ask(CUIQuestion::Family::Slow, 17, 25);
    gallery.Show("question", *ui.GetUIQuestion());
    ShowSurvey(gallery, *ui.GetUISurvey());
    ShowServerMove(gallery, *ui.GetUIItemServerMove());
    ShowKillers(gallery, *ui.GetUIKillerSearch());
}
}  // namespace
