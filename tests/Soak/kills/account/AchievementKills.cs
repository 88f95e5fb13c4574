using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// A player earns achievements and takes their rewards over a bad line, and the power fails at random moments. Each
/// step must be paid once, and device and server must count the same.
/// </summary>
sealed class AchievementKills(int kills, int calls, int seed)
{
    const int LongestLifeSeconds = 20,
        Gems = 300,
        MoreThanUsual = 100_000;

    static readonly string[] _refused =
    [
        "gameAchievementClaimTier",
        "gameAchievementClaimAll",
        "gameAchievementReportProgress",
        "gameAchievementGetState",
    ];

    readonly Random _chance = new(seed);
    readonly Findings _wrong = new();
    Device _device;
    int _asked,
        _paid;
    bool _isLast;

    [Trial(
        "--achievement-kills",
        "cuts the power while a player earns achievements and takes their rewards over a bad line, and checks "
            + "that each step is paid once"
    )]
    public static int Run(int kills = 5, int calls = 300, int seed = 1) =>
        new AchievementKills(kills, calls, seed).Try();

    int Try()
    {
        Content content = ServerContent.Read();
        // The server believes only so much progress for each floor of a run. Nobody plays runs here, so it has to
        // believe more.
        foreach (Achievement one in content.Get<AchievementList>(AchievementList.ResourceName).achievements)
            one.onAFloor *= MoreThanUsual;
        var wall = new WallClock();
        using var server = new OwnServer(wall, content);
        _device = new Device(_chance, wall, server);
        for (int life = 0; !_isLast; life++)
        {
            _isLast = life >= kills && _asked >= calls;
            _device.Live("ground", life + 1, driver => Live(driver, life));
        }
        _wrong.Expect(_paid > 0, "no step was ever paid");
        _device.ExpectCuts(kills, _wrong);
        return _wrong.Tell(
            new
            {
                kills,
                cuts = _device.Cuts,
                asked = _asked,
                paid = _paid,
            }
        );
    }

    void Live(GameDriver driver, int life)
    {
        _device.Enter();
        driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        AchievementManager achievements = driver.Find<AchievementManager>();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        _device.Finish(purse.InitializeCurrency());
        // Now and then the line is good, and then device and server must agree.
        if (life % 5 == 0 || _isLast)
            Compare(driver, achievements, purse);
        if (_isLast)
            return;
        _device.CutAt(_chance.Next(1, 200));
        _device.Use(LongestLifeSeconds, () =>
        {
            if (_chance.Next(30) == 0)
                BadLine.Trouble(driver.Server, _chance, lost: 6, cut: 8, _refused);
            if (_chance.Next(10) == 0)
                achievements.UpdateProgress(
                    achievements.All[_chance.Next(achievements.All.Count)].counts,
                    _chance.Next(1, 50)
                );
            if (_chance.Next(10) == 0)
                Ask(achievements);
        });
    }

    void Ask(AchievementManager achievements)
    {
        _asked++;
        Task call = _chance.Next(10) switch
        {
            < 2 => achievements.ForceFlushProgressAsync(),
            // No achievement has this name: the server must refuse it.
            2 => achievements.ClaimRewardAsync("", 0),
            // Mostly he takes a reward that is ready.
            < 9 => achievements.All.FirstOrDefault(waiting => achievements.GetFocus(waiting).CanClaim) is { } ready
                ? Claim(achievements, ready)
                : achievements.FlushPendingProgressAsync(),
            _ => Claim(achievements, achievements.All[_chance.Next(achievements.All.Count)]),
        };
        call.Watch("achievements");
    }

    static Task Claim(AchievementManager achievements, Achievement one) =>
        achievements.ClaimRewardAsync(one.id, achievements.GetFocus(one).Step);

    void Compare(GameDriver driver, AchievementManager achievements, UserCurrencyManager purse)
    {
        driver.Ask(async _ =>
        {
            await achievements.ForceFlushProgressAsync();
            await purse.SyncBalancesAsync(silent: true);
        });
        AchievementStateResponse there = driver.Ask(ct =>
            BackendClients.Achievement.GetStateAsync(new(), forceRefresh: true, ct)
        );
        int gems = _device.Balance("StarGem");
        int worth = there.claimStates.Sum(claim =>
            achievements.All.Single(one => one.id == claim.achievementId).GemsOf(claim.tierOrder)
        );
        _paid = there.claimStates.Count;
        _wrong.Expect(
            (gems, there.achievementScore) == (Gems + worth, worth)
                && there.claimStates.DistinctBy(static claim => (claim.achievementId, claim.tierOrder)).Count()
                    == _paid,
            $"{gems} gems and a score of {there.achievementScore} on the server, and all steps come to {worth}"
        );
        _wrong.Expect(
            (purse.StarGem, achievements.Score) == (gems, worth),
            $"{purse.StarGem} gems and a score of {achievements.Score} on the device, {gems} and {worth} on "
                + "the server"
        );
        _wrong.Expect(
            there.claimStates.TrueForAll(claim => achievements.IsClaimed(claim.achievementId, claim.tierOrder)),
            "the device doesn't know all that was taken"
        );
        foreach (AchievementProgressEntryFb entry in there.progressEntries)
            _wrong.Expect(
                entry.progress == achievements.GetTotalProgress((AchievementTriggerType)entry.triggerType),
                $"{(AchievementTriggerType)entry.triggerType}: "
                    + $"{achievements.GetTotalProgress((AchievementTriggerType)entry.triggerType)} on the device, "
                    + $"{entry.progress} on the server"
            );
    }
}
