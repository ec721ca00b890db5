#include "base/ByteWriter.h"
#include "data/MsgMgr.h"
#include "engine/core/J8Camera.h"
#include "net/EntryWait.h"
#include "platform/Files.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/GameProcMain.h"
#include "procedures/select/QuickSlotFile.h"
#include "sandbox/server/Handlers.h"
#include "settings/Account.h"
#include "settings/IniFile.h"
#include "tests/support/Hex.h"
#include "tests/support/OnlineClient.h"
#include "ui/J8UIBase.h"
#include "world/CurrentZone.h"
#include "world/characters/Player.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using Key = TestClient::Key;

namespace
{

constexpr std::string_view kQuickSlotFile = "data\\QuickSlot.dat";
constexpr Point kFirstPanel{900, 70};

// Both sides end up in the form that ToHex gives, so the expected bytes may be written with blanks
// and quoted text.
auto Is(std::string_view hex)
{
    return testing::Eq(ToHex(Hex(hex)));
}

const auto kListRequest = Is("0102 01 3D870100");

// The id is the one in the character's record, its slot plus one: Chooses(6) stands for slot 5. It
// is written as a single byte followed by three zero bytes, so it has to stay below 256.
auto Chooses(int id)
{
    return Is(fmt::format("0105 {:02X}000000 E8030000 0000 12 'sample-session-key'", id));
}

CGameProcCharacterSelect& Procedure()
{
    // Active gives null once the screen is left, so this may be used just while the screen is up.
    return *CGameProcCharacterSelect::Active();
}

std::string SelectedName()
{
    return Procedure().GetSelected() ? Procedure().GetSelected()->szName : "";
}

// From here on the server says only what the test makes it say.
void ReachSilentServer(OnlineClient& client)
{
    // Silencing comes before Start, so even the first request for a list goes unanswered. That
    // request is then thrown away, and a test begins with an empty queue and without a list.
    client.server.Ignore(stand_in::kCharacter);
    ASSERT_TRUE(client.Start() && client.LogIn() && client.ChooseServer());
    client.TakeRequests();
}

// A swordsman of level 10 with a sword, whose id is its slot plus one. Each of its items claims 255 upgrades.
std::string Record(int slot, std::string_view name, uint8_t zone = 2, int deleteSeconds = 0)
{
    constexpr uint8_t kClass = 53, kJob = 1, kWeaponSlot = 3, kGrade = 0, kUpgrades = 255, kTaxDue = 0;
    constexpr int8_t kScaleStep = 0;
    constexpr int32_t kLevel = 10, kHead = 0, kFace = 0, kLook = 0, kHouse = 0, kOtherShape = 0;
    constexpr uint16_t kCount = 1;
    ByteWriter out;
    out.U8(static_cast<uint8_t>(slot)).I32(slot + 1).Text8(name).U8(kClass).U8(kJob).I32(kLevel).U8(zone);
    out.U8(kWeaponSlot).I8(kScaleStep).I32(kHead).I32(kFace).I32(deleteSeconds);
    // Eleven places are written whether filled or not. Place 3 holds item 1001, and the others
    // have the id 0 but still a count and upgrades.
    for (uint16_t place = 0; place < 11; ++place)
    {
        out.I32(place == kWeaponSlot ? 1001 : 0).U8(kGrade).U16(kCount).U16(place).U8(kUpgrades).I32(kLook);
        out.Zeros(8);  // unknown
    }
    return ToHex(out.I32(kHouse).U8(kTaxDue).I32(kOtherShape).U16(0).Data());
}

std::string List(int count, const std::string& records)
{
    // The count is written as given and not checked against the records, so a test can announce
    // two characters and send one. The two bytes 01 before it tell of a faction already chosen;
    // tests that want the question write 00 there themselves.
    return fmt::format("0102 0A00 01 01 {:02X}", count) + records;
}

std::string QuickSlots(std::initializer_list<std::string> names)
{
    // After a header of four bytes, with the number of records in the third, a record takes 21 +
    // 495 = 516 bytes: the name filled up with zeros, then its first letter repeated. The filler
    // shows whether a record was moved as a whole.
    std::string file{'\x07', 0, static_cast<char>(names.size()), 0};
    for (std::string name : names)
        file += name.append(21 - name.size(), '\0').append(495, name[0]);
    return file;
}

// The buttons that turn the character have the same IDs.
void ClickInBar(OnlineClient& client, std::string_view id)
{
    // The bar is found as the parent of Button_3, and the button is then sought inside it alone.
    // In the bar Button_0 enters the game, Button_1 deletes, Button_2 goes back and Button_3 makes
    // a character.
    client.Click(*client.Find(id, client.Find("Button_3")->GetParent()));
}

// Goes through both stages: the question is confirmed first, and then the name is typed into a
// second box.
void AskToDelete(OnlineClient& client, std::string_view typedName)
{
    ClickInBar(client, "Button_1");
    client.Click("Button_OK");
    client.Type(typedName);
    client.Press(Key::Enter);
}

}  // namespace

