/*
 * Each of the three costs is taken in one running game and compared with its own limit, and the
 * exit code is 0 only when all three stay below. The claimed steps are written into the server
 * data first, since the refresh is timed against them. Refresh and coin are medians from Middle,
 * while the opening of the page is a single sample, as only the first one counts.
 */
using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>
/// What achievements cost: a coin in a fight, a look at all of them with 500 steps taken, and the first opening of
/// their page.
/// </summary>
static class AchievementTimes
{
    const int Claimed = 500,
        Times = 1000;

    [Trial(
        "--achievement-times",
        "measures what a coin, a refresh with 500 claimed steps and the first opening of the achievements cost"
    )]
    public static int Measure()
    {
        using GameDriver driver = ExchangeMoney.Start(100);
        AchievementManager achievements = driver.Find<AchievementManager>();
        ServerAuthorityData server = driver.Find<SaveLoadDataManager>().Server;
        for (int step = 1; step <= Claimed; step++)
            server.achievementClaimStates.Add(new() { achievementId = "stra_trade_count", tierOrder = step });
        // Progress of 500 * 100 = 50000 trades goes in before any timing, so this large jump is
        // not part of a sample.
        achievements.UpdateProgress(AchievementTriggerType.TradeWithStra, Claimed * 100);
        double refresh = Middle(() =>
            {
                achievements.RefreshFromSaveCache(emitEvents: true);
                achievements.HasClaimableAchievementRewards();
            }),
            coin = Middle(() => achievements.UpdateProgress(AchievementTriggerType.CollectGold, 1));
        var times = new PopupTimes(driver);
        PopupCanvasManager.Instance.OpenQuestPopup();
        // The popup's own opening passes here, so only the choice of the tab is timed next.
        driver.Run(1);
        (double opening, _) = times.Look(() => driver.Find<AchievementTab>().tabs.Choose(1), static () => { });
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    refreshMilliseconds = refresh,
                    coinMilliseconds = coin,
                    openMilliseconds = opening,
                }
            )
        );
        return refresh < 1 && coin < 0.05 && opening < 30 ? 0 : 1;
    }

    /// <summary>
    /// Really does the work 1000 times, so its effects add up, and returns the entry at index 500
    /// of the sorted times. A few slow calls, such as the first, hardly move that value.
    /// </summary>
    static double Middle(Action work)
    {
        var taken = new double[Times];
        for (int i = 0; i < Times; i++)
        {
            long before = Stopwatch.GetTimestamp();
            work();
            taken[i] = Stopwatch.GetElapsedTime(before).TotalMilliseconds;
        }
        Array.Sort(taken);
        return taken[Times / 2];
    }
}
