/*
 * Tests how blessings are unlocked, discovered and won from bosses, through the requests of one
 * account. `Unlock` returns the bare status, so that a refusal (400) can be compared like a
 * success (200), while the other requests go through `Ask` and give typed answers. An unlock is
 * refused without a run, so the tests enter a stage or win some first. `_blessings` supplies ids
 * in the order of the content; the boss test changes its content before the server starts with it.
 */
using Server;
using Xunit;

public sealed class BlessingsTests
{
    const int OnAFloor = 5;

    /// <summary>All that lie on floors.</summary>
    static readonly int[] _blessings =
    [
        .. OneAccount
            .Content.All<Blessing>()
            .Where(blessing => !blessing.IsFromBoss && blessing.itemID > 0)
            .Select(blessing => blessing.itemID),
    ];

    [Fact]
    public async Task Each_floor_wins_so_many_blessings_and_no_more()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        // The slice covers indexes 0 to 4, so `_blessings[OnAFloor]` below is the sixth id. The
        // content must hold at least six such blessings, or that index throws.
        foreach (int id in _blessings[..OnAFloor])
            Assert.Equal(200, await Unlock(account, id));
        int oneMore = _blessings[OnAFloor];
        Assert.Equal(400, await Unlock(account, oneMore));
        // What he has already doesn't count again.
        Assert.Equal(200, await Unlock(account, _blessings[0]));
        // By now he may have reached the next floor.
        account.WaitMinutes(1);
        // The same id was refused a minute earlier, so a refusal is not final: the number allowed
        // grows with the time spent in the run.
        Assert.Equal(200, await Unlock(account, oneMore));
        Assert.Equal(
            _blessings[..(OnAFloor + 1)],
            (await account.Ask<BlessUnlockResponseFb>("blessGetUnlocks")).unlockedBlessItemIds
        );
    }

    /// <summary>
    /// Special modes have altars, too, but the server counts only floors of the campaign. Those on the way to the first
    /// mode must be enough for all blessings that there are.
    /// </summary>
    [Fact]
    public async Task Whoever_has_opened_a_special_mode_may_unlock_all_blessings()
    {
        await using OneAccount account = await OneAccount.Start();
        int[] stages =
        [
            .. OneAccount.Content.All<ModeLevels>().Select(mode => mode.fromStage),
            .. OneAccount.Content.All<WaveChapter>().Select(wave => wave.unlockCondition.requiredNormalStageNumber),
        ];
        // The smallest stage number is the hardest case, as it leaves the fewest floors on which
        // blessings can be won. If these suffice, a mode that opens later has more to spare.
        await account.WinFirst(stages.Min());
        foreach (int id in _blessings)
            Assert.Equal(200, await Unlock(account, id));
    }

    [Fact]
    public async Task Only_a_run_wins_blessings_and_only_those_that_exist()
    {
        const int NoBlessing = 99;
        await using OneAccount account = await OneAccount.Start();
        // No run has been entered yet, so even an existing id is refused. The same id passes at
        // the end of the test, which shows that the missing run was the cause.
        Assert.Equal(400, await Unlock(account, _blessings[0]));
        await account.Enter(0);
        Assert.Equal(400, await Unlock(account, NoBlessing));
        Assert.Equal(200, await Unlock(account, _blessings[0]));
    }

    [Fact]
    public async Task A_blessing_is_discovered_once_whether_it_is_told_alone_or_with_its_run()
    {
        (int first, int second) = (_blessings[0], _blessings[1]);
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        foreach (int id in (int[])[first, second])
            Assert.Equal(200, await Unlock(account, id));
        await account.Ask<BlessUnlockResponseFb>(
            "blessSetDiscovered",
            new BlessSetDiscoveredRequest { blessItemId = first, discovered = true }
        );
        // Both ids are unlocked, but only `first` has been told as discovered, so the two lists in
        // the answer must differ.
        Assert.Equal([first], (await account.Ask<BlessUnlockResponseFb>("blessGetUnlocks")).discoveredBlessItemIds);
        // Of the three ids only `second` counts: 0 is passed over, and `first` was already
        // discovered through the single request. The expected count is therefore 1.
        RunSubmitSessionReportResponse report = await account.Ask<RunSubmitSessionReportResponse>(
            "gameRunSubmitClientSessionReport",
            new RunSubmitSessionReportRequest
            {
                runId = "a",
                reportSeq = 1,
                blessDiscoveredIds = [0, first, second],
            }
        );
        Assert.Equal(1, report.blessDiscoveredAppliedCount);
    }

    [Fact]
    public async Task A_boss_gives_its_blessing_when_it_has_fallen_often_enough()
    {
        Content content = SteadyContent.Read();
        // No other blessing comes from that boss.
        foreach (Blessing blessing in content.All<Blessing>())
            blessing.bossChapterId = "";
        Blessing won = content.All<Blessing>().First(blessing => blessing.itemID > 0);
        // Points the blessing at the stage that the runs below enter, with two kills needed, so
        // that one kill can be told from enough.
        won.bossChapterId = "main_001";
        won.bossStageIndex = 0;
        won.requiredBossKillCount = 2;
        await using OneAccount account = await OneAccount.Start(content: content);
        await account.Enter(0, "a");
        await account.Enter(0, "b");
        Assert.Equal(400, await Unlock(account, won.itemID));
        // Kills count once for each run: "a" makes 1 of 2, "a" again leaves it at 1, and "b" makes
        // 2. If the repeat counted, the second call would already unlock the blessing.
        Assert.Empty((await Kill("a")).newlyUnlockedBlessingItemIds);
        Assert.Empty((await Kill("a")).unlockedBlessingItemIds);
        Assert.Equal([won.itemID], (await Kill("b")).newlyUnlockedBlessingItemIds);
        Assert.Equal([won.itemID], (await account.Ask<BlessUnlockResponseFb>("blessGetUnlocks")).unlockedBlessItemIds);
        // A run whose boss has fallen can't be given back: its stamina is spent.
        Assert.Equal((false, 50 - 2 * OneAccount.RunPrice), await GiveUp("b"));

        Task<StageBossKillResponse> Kill(string run) =>
            account.Ask<StageBossKillResponse>("gameStageBossKillRecord", new StageBossKillRequest { runId = run });

        // Returns the stamina along with the refusal, because a refund would show there: two runs
        // were paid on entry, and both prices must still be missing from the 50.
        async Task<(bool, int)> GiveUp(string run)
        {
            RunAbortRoomInstantiateFailureResponse answer = await account.Ask<RunAbortRoomInstantiateFailureResponse>(
                "runAbortRoomInstantiateFailure",
                new RunAbortRoomInstantiateFailureRequest { runId = run }
            );
            return (answer.runAborted, answer.satiety);
        }
    }

    /// <returns>The status of the answer: 200 if the blessing is his from now on.</returns>
    static async Task<int> Unlock(OneAccount account, int id) =>
        (
            await account.Player.Send(
                "blessSetUnlock",
                TestPlayer.Json.Write(new BlessSetUnlockRequest { blessItemId = id, unlocked = true })
            )
        ).Status;
}