TEST(Journey, Character)
{
    OnlineClient client(TestClient::Screen::Real);
    ASSERT_TRUE(client.Start() && client.LogIn());
    client.TakeRequests();
    ASSERT_TRUE(client.ChooseServer());
    client.RunFor(2);
    EXPECT_THAT(client.TakeRequests(),
                ElementsAre(testing::_, Is("0101 05 'guest' 01 '0' 3D870100"), kListRequest));

    // The faction: a change of mind, then the choice, which is sent once the halves have parted.
    client.Click("Button_Center");
    client.Click(Point{700, 400});
    client.Click("Button_Cancel");
    client.MoveMouse({200, 400});
    client.Shot("character-faction");
    client.Click(Point{200, 400});
    client.Click("Button_OK");
    // Nothing is sent at the moment of the click; the request follows within the next second.
    EXPECT_THAT(client.TakeRequests(), IsEmpty());
    client.RunFor(1);
    EXPECT_THAT(client.TakeRequests(), ElementsAre(Is("01A6 01")));
    EXPECT_EQ(g_byAccountFaction, faction::kJustice);

    // Deleting takes the exact name, even when the complaint about a wrong one is withheld.
    platform::SaveFile(kQuickSlotFile, QuickSlots({"Mira", "Haneul", "Sol"}));
    g_pMsgMgr->SetDelay(30074, GetElapsedTime() + 60);
    AskToDelete(client, "haneul");
    client.Click("Button_Center");
    client.Click("Button_Ok");
    client.Click("Button_Close");
    EXPECT_THAT(client.TakeRequests(), IsEmpty());
    AskToDelete(client, "Haneul");
    client.Frames(3);
    // A deletion that succeeds is followed by a new request for the list. The record of the
    // deleted name leaves the quick slot file, the other two stay in order, and the preview goes.
    EXPECT_THAT(client.TakeRequests(), ElementsAre(Is("01B2 00 06 'Haneul'"), kListRequest));
    EXPECT_EQ(platform::ReadTextFile(kQuickSlotFile), QuickSlots({"Mira", "Sol"}));
    EXPECT_EQ(Procedure().GetPreview(), nullptr);

    // Keeping it after all costs nobody's bars.
    platform::SaveFile(kQuickSlotFile, QuickSlots({"Haneul"}));
    EXPECT_EQ(client.Find("Image_delete_cancel")->GetTooltipText(), "2 h 0 min");
    client.Click("Image_delete_cancel");
    client.Click("Button_OK");
    client.Frames(3);
    EXPECT_THAT(client.TakeRequests(), ElementsAre(Is("01B3 00"), kListRequest));
    EXPECT_EQ(platform::ReadTextFile(kQuickSlotFile), QuickSlots({"Haneul"}));
    EXPECT_EQ(SelectedName(), "Haneul");

    const float yaw = Procedure().GetPreview()->GetYaw();
    client.Drag({400, 300}, {380, 300});
    // The drag of 20 pixels to the left turns the character by 20 degrees, one for each pixel.
    EXPECT_NEAR(Procedure().GetPreview()->GetYaw(), yaw + ToRadians(20), 0.001f);
    client.Shot("character-select");

    // A name that is taken leaves the choices standing. A new character enters the game by itself.
    client.Click("Button_3");
    for (const char* button : {"button_class_next", "button_head_next", "button_scale_prev", "Edit_Name"})
        client.Click(button);
    client.Type("Haneul");
    client.Click("button_create");
    client.Frames();
    EXPECT_EQ(client.MessageBoxText(), "That name is taken.");
    client.Click("Button_Center");
    client.Click("zoomin");
    // The refused name is still in the field, so one more letter makes it Haneula.
    client.Click("Edit_Name");
    client.Type("a");
    client.RunFor(2);
    client.Shot("character-create");
    client.TakeRequests();
    client.Press(Key::Enter);
    client.Frames(4);
    // 36 is 54 in decimal, the class checked again at the end. FF comes from the click on
    // button_scale_prev; a form whose scale is left alone sends 00 in that place. The choice of id
    // 2 follows without another click, once the new list has come.
    EXPECT_THAT(client.TakeRequests(),
                ElementsAre(Is("0103 00 07 'Haneula' 36 FF 43548900 A5548900"), kListRequest, Chooses(2)));
    EXPECT_EQ(CIniFile(UserFilePath(kUserDataFile)).FindInt(kGameSection, "CHARINDEX"), 1);
    EXPECT_THAT(client.Log().LinesWith("Load Fail"), IsEmpty());

    client.Press(Key::Escape);  // too late to go back
    ASSERT_TRUE(client.RunUntil([] { return CGameProc::s_pProcNext == CGameProc::s_pProcMain.get(); }));
    EXPECT_THAT(client.TakeRequests(), IsEmpty());
    EXPECT_EQ(g_strCharacterName, "Haneula");
    EXPECT_EQ(g_iEnterZoneID, 2);
    EXPECT_EQ(g_iLoadingClassCode, 54);
}

