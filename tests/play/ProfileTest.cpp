/*
 * Plays the profile: names, frames, ribbons and portraits, how they are bought, worn and saved,
 * and where their buttons lead. Most steps are taps, beginning at the hub with the portrait, while
 * the profile and inventory services give the results and the gems to pay with. Counts are
 * compared with a value taken after the gift of gems, so the tests depend on prices but not on
 * what a new player owns.
 */
#include "designer/GameData.h"
#include "engine/input/Input.h"
#include "inventory/IInventoryController.h"
#include "offers/special/SpecialOfferService.h"
#include "play/Player.h"
#include "quests/profile/IUserProfileService.h"
#include "userdata/CommonData.h"

namespace Corvane {
namespace {

TEST(PlayProfile, LearnsWhatTheNextLevelsOpen)
{
    Player player;
    player.ComeTo("Hub");
    player.Tap("Experience");
    player.ComeTo("Levels");
    player.Tap("Opens"); // of level 3, the first that has some
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Opens at this level."));
}

TEST(PlayProfile, TakesAFirstNameAsItIsTyped)
{
    Player player;
    player.ComeTo("Hub");
    player.Tap("Portrait");
    player.ComeTo("Profile");
    // Types as the device's keyboard would. The tap on Frames leaves the field, which ends the
    // edit, so the name is read only after that.
    const auto type = [&](std::string_view text) {
        player.Tap("Edit");
        player.Wait(0.2);
        eng::Input::current().feedText(text);
        player.Wait(0.1);
        player.Tap("Frames");
        player.Wait(0.2);
    };
    type("");
    EXPECT_FALSE(player.Sees("Everybody needs a name.")) << "he has only looked";
    type("Mira");
    EXPECT_EQ(player.Service<IUserProfileService>().GetPlayerName(), "Mira");
    // Typed text is added behind the name that is there: Mira and nda make Miranda. The second
    // edit must not begin with an empty field.
    type("nda");
    EXPECT_EQ(player.Service<IUserProfileService>().GetPlayerName(), "Miranda");
}

TEST(PlayProfile, WearsWhatIsBoughtAndKeepsIt)
{
    Player player;
    player.ComeTo("Hub");
    player.Service<IUserProfileService>().SetPlayerName("<b>Alder</b>");
    const auto gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    const auto bloom = Named<ItemSettingsID>("Items/Avatar Frames/Bloom");
    auto& inventory = player.Service<IInventoryController>();
    inventory.ClaimReward({{gems, 100}});
    // Taken after the gift, so the difference at the end is the price alone.
    const int before = inventory.GetItemsCountByID(gems);
    player.Tap("Portrait");
    player.ComeTo("Profile");
    player.Tap("Frames");
    player.Wait(0.5);
    player.Tap("Bloom");
    player.Wait(0.5);
    // Fetches the service at each call, as this is also used after the game was closed and opened
    // again.
    const auto worn
        = [&] { return player.Service<IUserProfileService>().GetLook()[ProfilePart::AvatarFrame]; };
    // Read while Bloom is tried on, so it is still the frame from before, and the loop below can
    // go back to it.
    const ItemSettingsID usual = worn();
    EXPECT_NE(usual, bloom) << "it's only tried on";
    player.Tap("Buy");
    player.Wait(1);
    if (player.Scenery() != "Profile") { // it asks first
        player.Tap("Yes");
        player.ComeTo("Profile");
    }
    EXPECT_EQ(inventory.GetItemsCountByID(gems), before - 60);
    EXPECT_EQ(worn(), bloom);
    // Runs through both frames with a restart after each. The list holds guids and not setting
    // ids, so nothing from the closed game is needed to compare with the reopened one.
    for (const eng::Guid& look : {bloom.GetGuid(), usual.GetGuid()}) { // nothing else saves the second one
        player.Service<IUserProfileService>().Wear(ProfilePart::AvatarFrame, ItemSettingsID(look));
        player.Wait(0.2);
        player.CloseGame();
        player.OpenGame();
        player.ComeTo("Hub");
        EXPECT_EQ(worn().GetGuid(), look);
    }
    EXPECT_TRUE(player.Sees("<b>Alder</b>")) << "whatever players type is text";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayProfile, LeadsToTheOfferThatHasALook)
{
    Player player;
    player.ComeTo("Hub");
    const auto market = Named<SpecialOfferSettingID>("SpecialOffer/Market Day");
    // Begins at the hub and ends in the profile with the Market ribbon chosen, so the player must
    // go back before it is called again.
    const auto lookAt = [&] {
        player.Tap("Portrait");
        player.ComeTo("Profile");
        player.Tap("Ribbons");
        player.Wait(0.5);
        player.Tap("Market");
        player.Wait(0.5);
    };
    lookAt();
    EXPECT_FALSE(player.Sees("Chosen one > Go")) << "it isn't market day";
    player.Tap("Back");
    player.ComeTo("Hub");
    EXPECT_TRUE(player.Context().UserData().Require<CommonData>()->GetCharacterStatus())
        << "who was there by himself isn't led there";
    // Started from the hub, between two equal looks, so the running offer is the only reason for
    // the button Go to appear.
    player.Service<SpecialOfferService>().StartNewOfferNow(market);
    lookAt();
    player.Tap("Chosen one > Go");
    player.ComeTo("Offer");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayProfile, SellsLooksOfTheShop)
{
    Player player;
    player.ComeTo("Hub");
    const auto gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    auto& inventory = player.Service<IInventoryController>();
    inventory.ClaimReward({{gems, 500}});
    const int before = inventory.GetItemsCountByID(gems);
    player.Tap("Portrait");
    player.ComeTo("Profile");
    player.Tap("Frames");
    player.Wait(0.5);
    player.Tap("Royal");
    player.Wait(0.5);
    player.Tap("Buy");
    // Royal is sold on a page of its own, unlike Bloom above, which is paid from the profile. Two
    // places take part in this sale, hence the exact counts of gems and frames at the end.
    player.ComeTo("BuyProduct");
    player.Tap("Pay");
    player.ComeTo("Profile");
    const ProfileLook worn = player.Service<IUserProfileService>().GetLook();
    EXPECT_EQ(worn[ProfilePart::AvatarFrame], Named<ItemSettingsID>("Items/Avatar Frames/Royal"));
    EXPECT_EQ(inventory.GetItemsCountByID(gems), before - 250) << "paid once";
    EXPECT_EQ(inventory.GetItemsCountByID(worn[ProfilePart::AvatarFrame]), 1) << "and given once";
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayProfile, PortraitsLeadToWhoBringsThem)
{
    Player player;
    player.ComeTo("Hub");
    player.Tap("Portrait");
    player.ComeTo("Profile");
    player.Tap("Sister Mallow");
    player.Wait(0.5);
    player.Tap("Go");
    player.ComeTo("CharacterOverview");
    // The English description is found in any language of the game, as Find translates it; it
    // shows that the right character was opened.
    EXPECT_TRUE(player.Sees("Bandages first, questions later. What she takes from enemies mends the wall."));
    // The overview lies above the character's page, so closing it leads there and not back to the
    // profile.
    player.Tap("Close");
    player.ComeTo("Character");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayProfile, ShowsNewLooksOnce)
{
    Player player;
    player.ComeTo("Hub");
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Avatar Frames/Bloom"), 1}});
    // Asks the service anew each time, for the frames alone.
    const auto newFrames
        = [&] { return player.Service<IUserProfileService>().CountNew(ProfilePart::AvatarFrame); };
    player.Tap("Portrait");
    player.ComeTo("Profile");
    player.Tap("Frames");
    player.Wait(0.5);
    // The frame still counts as new while its tab is open, so that the player can see which one it
    // is. Only leaving the profile brings the count to 0.
    EXPECT_EQ(newFrames(), 1) << "they are looked at now";
    player.Tap("Back");
    player.ComeTo("Hub");
    EXPECT_EQ(newFrames(), 0);
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
