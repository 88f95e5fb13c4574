/*
 * Checks what a special mode sets up on entry: the keys it costs, what the hero carries, the
 * board, and the heroes and blessings of a raid. Most tests go in through ModeGame.Enter, which
 * returns when the hero is in the run, and then read the shared managers. One test starts the mode
 * without that wait, to spoil the pending raid before its run is built. Each test has its own
 * game, so keys and runs don't carry over.
 */
using Xunit;

public sealed class SpecialModeEntryTests : IDisposable
{
    readonly ModeGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_paid_entry_leads_out_of_the_camp_with_nothing_but_the_hero()
    {
        // A tuple is filled from left to right, so the call has already set the failure text when
        // the second element reads it.
        Assert.Equal(
            (true, ""),
            (ModeGame.Run.CanStartSpecialModeFromLobby(GameModeType.GoldenGhoul, out string failure), failure)
        );
        _game.Enter(GameModeType.GoldenGhoul, level: 1, multiplier: 2);
        SaveLoadDataManager save = ModeGame.Save;
        Assert.Equal((GameModeType.GoldenGhoul, 1), (save.CurrentGameMode, save.Progress.selectedEventModeLevel));
        Assert.StartsWith("run_special_GoldenGhoul_1_", save.ActiveRun.runId);

        // Two of three keys pay for twice the reward, and would come back after a defeat.
        Assert.Equal(3 - 2, save.Server.goldenKey);
        Assert.Equal("goldenKey", save.Progress.pendingEventRefundKeyType);
        Assert.Equal(2, save.Progress.pendingEventRefundKeyAmount);
        Assert.Equal(2, save.ActiveRun.runRewardMultiplier);
        // The chosen 2 has gone over into the run; the pending multiplier is back at 1 and can't
        // slip into the next entry.
        Assert.Equal(1, ModeGame.Run.ModeEntry.PendingMultiplier);

        // He has what everybody begins with.
        Assert.Equal(5, save.Runtime.inventory.gold);
        Assert.Equal(3, save.Runtime.inventory.keys);
        Assert.Equal(10, save.Runtime.inventory.pickaxes);
        Assert.NotNull(ModeGame.Run.Home.LeftBehind);
        // The save and the store of pending attempts must name the same attempt, or the keys noted
        // above would belong to another one.
        Assert.Equal(save.Progress.currentEventAttemptId, EventAttemptPendingStore.CurrentV2RunAttempt()?.attemptId);
        Assert.Equal(
            (false, "캠프에서만 이벤트 모드를 시작할 수 있습니다."),
            (ModeGame.Run.CanStartSpecialModeFromLobby(GameModeType.Stardust, out failure), failure)
        );
    }

    /// <summary>
    /// Classic must have 5 cursed slots of 16, the raid none of 9. Null leaves the number of curses
    /// open, and only the size of the board is checked.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Classic, 5, 16)]
    [InlineData(GameModeType.BorderBlockade, 0, 9)]
    [InlineData(GameModeType.TrialOfBlasphemer, null, 9)]
    [InlineData(GameModeType.StoneDaily, null, 9)]
    [InlineData(GameModeType.IcePuzzle, null, 9)]
    [InlineData(GameModeType.Sokoban, null, 9)]
    public void Free_modes_begin_too_each_with_its_own_board(GameModeType mode, int? curses, int slots)
    {
        _game.Enter(mode);
        bool[] cursed = BingoManager.Instance.GetCursedSlots();
        Assert.Equal(slots, cursed.Length);
        // The pattern skips null only: the 0 of the raid is a value and is checked.
        if (curses is { } known)
            Assert.Equal(known, cursed.Count(isCursed => isCursed));
        Assert.Equal(3, ModeGame.Save.Server.goldenKey);
    }