TEST(CharacterSelect, SelectsOnlyWhatIsListedAndPlayable)
{
    // The rows run in order on one client, and some build on the row before: "short" announces two
    // characters but brings one, so the whole list is dropped and Far stays selected. Slots run
    // from 0 to 5, so "bad slots" skips 6 and keeps the first of the two that claim 3. A character
    // being deleted or in zone 0 is not selected, and a name is cut to 20 letters.
    const struct
    {
        const char* what;
        std::string reply;
        std::string selected;
        std::string message{};
    } cases[] = {
        {"gaps", List(2, Record(4, "Far") + Record(2, "Near")), "Far"},
        {"short", List(2, Record(0, "Lost")), "Far"},
        {"the saved slot", List(2, Record(0, "First") + Record(1, "Second")), "First"},
        {"being deleted", List(2, Record(0, "Going", 2, 99) + Record(1, "Staying")), "Staying"},
        {"bad slots", List(3, Record(6, "Out") + Record(3, "In") + Record(3, "Twice")), "In"},
        {"long name", List(1, Record(0, std::string(25, 'n'))), std::string(20, 'n')},
        {"too many", List(7, ""), ""},
        {"restart", "0102 0804 01 01 01" + Record(0, "Still"), "Still", "The server is about to restart."},
        {"withheld refusal", "0102 7F17 01 01 01" + Record(0, "Never"), ""},
        {"no zone", List(1, Record(0, "Nowhere", 0)), "", "One of your characters is in no known land."},
        {"nobody", List(0, ""), "", "You have no character yet. Make one to begin."},
    };

    OnlineClient client;
    ReachSilentServer(client);
    // With this delay a refusal brings up no box, which the row "withheld refusal" counts on.
    g_pMsgMgr->SetDelay(6015, GetElapsedTime() + 60);
    g_pMsgMgr->ShowMessage(6015);
    client.Press(Key::Enter);
    for (const auto& [what, reply, selected, message] : cases)
    {
        client.Receive(reply);
        EXPECT_EQ(SelectedName(), selected) << what;
        EXPECT_EQ(client.MessageBoxText(), message) << what;
        // Escape closes the box so that the next row is judged by its own message. Without a box
        // the same key asks for the list again, so it is pressed just when there was a message.
        if (!message.empty())
            client.Press(Key::Escape);
    }

    client.Receive(List(2, Record(0, "Going", 2, 99) + Record(1, "Staying")));
    // A click cannot select a character that is being deleted either.
    client.Click(kFirstPanel);
    EXPECT_EQ(SelectedName(), "Staying");
}

