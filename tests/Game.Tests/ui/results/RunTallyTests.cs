/*
 * Checks that RunTally.Capture sums up what was picked up in a run: two lots of crystals, of 1 and
 * 2, become one find of 3, while the key leaves none.
 */
using Xunit;

public sealed class RunTallyTests
{
    [Fact]
    public void What_was_picked_up_for_the_account_stands_in_the_result_of_its_run()
    {
        using var driver = GameDriver.Start("ground").LayFloor(3, 3);
        driver.SignIn();
        Player hero = driver.Put<Player>("warrior", 1, 1);
        Item crystal = driver.Content.Get<Item>("CrystalStone");
        crystal.OnPickup(hero, 1, 1, "");
        crystal.OnPickup(hero, 2, 2, "");
        driver.Content.Get<Item>("Key").OnPickup(hero, 1, 3, "");
        RewardPopup.RewardItemData found = Assert.Single(RunTally.Capture().Finds);
        Assert.Equal((ItemIDType.CrystalStone, 3), (found.itemType, found.amount));
    }
}
