/*
 * Checks how a saved run becomes a running one and what a reset leaves. Two tests hand SavedGame a
 * JSON text as its file, with boards of odd lengths or old hero names, and look at the runtime
 * after Load. The third resets a run in memory, begins another and finally resets the whole save
 * on disk.
 */
using Xunit;

public sealed class RunTests
{
    /// <summary>
    /// A size of 0 is worked out from the boards: empty ones give 3, blessings on the large one
    /// alone give 4. A saved size of 4 still becomes 3 when the small board holds two blessings and
    /// the large one only one.
    /// </summary>
    [Theory]
    [InlineData("[]", "[]", 0, 3)]
    [InlineData("""["","a","b"]""", "[]", 0, 4)]
    [InlineData("""["a"]""", """["a","b"]""", 4, 3)]
    public void Boards_of_any_length_fit(string large, string small, int size, int played)
    {
        using SavedGame game = new SavedGame(
            file: $$$$"""{"activeRun":{"player":{"bingoSize":{{{{size}}}},"bingoBoard":{{{{large}}}}"""
                + $$$$""","cursedSlots":[],"bingoBoard3x3":{{{{small}}}},"cursedSlots3x3":[true,false,true,true,"""
                + $$$$"""true,true,true,true,true,true,true]}}}"""
        ).Load();
        SaveLoadDataManager.RunRuntime run = game.Save.Runtime;
        // Short lists are filled up and long ones cut: the empty cursedSlots grow to 16, and the
        // eleven entries for the 3x3 board shrink to 9.
        Assert.Equal(
            (16, 16, 9, 9),
            (run.bingo.Length, run.cursedSlots.Length, run.bingo3x3.Length, run.cursedSlots3x3.Length)
        );
        Assert.Equal((played, played), (run.bingoSize, game.Save.Player1.bingoSize));
    }

    [Fact]
    public void A_new_run_forgets_the_old_one_but_not_what_was_bought()
    {
        using SavedGame game = new SavedGame().Load();
        SaveLoadDataManager save = game.Save;
        Runs.Begin(save);
        // Set after Begin, since these values must be in place when the reset comes. The revive
        // flag outlives it, and only BeginRun clears it.
        save.ActiveRun.adReviveUsed = true;
        save.ActiveRun.inventory.karmaShopPermHp = 4;
        save.ActiveRun.inventory.karmaShopGrantKeys = 1;
        save.Runtime.karmaLevelPoints = 8;
        save.Runtime.bingoSize = 4;
        save.Player1.playerType = PlayerType.Mage;
        save.ResetRunProgress(saveNow: false, startFloor: 1, keepKarma: true, karmaShopHubZeroRunCurrency: false);
        Assert.False(save.ActiveRun.runInProgress);
        Assert.Equal("", save.ActiveRun.runId);
        Assert.True(save.ActiveRun.adReviveUsed);
        Assert.Equal(1, save.CurrentFloorInStage);
        Assert.Equal(4, save.ActiveRun.inventory.karmaShopPermHp);
        // The run begins with three keys and the one that was bought; the save keeps two until its next checkpoint.
        Assert.Equal(4, save.Runtime.inventory.keys);
        Assert.Equal(2, save.ActiveRun.inventory.keys);
        Assert.Equal(10, save.Runtime.inventory.pickaxes);
        Assert.Equal(8, save.Runtime.karmaLevelPoints);
        Assert.Equal(4, save.Runtime.bingoSize);
        Assert.Equal(PlayerType.Mage, save.Player1.playerType);

        // Both flags are set so that the next beginning has something to clear; a hero who starts
        // defeated could not play.
        save.Runtime.player1.isDefeated = save.Runtime.player1.isReviveUsed = true;
        Runs.Begin(save);
        Assert.False(save.Runtime.player1.isDefeated || save.Runtime.player1.isReviveUsed);
        // Puts a run in progress on the disk first. Without it the last check would not show that
        // the reset wrote anything.
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
        save.ResetLocalToDefault(validate: true, writeToDisk: true);
        Assert.False(game.OnDisk().activeRun.runInProgress);
    }

    /// <summary>
    /// A known name after "PlayerType" decides, in any case of letters. An unknown one, such as 99,
    /// gives the Warrior and not hero 3. Without that prefix the number counts, so "Nobody" with 3
    /// is the Dwarf, and a number without a hero, 13, is the Warrior.
    /// </summary>
    [Theory]
    [InlineData("PlayerTypeshaman", 3, PlayerType.Shaman)]
    [InlineData("PlayerType99", 3, PlayerType.Warrior)]
    [InlineData("Nobody", 3, PlayerType.Dwarf)]
    [InlineData("", 13, PlayerType.Warrior)]
    public void Old_names_of_heroes_are_understood(string id, int type, PlayerType hero)
    {
        using SavedGame game = new SavedGame(
            file: $$$$"""{"activeRun":{"player":{"playerId":"{{{{id}}}}","playerType":{{{{type}}}}}}}"""
        ).Load();
        Assert.Equal(hero, game.Save.Runtime.player1.playerType);
    }
}
