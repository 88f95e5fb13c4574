/*
 * Checks how kill counts from the server are merged into the local campaign progress, and that a
 * run is settled only after its kill was reported. The constructor signs a player in, puts a
 * backend client with prepared answers in place of the usual one and gives the save five cleared
 * stages. Each test queues an answer first and then calls the service through the driver, which
 * passes the cancellation token.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using Progress = CampaignProgressService;

public sealed class StageBossKillServiceTests : IDisposable
{
    const CampaignDifficulty Normal = CampaignDifficulty.Normal;

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    readonly SaveLoadDataManager _save;

    public StageBossKillServiceTests()
    {
        _save = _driver.Find<SaveLoadDataManager>();
        _driver.SignIn("somebody");
        // The service takes its client from BackendClients, so this must happen before a test
        // calls it. The player is signed in by then.
        BackendClients.SetStageBossKills(new FirebaseStageBossKillBackendClient(_server));
        _save.Server.campaignProgress = FiveStages();
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Victories_over_a_boss_never_become_fewer()
    {
        // The save knows six kills at stage 2, but the server will answer four. Stage 3 is known
        // only to the server.
        _save.Server.campaignProgress.stageStates.Add(
            new()
            {
                chapterId = Progress.Chapter1Id,
                stageIndex = 2,
                bossKillCount = 6,
            }
        );
        Assert.False(StageBossKillService.HasAuthoritativeCounts);
        _server.Answer(
            """{"ok":true,"counts":[{"chapterId":"main_001","stageIndex":2,"bossKillCount":4},"""
                + """{"chapterId":"main_001","stageIndex":3,"bossKillCount":2}]}"""
        );
        _driver.Ask(ct => StageBossKillService.RefreshAsync(ct));
        Assert.True(StageBossKillService.HasAuthoritativeCounts);
        // The higher number wins at each stage: 6 against 4 stays 6, and nothing against 2 becomes
        // 2.
        Assert.Equal(6, Kills(2));
        Assert.Equal(2, Kills(3));
        // The last argument is refused when it is 0, even though stage 3 has two kills, and
        // accepted when it is 2.
        Assert.False(StageBossKillService.MeetsRequirement(Progress.Chapter1Id, Normal, 3, 0));
        Assert.True(StageBossKillService.MeetsRequirement(Progress.Chapter1Id, Normal, 3, 2));
        // The new progress comes without stage states, yet both counts are carried over into it.
        Progress.ApplyAuthoritativeProgress(FiveStages(), saveImmediately: false);
        Assert.Equal([6, 2], _save.Server.campaignProgress.stageStates.Select(state => state.bossKillCount));
        // Clearing the caches of the account forgets the counts, so a lookup falls back to 0.
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal(0, Kills(2));
        Assert.Empty(StageBossKillService.GetCountsSnapshot());

        static int Kills(int stage) => StageBossKillService.GetCount(Progress.Chapter1Id, Normal, stage);
    }

    [Fact]
    public void Kills_told_for_a_save_that_was_replaced_meanwhile_are_not_kept()
    {
        _server.Answer("""{"ok":true,"counts":[{"chapterId":"main_001","stageIndex":2,"bossKillCount":4}]}""");
        // The save is restored from its own snapshot while the request is under way. Its content
        // is the same, but it counts as another save, so the refresh is cancelled and writes
        // nothing.
        _server.Meanwhile = () => _save.RestoreGameDataSnapshot(_save.CreateGameDataSnapshot(), validate: false);
        Assert.Throws<OperationCanceledException>(() => _driver.Ask(ct => StageBossKillService.RefreshAsync(ct)));
        Assert.False(StageBossKillService.HasAuthoritativeCounts);
        Assert.Empty(_save.Server.campaignProgress.stageStates);
    }

    [Fact]
    public void No_run_is_settled_before_the_server_has_heard_of_the_kill()
    {
        _server.Answer("""{"ok":false}""");
        bool isSettled = false;
        // The callback stands for the settlement and sets the flag only when it is called. The
        // failed report throws before that, so the flag stays false.
        Exception problem = Assert.Throws<InvalidOperationException>(() =>
            _driver.Ask(ct =>
                StageBossKillService.BeforeSettlementAsync("a", true, () => Task.FromResult(isSettled = true), ct)
            )
        );
        Assert.Equal("BOSS_KILL_RETRY: invalid server response", problem.Message);
        Assert.False(isSettled);
    }

    /// <summary>The stages 0 to 4 of the first chapter are cleared.</summary>
    static CampaignProgressData FiveStages() =>
        new()
        {
            legacyMigrationCompleted = true,
            tracks =
            [
                new()
                {
                    chapterId = Progress.Chapter1Id,
                    highestClearedStageIndex = 4,
                    unlocked = true,
                },
            ],
        };
}