TEST(CharacterSelect, AsksOnceToEnterAndAgainAfterARefusal)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive(List(2, Record(0, "First") + Record(5, "Last")));

    const Point lastPanel{900, 640};
    client.Click(lastPanel);
    client.Press(Key::Escape);  // the list comes again
    client.Receive(List(2, Record(0, "First") + Record(5, "Last")));
    // The selection survives the new list. The single request taken next also shows that the first
    // click on a panel selects without entering.
    EXPECT_EQ(SelectedName(), "Last");
    EXPECT_THAT(client.TakeRequests(), ElementsAre(kListRequest));
    // With the question to delete open, the click on the selected panel and the Enter after it
    // must make one request to enter between them. If the question were still there, Enter would
    // confirm it and bring up the box for the name.
    ClickInBar(client, "Button_1");
    client.Click(lastPanel);
    client.Press(Key::Enter);
    EXPECT_THAT(client.TakeRequests(), ElementsAre(Chooses(6)));
    EXPECT_EQ(client.Find("String_Ref"), nullptr) << "nobody is deleted on the way into the game";

    client.Receive("0105 7F17");
    EXPECT_EQ(client.MessageBoxText(), "That character cannot be found.");
    EXPECT_EQ(GetCurrentZone(), nullptr) << "its light would fall on the previews";
    // The refusal ends the wait, so the same character can be asked for again.
    ClickInBar(client, "Button_0");
    EXPECT_THAT(client.TakeRequests(), ElementsAre(Chooses(6)));

    // Without an answer there is still the way back, and nothing else.
    ClickInBar(client, "Button_3");
    EXPECT_EQ(client.Find("button_create"), nullptr);
    ClickInBar(client, "Button_2");
    EXPECT_TRUE(client.RunUntil([] { return !CGameProcCharacterSelect::Active(); }));
}

TEST(CharacterSelect, TheQuestionToDeleteEndsWithItsCharacter)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive(List(2, Record(0, "First") + Record(5, "Last")));

    const Point lastPanel{900, 640};
    ClickInBar(client, "Button_1");
    // Selecting another character closes the question, and so does opening the form for a new one
    // below.
    client.Click(lastPanel);
    EXPECT_EQ(client.MessageBoxText(), "") << "it would now seem to mean the other";
    ClickInBar(client, "Button_1");
    ClickInBar(client, "Button_3");
    EXPECT_EQ(client.MessageBoxText(), "");
}

TEST(CharacterSelect, NobodyIsAskedToDeleteNobody)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive(List(1, Record(0, "Leaving", 2, 3600)));
    // The one character listed is on its way out, so nobody is selected and the delete button has
    // nobody to ask about.
    ASSERT_EQ(SelectedName(), "");
    ClickInBar(client, "Button_1");
    EXPECT_EQ(client.MessageBoxText(), "Choose a character first.");
}

TEST(CharacterSelect, SixCharactersLeaveTheButtonsFreeOnASmallScreen)
{
    OnlineClient client;
    client.SetScreenSize({800, 600});
    ReachSilentServer(client);
    std::string records;
    for (int slot = 0; slot < 6; ++slot)
        records += Record(slot, fmt::format("Number{}", slot));
    client.Receive(List(6, records));
    // At this size the panels for slots 4 and 5 are clicked at 400 and 485, closer together than
    // on the larger screen. The clicks in the bar afterwards show that the panels do not cover its
    // buttons.
    for (const auto& [y, name] : {std::pair{400, "Number4"}, {485, "Number5"}})
    {
        client.Click(Point{650, y});
        EXPECT_EQ(SelectedName(), name);
    }

    ClickInBar(client, "Button_1");
    client.Click(Point{540, 300});  // on the question, which lies over the fourth
    EXPECT_EQ(SelectedName(), "Number5");
    // Escape takes the question away, so that the click on the way back meets the bar.
    client.Press(Key::Escape);
    ClickInBar(client, "Button_2");
    EXPECT_TRUE(client.RunUntil([] { return !CGameProcCharacterSelect::Active(); }));
}

