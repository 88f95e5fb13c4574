using Server;
using Xunit;

public sealed class BlessingsTests
{
    [Fact]
    public async Task Each_floor_wins_so_many_blessings_and_no_more()
    {
        const int OnAFloor = 5;
        await using OneAccount account = await OneAccount.Start();
        int[] all =
        [
            .. OneAccount
                .Content.All<Blessing>()
                .Where(blessing => !blessing.IsFromBoss && blessing.itemID > 0)
                .Select(blessing => blessing.itemID),
        ];
        Assert.Equal(400, await Unlock(all[0]));
        await account.Enter(0);
        foreach (int id in all[..OnAFloor])
            Assert.Equal(200, await Unlock(id));
        // One that he has, one too many, and one that there isn't.
        Assert.Equal((200, 400, 400), (await Unlock(all[0]), await Unlock(all[OnAFloor]), await Unlock(99)));
        account.WaitMinutes(1);
        Assert.Equal(200, await Unlock(all[OnAFloor]));
        await account.Ask<BlessUnlockResponseFb>(
            "blessSetDiscovered",
            new BlessSetDiscoveredRequest { blessItemId = all[1], discovered = true }
        );
        BlessUnlockResponseFb known = await account.Ask<BlessUnlockResponseFb>("blessGetUnlocks");
        Assert.Equal(all[..(OnAFloor + 1)], known.unlockedBlessItemIds);
        Assert.Equal([all[1]], known.discoveredBlessItemIds);
        RunSubmitSessionReportResponse report = await account.Ask<RunSubmitSessionReportResponse>(
            "gameRunSubmitClientSessionReport",
            new RunSubmitSessionReportRequest
            {
                runId = "a",
                reportSeq = 1,
                blessDiscoveredIds = [0, all[1], all[2]],
            }
        );
        Assert.Equal(1, report.blessDiscoveredAppliedCount);

        async Task<int> Unlock(int id) =>
            (
                await account.Player.Send(
                    "blessSetUnlock",
                    TestPlayer.Json.Write(new BlessSetUnlockRequest { blessItemId = id, unlocked = true })
                )
            ).Status;
    }

    [Fact]
    public async Task A_boss_gives_its_blessing_when_it_has_fallen_often_enough()
    {
        Content content = SteadyContent.Read();
        // No other blessing comes from that boss.
        foreach (Blessing blessing in content.All<Blessing>())
            blessing.bossChapterId = "";
        Blessing won = content.All<Blessing>().First(blessing => blessing.itemID > 0);
        won.bossChapterId = "main_001";
        won.bossStageIndex = 0;
        won.requiredBossKillCount = 2;
        await using OneAccount account = await OneAccount.Start(content: content);
        await account.Enter(0, "a");
        await account.Enter(0, "b");
        Assert.Equal(
            400,
            (await account.Player.Send("blessSetUnlock", $$"""{"blessItemId":{{won.itemID}},"unlocked":true}""")).Status
        );
        Assert.Empty((await Kill("a")).newlyUnlockedBlessingItemIds);
        Assert.Empty((await Kill("a")).unlockedBlessingItemIds);
        Assert.Equal([won.itemID], (await Kill("b")).newlyUnlockedBlessingItemIds);
        Assert.Equal([won.itemID], (await account.Ask<BlessUnlockResponseFb>("blessGetUnlocks")).unlockedBlessItemIds);
        // A run whose boss has fallen can't be given back: its stamina is spent.
        Assert.Equal((false, 50 - 2 * OneAccount.RunPrice), await GiveUp("b"));

        Task<StageBossKillResponse> Kill(string run) =>
            account.Ask<StageBossKillResponse>("gameStageBossKillRecord", new StageBossKillRequest { runId = run });

        async Task<(bool, int)> GiveUp(string run)
        {
            RunAbortRoomInstantiateFailureResponse answer = await account.Ask<RunAbortRoomInstantiateFailureResponse>(
                "runAbortRoomInstantiateFailure",
                new RunAbortRoomInstantiateFailureRequest { runId = run }
            );
            return (answer.runAborted, answer.satiety);
        }
    }
}
