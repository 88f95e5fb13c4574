/*
 * Plays a signed-in account against its own server to see that its combat power reaches the
 * ranking without the popup being opened. The test waits for the first daily sync, upgrades two
 * stats, and arrives at the camp once on the same day and once on the next. After each arrival it
 * reads the rank from the server, so the wall clock and the sync date in the save decide what is
 * expected.
 */
using Xunit;

public sealed class DailyScoresTests : IDisposable
{
    readonly WallClock _clock = new(new(2026, 12, 20, 3, 0, 0, TimeSpan.Zero));
    readonly GameDriver _driver;

    public DailyScoresTests()
    {
        Content content = SteadyContent.Read();
        // Has to be set before the server is built from this content.
        content.Get<Economy>(Economy.ResourceName).newAccount["StarSeed"] = 50_000;
        _driver = GameDriver.Start("1.Game", wallClock: _clock, server: new OwnServer(content: content));
        // The driver needs the clock at its start, so the clock gets its game only afterwards.
        _clock.Game = _driver.Game;
        _driver.SignIn();
        _driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
    }

    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whoever_never_opens_a_ranking_stands_there_all_the_same_and_climbs_the_day_after_he_grew()
    {
        _driver.StepUntil(() => Save.Local.lastLeaderboardSyncDate == "2026-12-20", 20);
        int first = Place();
        Assert.InRange(first, 100, 119);
        AstraManager astra = _driver.Find<AstraManager>();
        foreach (AstraStatType stat in (AstraStatType[])[AstraStatType.Attack, AstraStatType.Hp])
            for (int level = 0; level < 10; level++)
                Assert.True(_driver.Ask(_ => astra.TryUpgradeStatAsync(stat)));
        Arrive();
        // Twenty upgrades have succeeded, but the score of this day was already sent, so the place
        // must not move.
        Assert.Equal(first, Place());
        _clock.Begin += TimeSpan.FromDays(1);
        // The game learns of the new day from the first answer that it gets.
        Place();
        Arrive();
        Assert.Equal("2026-12-21", Save.Local.lastLeaderboardSyncDate);
        // The upper bound is one less than the first place, so standing still fails too.
        Assert.InRange(Place(), 1, first - 1);
    }

    void Arrive()
    {
        _driver.Find<GameManager>().Arrival.CampStands();
        _driver.Run(3);
    }

    int Place() =>
        _driver
            .Ask(static ct =>
                LeaderboardService.Instance.GetAsync(
                    LeaderboardService.CategoryCombatPower,
                    null,
                    forceRefresh: true,
                    1,
                    ct
                )
            )
            .myRank;
}