TEST(CharacterSelect, ALateListLeavesTheNewCharacterAlone)
{
    OnlineClient client;
    ReachSilentServer(client);
    ClickInBar(client, "Button_3");
    EXPECT_EQ(client.Find("button_create"), nullptr) << "before the first list";
    client.Receive(List(1, Record(0, "First")));
    // Escape asks for another list, and the form is opened before the answer comes. That answer
    // must neither close the form nor put the selection's texts over it.
    client.Press(Key::Escape);
    ClickInBar(client, "Button_3");
    client.Click("button_class_next");
    // Read from the preview so that the expected request follows whatever class the button led to.
    const int classCode = Procedure().GetPreview()->m_iClass;
    client.Receive(List(1, Record(0, "First")));
    EXPECT_EQ(client.Find("Text_name"), nullptr);
    client.TakeRequests();

    // It is asked for once.
    client.Click("Edit_Name");
    client.Type("Sol");
    client.Press(Key::Enter);
    client.Press(Key::Enter);
    const std::string start = fmt::format("0103 00 03 'Sol' {:02X} 00", classCode);
    EXPECT_THAT(client.TakeRequests(), ElementsAre(testing::StartsWith(ToHex(Hex(start)))));

    // Whoever has gone back meanwhile is not taken into the game.
    client.Click("button_prev");
    // The success arrives after the form was left. Sol is in the list that follows, but both
    // requests are for lists, and a Chooses(2) among them would mean that the player was taken
    // into the game against the change of mind.
    client.Receive("0103 0A00");
    client.Receive(List(2, Record(0, "First") + Record(1, "Sol")));
    EXPECT_THAT(client.TakeRequests(), ElementsAre(kListRequest, kListRequest));
}

TEST(CharacterSelect, ADeletionHoldsTheRestUpForAWhileOnly)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive(List(1, Record(0, "First")));
    ClickInBar(client, "Button_1");
    client.Click("Button_OK");
    // Escape drops the box for the name, so the deletion has to be asked for from the start.
    client.Press(Key::Escape);
    EXPECT_EQ(client.Find("String_Ref"), nullptr);
    ClickInBar(client, "Button_1");
    client.Click("Button_OK");
    // This click must not open the form for a new character or take the box away: the name typed
    // next still reaches the box.
    ClickInBar(client, "Button_3");
    client.Type("First");
    client.Press(Key::Enter);
    // While the deletion has no answer, a click on the selected character does not enter.
    client.Click(kFirstPanel);
    EXPECT_THAT(client.TakeRequests(), ElementsAre(Is("01B2 00 05 'First'")));

    // Six seconds without an answer are enough to end the wait, so a lost reply does not lock the
    // screen.
    client.GetClock().Advance(6);
    client.Frames();
    ClickInBar(client, "Button_0");
    EXPECT_THAT(client.TakeRequests(), ElementsAre(Chooses(1)));

    // On the way back nobody enters.
    client.Receive("0105 7F17");
    ClickInBar(client, "Button_2");
    // Once the way back has been taken, Enter no longer asks to enter.
    client.Press(Key::Enter);
    EXPECT_THAT(client.TakeRequests(), IsEmpty());
}

TEST(CharacterSelect, NobodyIsMadeBeforeAFailedDeletionIsAcknowledged)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive(List(1, Record(0, "First")));
    AskToDelete(client, "First");
    client.Receive("01B2 7F17");
    client.TakeRequests();
    ClickInBar(client, "Button_3");
    // The box with the refusal has to be closed first. Closing it asks for the list, and the form
    // then opens without waiting for the answer.
    EXPECT_EQ(client.Find("button_create"), nullptr);
    client.GetClock().Advance(1);  // to read it
    client.Press(Key::Enter);
    EXPECT_THAT(client.TakeRequests(), ElementsAre(kListRequest));
    ClickInBar(client, "Button_3");
    EXPECT_NE(client.Find("button_create"), nullptr);
}

TEST(CharacterSelect, ALateListDoesNotSpoilTheEntry)
{
    const std::string list = List(1, Record(0, "First"));
    // With characters, with the news of a restart instead, and refused.
    for (const std::string& late : {list, std::string("0102 0804 01 01 00"), std::string("0102 7F17")})
    {
        OnlineClient client;
        ReachSilentServer(client);
        client.Receive(list);
        // Escape asks for a list and the click asks to enter, so the answer to the first comes
        // when the second is already under way.
        client.Press(Key::Escape);
        client.Click(kFirstPanel);
        ASSERT_THAT(client.TakeRequests(), ElementsAre(kListRequest, Chooses(1)));

        client.Receive(late);
        client.Receive("0105 0A00");
        // Outside of entering, a finished deletion or creation makes the client ask for a list.
        // After the server has agreed to the entry none of these answers may do so, and the name
        // and zone noted for loading must stay as they were.
        for (const std::string& answer : {late, std::string("01B2 0A00"), std::string("0103 0A00")})
            client.Receive(answer);
        EXPECT_THAT(client.TakeRequests(), IsEmpty()) << "another list would take the choice back";
        EXPECT_EQ(g_strCharacterName, "First") << late;
        EXPECT_EQ(g_iEnterZoneID, 2) << late;
    }
}

