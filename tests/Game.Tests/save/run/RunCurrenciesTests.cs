/*
 * Checks that a normal run takes the karma shop's grant out of the saved gold and adds it again on
 * loading. With a grant of 5, 12 held are saved as 7; 3 held are saved as 0, never below.
 */
using Xunit;

public sealed class RunCurrenciesTests
{
    [Theory]
    [InlineData(GameModeType.Normal, 12, 7, 12)]
    [InlineData(GameModeType.Normal, 3, 0, 3)] // Spent grants don't come back.
    [InlineData(GameModeType.Classic, 12, 12, 12)]
    public void Gold_that_was_bought_with_karma_is_not_saved_as_earned(
        GameModeType mode,
        int held,
        int saved,
        int reloaded
    )
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.ActiveRun.inventory.karmaShopGrantGold = 5;
        Runs.Begin(game.Save, mode: mode);
        game.Save.Runtime.inventory.gold = held;
        game.Save.CommitRuntimeIntoSave();
        game.Save.LoadSaveIntoRuntime();
        Assert.Equal((saved, reloaded), (game.Save.ActiveRun.inventory.gold, game.Save.Runtime.inventory.gold));
    }
}