    [Fact]
    public void A_hero_who_packs_more_for_each_run_does_so_here_too()
    {
        // Must be set before the entry, which makes the hero from it. The dwarf then starts with
        // 15 pickaxes where the hero of the paid entry has 10.
        GameManager.Instance.currentPlayerType = PlayerType.Dwarf;
        _game.Enter(GameModeType.Classic);
        Assert.IsType<PlayerDwarf>(ModeGame.Run.ActivePlayer);
        // The challenge may go on after the game was closed.
        Assert.Equal((15, 15), (ItemManager.Instance.Pickaxes, ModeGame.Save.ActiveRun.inventory.pickaxes));
    }

    [Fact]
    public void Whoever_cant_be_given_all_that_belongs_to_his_run_goes_home()
    {
        _game.BeDeveloper();
        // ModeGame.Enter would wait for a run that never begins here, so the mode is entered
        // directly and the developer's mark is set by hand.
        Assert.True(_game.Driver.Ask(_ => ModeTrial.Enter(GameModeType.BorderBlockade, 1, 1)));
        BorderBlockadeService raid = BorderBlockadeService.Instance;
        // Replaced after the entry was accepted but before the run is built. The null effect makes
        // the building fail, while the party stays as it was, so that its removal can be checked
        // below.
        raid.PendingRun = new()
        {
            config = new() { fixedKarmaEffects = [null] },
            party = raid.PendingRun.party,
        };
        _game.Driver.StepUntil(() => Whereabouts.IsHome, maxSeconds: 20);
        Assert.Contains(_game.Driver.Log.Errors, error =>
            error.Contains("could not be built", StringComparison.Ordinal)
        );
        // This error was provoked, so it leaves the log once it has been checked.
        _game.Driver.Log.Errors.Clear();
        // The heroes of the raid go with it, or the camp would dress his own as one of them.
        Assert.Equal((false, null), (BorderBlockadePartyRuntime.IsActive, raid.PendingRun));
    }

    [Fact]
    public void A_raid_is_fought_on_the_board_that_was_laid_for_it()
    {
        // Any two blessings will do; taking them from the database keeps the test free of fixed
        // numbers.
        int[] known =
        [
            .. DataManager
                .Instance.ItemDB.GetItemsByCategory(ItemCategory.Blessing)
                .Take(2)
                .Select(bless => bless.itemID),
        ];
        _game.Enter(GameModeType.BorderBlockade);
        // Entering alone lays nothing: the call says false until the pending run has placements.
        Assert.False(ModeGame.Run.TryApplyConfirmedBorderBlockadeRaidBlessBoard());
        // The first two are good, for slots 4 and 0. The third names slot 9 on a board that ends
        // at 8, and the last has the item number 0. Both must be passed over without spoiling the
        // others.
        BorderBlockadeService.Instance.PendingRun.raidBlessPlacements =
        [
            new()
            {
                blessItemId = known[0],
                fixedTag = BlessTag.Power,
                slotIndex = 4,
            },
            new()
            {
                blessItemId = known[1],
                fixedTag = BlessTag.Joker,
                slotIndex = 0,
            },
            new() { blessItemId = known[1], slotIndex = 9 },
            new() { blessItemId = 0, slotIndex = 1 },
        ];
        Assert.True(ModeGame.Run.TryApplyConfirmedBorderBlockadeRaidBlessBoard());
        // Both sides are sorted, since only the set of blessings counts here and not the order in
        // which they were given.
        Assert.Equal(
            known.Order(),
            ModeGame.Run.ActivePlayer.currentPlayerBlesses.MyArtifacts.Values.Select(one => one.BaseData.itemID).Order()
        );
        // The index in this flat list is the slot number, and an empty slot is null. The count of
        // 2 below thus shows that the bad placements left nothing behind.
        BlessInstance?[] board = [.. BingoManager.Instance.GetCurrentBoardState().Cast<BlessInstance?>()];
        Assert.Equal(
            (known[1], known[0], 2),
            (board[0]?.BaseData.itemID, board[4]?.BaseData.itemID, board.Count(one => one is not null))
        );
    }
}