TEST(CharacterSelect, TheLoadingScreenCanBeClosed)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start() && client.LogIn() && client.ChooseServer() && client.EnterWorld());
    // The test makes sense just while the loading screen is still up, so it stops here if the
    // world is already shown.
    ASSERT_FALSE(g_EntryWait.IsWorldShown());
    client.Post(platform::CloseEvent{});
    client.Frames();
    EXPECT_FALSE(client.IsRunning());
}

TEST(CharacterSelect, TheFactionThatIsAskedAboutIsLit)
{
    OnlineClient client;
    ReachSilentServer(client);
    // The two bytes 00 say that no faction is chosen yet, and the client asks for one.
    client.Receive("0102 0A00 00 00 01" + Record(0, "First"));
    client.Click("Button_Center");
    for (const auto& [point, lit, dark] :
         {std::tuple{Point{200, 500}, "Justice_Up", "Evil_Up"}, {Point{900, 500}, "Evil_Up", "Justice_Up"}})
    {
        client.Click(point);
        // The pointer is moved off both halves, so what stays lit is the choice being asked about
        // and not the half under the mouse.
        client.MoveMouse({512, 700});
        EXPECT_TRUE(client.Find(lit)) << client.MessageBoxText();
        EXPECT_FALSE(client.Find(dark)) << client.MessageBoxText();
    }
}

TEST(CharacterSelect, NobodyEntersBeforeTheFactionIsChosen)
{
    // The faction can become known in two ways, by the answer to the choice or by a new list that
    // carries it. Either one has to open the way in.
    for (const std::string& answer : {std::string("01A6 02"), List(1, Record(0, "First"))})
    {
        OnlineClient client;
        ReachSilentServer(client);
        client.Receive("0102 0A00 00 00 01" + Record(0, "First"));
        client.Click("Button_Center");
        client.Click(kFirstPanel);
        // Cancelling takes back the choice of a half, and nothing is sent for it or for the
        // character's panel.
        client.Click("Button_Cancel");
        EXPECT_THAT(client.TakeRequests(), IsEmpty());

        client.Receive(answer);
        client.Click(kFirstPanel);
        EXPECT_THAT(client.TakeRequests(), ElementsAre(Chooses(1)));
    }
}

TEST(CharacterSelect, ANewCharacterWaitsForTheFactionToo)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive("0102 0A00 00 00 00");
    client.Click("Button_Center");
    client.Click("Button_3");
    client.Type("Sol");
    client.Press(Key::Enter);
    // After this success the client would normally enter with the new character by itself. The
    // list that follows still has no faction, so Sol is selected and nothing more is sent.
    client.Receive("0103 0A00");
    client.TakeRequests();
    client.Receive("0102 0A00 00 00 01" + Record(0, "Sol"));
    EXPECT_THAT(client.TakeRequests(), IsEmpty());
    EXPECT_EQ(SelectedName(), "Sol");
}

