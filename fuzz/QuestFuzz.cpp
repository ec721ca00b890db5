// Takes the input as a quest's script, and shows what it declares.

#include "platform/Files.h"
#include "tests/support/TestWorld.h"
#include "windows/quest/UIQuestHelper.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/UIHandler.h"
#include "world/quests/MsInfoMgr.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    // On the heap, so that it ends before the statics that its start has made.
    static const auto world = std::make_unique<TestWorld>();
    platform::SaveFile("quest\\msinfo_1.lua", ByteSpan{data, size});
    if (MsInfo* quest = g_pMsInfoMgr->Load(1))
    {
        quest->kind = QuestKind::Running;
        g_pUIHandler->GetUIQuestHelper()->AddQuest(1, false);
        CUIQuestWindow& book = *g_pUIHandler->GetUIQuestWindow();
        book.SetVisible(true);
        book.SetTab(0);
        const Point firstRow = book.GetPos() + Point{80, 78};
        world->Click(firstRow);
    }
    world->Frames();
    g_pUIHandler->GetUIQuestHelper()->RemoveQuest(1, false);
    g_pMsInfoMgr->Remove(1);
    world->Log().Clear();
    return 0;
}
