/*
 * Checks what the save of the camp does with stones and curses when a closed game begins anew, and
 * how it remembers the curses a stay began with. The tests write the fields of a loaded SavedGame,
 * call BeginAnew, KeepCurses or ForgetCurse on Camp.Board and read the fields again. Flags turns
 * slot numbers written as text into the nine flags of a 3x3 board.
 */
using Xunit;

public sealed class CampBoardTests
{
    /// <summary>
    /// The sword on slot 0 is lost each time, which is where the curse on 0 comes from. In the
    /// third row the seed is 0, so the curses of the start are passed over even though they are
    /// there.
    /// </summary>
    [Theory]
    [InlineData("1 3", "", 12, 0, "1 3")] // The curses of the start come back.
    [InlineData("", "7", 12, 0, "0 7")] // Without them, a curse lies where a blessing has gone.
    [InlineData("1 3", "", 0, 0, "0")]
    [InlineData("", "", 12, 1, "")] // The player has lifted them all.
    public void A_closed_game_keeps_stones_and_curses(
        string atStart,
        string cursed,
        int seed,
        int lifted,
        string expected
    )
    {
        using SavedGame game = new SavedGame().Load();
        (PlayerSave player, ProgressSave progress) = (game.Save.Player1, game.Save.Progress);
        // The stone on the board is kept. The other stone has no id and lies on no slot, so it
        // goes along with the sword.
        player.ownedBlessings =
        [
            new() { instanceId = "sword", itemId = (int)ItemIDType.LongSword },
            new() { instanceId = "stone", itemId = (int)ItemIDType.ResonanceStoneChance },
            new() { itemId = (int)ItemIDType.ResonanceStoneChance },
        ];
        player.bingoBoard3x3 = ["sword", null, "stone", ""];
        player.cursedSlots3x3 = Flags(cursed);
        progress.campRunStartCursedSlots3x3 = Flags(atStart);
        progress.campRunStartBlessSeed = seed;
        progress.campTempleBlessingConsumedThisCycle = true;
        game.Save.ActiveRun.inventory.karmaShopSessionCursesRemovedCount = lifted;
        game.Save.Camp.Board.BeginAnew();
        Assert.Equal("stone", Assert.Single(player.ownedBlessings).instanceId);
        Assert.Equal([null, null, "stone"], player.bingoBoard3x3[..3]);
        Assert.Equal(Flags(expected), player.cursedSlots3x3);
        Assert.Equal((seed, false), (progress.campBlessSeed, progress.campTempleBlessingConsumedThisCycle));
    }

    [Fact]
    public void The_start_is_kept_once_for_each_stay()
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.Progress.currentStage = StageType.Camp;
        game.Save.Progress.campBlessSeed = 5;
        game.Save.Runtime.bingoSize = 4;
        game.Save.Runtime.cursedSlots[9] = true;
        game.Save.Camp.Board.KeepCurses();
        game.Save.Runtime.cursedSlots[10] = true;
        // The seed is still 5, so this counts as the same stay and the curse on 10 is not taken
        // over.
        game.Save.Camp.Board.KeepCurses();
        Assert.Equal([9], BoardGame.Places(game.Save.Progress.campRunStartCursedSlots4x4));
        // The slots of this board end at 15, so 16 must be ignored and not throw.
        game.Save.Camp.Board.ForgetCurse(16);
        game.Save.Camp.Board.ForgetCurse(9);
        Assert.Empty(BoardGame.Places(game.Save.Progress.campRunStartCursedSlots4x4));
        game.Save.Progress.campBlessSeed = 6; // The next stay.
        game.Save.Camp.Board.KeepCurses();
        // Forgetting 9 changed the kept curses but not those of the run, so both are kept for the
        // new stay.
        Assert.Equal([9, 10], BoardGame.Places(game.Save.Progress.campRunStartCursedSlots4x4));
    }

    static bool[] Flags(string slots)
    {
        var flags = new bool[9];
        // An empty text would otherwise yield one empty part, whose first character can't be read.
        foreach (string slot in slots.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            flags[slot[0] - '0'] = true;
        return flags;
    }
}