TEST(CharacterSelect, CreationTurnsAndZoomsThePreview)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive(List(1, Record(0, "First")));
    client.Click("Button_3");

    // The rates are in radians a second, and the two buttons turn in opposite directions.
    for (const auto& [button, radiansASecond] : {std::pair{"turnleft", 5.0f}, {"turnright", -5.0f}})
    {
        const Point corner = client.Find(button)->GetPos();
        client.MoveMouse({corner.x + 5, corner.y + 5});
        client.MouseDown();
        // Two frames let the press take hold before the yaw and the clock are read. The turn is
        // then compared with the time that passed between the readings, whatever the length of a
        // frame.
        client.Frames(2);
        const float yaw = Procedure().GetPreview()->GetYaw();
        const TimePoint start = GetElapsedTime();
        client.Frames(3);
        EXPECT_NEAR(Procedure().GetPreview()->GetYaw() - yaw, radiansASecond * (GetElapsedTime() - start),
                    0.01f);
        client.MouseUp();
    }

    const Vector3 lookAt{233.9f, 14.2f, 213.6f};
    // Half a second is enough for the eye to come to rest, 1 unit from the point after zoomout and
    // 3 units after zoomin.
    for (const auto& [button, distance] : {std::pair{"zoomout", 1.0f}, {"zoomin", 3.0f}})
    {
        client.Click(button);
        client.RunFor(0.5f);
        EXPECT_NEAR(g_CameraState.eye.Distance(lookAt), distance, 0.01f) << button;
    }
}

TEST(CharacterSelect, ACutOffQuickSlotFileKeepsItsWholeRecords)
{
    OnlineClient client;
    ReachSilentServer(client);
    const std::string file = QuickSlots({"Mira", "Haneul", "Sol"});
    // One byte less leaves Sol's record at 515 of its 516 bytes, so it is dropped as incomplete.
    // With Haneul removed as well, the file is rewritten with a count of one.
    platform::SaveFile(kQuickSlotFile, file.substr(0, file.size() - 1));
    RemoveQuickSlotRecords("Haneul");
    EXPECT_EQ(platform::ReadTextFile(kQuickSlotFile), QuickSlots({"Mira"}));
}

TEST(CharacterSelect, ANameThatCannotBePlayedIsNotCreated)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive(List(1, Record(0, "First")));
    client.Click("Button_3");
    client.TakeRequests();

    for (const char* typed : {"", "Jo An"})
    {
        client.Type(typed);
        client.Press(Key::Enter);
        EXPECT_THAT(client.MessageBoxText(), testing::HasSubstr("no blank")) << typed;
        client.Press(Key::Escape);
        EXPECT_EQ(client.MessageBoxText(), "");
    }
    EXPECT_THAT(client.TakeRequests(), IsEmpty()) << "the form stays";

    // The field still holds "Jo An" after the refusal. Three deletions from the start take away
    // "Jo " with its blank and leave "An", which is accepted.
    client.Press(Key::Home);
    for (int i = 0; i < 3; ++i)
        client.Press(Key::Delete);
    client.Press(Key::Enter);
    EXPECT_THAT(client.TakeRequests(), ElementsAre(testing::StartsWith(ToHex(Hex("0103 00 02 'An'")))));
}

TEST(CharacterSelect, AFirstCharacterBringsItsFaction)
{
    OnlineClient client;
    // An account without characters is shown a notice first, which Button_Center closes before the
    // form is opened.
    client.server.account.characters.clear();
    ASSERT_TRUE(client.Start() && client.LogIn() && client.ChooseServer());
    client.RunFor(1);
    for (const char* button : {"Button_Center", "Button_3", "button_faction_next", "Edit_Name"})
        client.Click(button);
    client.Type("Sol");
    client.TakeRequests();
    client.Press(Key::Enter);
    // Right after the name comes the class, 32 or 50 in decimal. The request is looked for among
    // the others, and the account's faction is set once the server has answered.
    EXPECT_THAT(client.TakeRequests(), testing::Contains(testing::StartsWith("01030003536F6C3202")));
    client.Frames(4);
    EXPECT_EQ(g_byAccountFaction, faction::kEvil);
}

TEST(CharacterSelect, FollowsTheServersRefusals)
{
    OnlineClient client;
    ReachSilentServer(client);
    client.Receive(List(1, Record(0, "First")));

    client.Receive("01B2 7F17");
    // Three frames pass with the box open and nothing is sent. The list is asked for when the
    // player has closed the box.
    client.Frames(3);
    EXPECT_THAT(client.TakeRequests(), IsEmpty());
    client.Click("Button_Center");
    EXPECT_THAT(client.TakeRequests(), ElementsAre(kListRequest));

    // This refusal of the list ends the screen altogether, unlike 7F17, after which it stays up.
    client.Receive("0102 6CCF");
    EXPECT_TRUE(client.RunUntil([] { return CGameProcCharacterSelect::Active() == nullptr; }));
}
