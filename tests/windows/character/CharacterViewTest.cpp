/*
 * Checks what the figure in a character view wears, by the file names of its parts and of the
 * weapon plugged into it. The fixture shows the player's own character; tests change the player's
 * items or try something on, call the view to take it over, and read the model again. A view can
 * also show somebody else, and then the player's items must not reach it.
 */
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIManager.h"
#include "windows/character/UIChr_View.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/PlayerBody.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace sample_item;
using namespace testing;

namespace
{
constexpr int32_t kHat = 2101;

struct CharacterView : Test
{
    CharacterView()
    {
        view.SetPage(CharacterPage::Character);
        view.ShowMyCharacter();
        view.SetVisible(true);
    }

    std::string Part(int index) const { return view.GetCharacter()->Model().GetPart(index)->GetFileName(); }
    std::string Weapon() const { return view.GetCharacter()->Model().GetPlug(0)->GetFileName(); }

    TestWorld world;
    // Made after world and before view, because the view is created inside this window.
    CJ8UIBase& window = g_pJ8UIManager->CreateChild<CJ8UIBase>();
    CUIChr_View& view = CUIChr_View::CreateIn(window, {100, 100, 300, 400}, "Test");
};
}  // namespace

TEST_F(CharacterView, WearsWhatThePlayerWearsAndWhatIsTriedOn)
{
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kWeapon, kSword));
    view.ApplyLook();
    EXPECT_THAT(Weapon(), HasSubstr("sword"));
    const std::string robe = Part(body_part::kClothes);

    // Trying on changes the clothes alone and leaves the sword in place. RefreshEquipment then
    // drops the trial, which is why the robe's name was kept beforehand.
    view.TryOnItem(kJerkin, 0, 0);
    EXPECT_THAT(Part(body_part::kClothes), HasSubstr("leather"));
    EXPECT_THAT(Weapon(), HasSubstr("sword"));
    view.RefreshEquipment();
    EXPECT_EQ(Part(body_part::kClothes), robe);

    g_pMyPlayer->m_bShowsHat = false;
    view.ApplyLook();
    view.TryOnItem(kHat, 0, 0);
    EXPECT_THAT(Part(body_part::kHead), HasSubstr("hat_straw")) << "who hides the own hat sees this one";
}

TEST_F(CharacterView, SomebodyElseWearsNothingOfThePlayer)
{
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kClothes, kJerkin));
    // The player's own figure goes first, so the robe below can only come from the values given to
    // ShowCharacter.
    view.DeleteCharacter();
    view.ShowCharacter(54, 1, {});
    EXPECT_THAT(Part(body_part::kClothes), HasSubstr("robe_rose"));
    view.ApplyLook();  // as when the player's own items change
    EXPECT_THAT(Part(body_part::kClothes), HasSubstr("robe_rose"));

    view.PreviewEquip(ItemAt(item_slot::kHead, kHat));
    EXPECT_THAT(Part(body_part::kHead), HasSubstr("hat_straw"));
}

TEST_F(CharacterView, ThePetGoesWithItsItem)
{
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kPet, kFox));
    view.UpdatePet();
    ASSERT_TRUE(view.GetPet());
    g_pMyPlayer->DeleteInvenItem(item_slot::kPet);
    view.UpdatePet();
    EXPECT_FALSE(view.GetPet());
}

TEST_F(CharacterView, HidingItShowsNobodyUntilItsOwnerChoosesAPage)
{
    view.SetVisible(false);
    // The fixture had chosen the Character page, so Transient must come from the hiding.
    EXPECT_EQ(view.GetPage(), CharacterPage::Transient);
}
