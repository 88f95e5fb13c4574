using Engine;
using OutGame.Platform;
using Xunit;

public sealed class PlatformEngagementTests : IDisposable
{
    readonly ScriptedPlayGames _platform = new();
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Nothing_is_made_as_long_as_it_is_off()
    {
        _driver.Game.Add<IPlayGames>(_platform);
        PlatformEngagementBridge.ObserveServerState("ann", Reached(1));
        _driver.Run(1);
        Assert.Equal((0, null), (_platform.SignIns, Game.Find<PlatformEngagementBridge>()));
    }

    [Fact]
    public void In_the_idle_camp_one_after_the_other_is_unlocked()
    {
        Begin();
        Assert.Equal(["tryout_first_stage", "tryout_five_stages"], _platform.Unlocked);
        _driver.Game.Application.SetPaused(true);
        _driver.Game.Application.SetPaused(false);
        _driver.Run(12); // Somebody else may have signed in there meanwhile.
        Assert.Equal(4, _platform.Unlocked.Count);
    }

    [Fact]
    public void What_fails_is_tried_three_times()
    {
        foreach (
            string? answer in (string?[])
                ["", "report_failed", null, "report_failed", "report_failed", "report_failed", "report_failed"]
        )
            _platform.Errors.Enqueue(answer);
        Begin(seconds: 400);
        Assert.Empty(_platform.Unlocked);
        Assert.Empty(_platform.Errors);
    }

    [Fact]
    public void Who_has_signed_out_there_is_asked_no_more_until_he_wants_to()
    {
        _platform.Errors.Enqueue("");
        _platform.Errors.Enqueue("signed_out");
        Begin(seconds: 100);
        Assert.Equal(1, _platform.SignIns);
        Assert.True(PlatformEngagementBridge.TryConnectGooglePlayGamesFromUserAction());
        _driver.Run(3);
        Assert.Equal(2, _platform.Unlocked.Count);
    }

    [Theory]
    [InlineData("ann", "ann", 1, "a")]
    [InlineData("bob", "ann", 1, null)]
    [InlineData("ann", "ann", 0, null)]
    public void Only_what_this_account_has_reached_counts(string asked, string current, int progress, string? id)
    {
        var tracker = new PlatformAchievementTracker(
            [
                new()
                {
                    key = "a",
                    triggerType = "ClearStage",
                    googleAchievementId = "a",
                },
            ],
            useGameCenter: false
        );
        tracker.Observe(asked, current, Reached(progress));
        tracker.SetPlayer("p");
        Assert.Equal(id, tracker.BeginNext(0));
        int old = tracker.Generation;
        tracker.SetPlayer("q");
        tracker.Complete(old, id, success: true, 0);
        Assert.Equal(id, tracker.BeginNext(0));
    }

    [Theory]
    [InlineData("", 10, "ClearStage", "Google Play Games project ID is missing.")]
    [InlineData("12a", 10, "ClearStage", "Google Play Games project ID must contain digits only.")]
    [InlineData(
        "12",
        9,
        "ClearStage",
        "Configure at least 10 Google Play Games achievements before enabling the integration."
    )]
    [InlineData("12", 10, "24", "Invalid existing achievement trigger/tier: 0")]
    [InlineData("12", 10, "clearStage", "Invalid existing achievement trigger/tier: 0")]
    [InlineData("12", 10, "ClearStage", null)]
    public void Wrong_settings_keep_it_off(string gameId, int rows, string trigger, string? error) =>
        Assert.Equal(
            error,
            new PlatformEngagementSettings
            {
                enableGooglePlayGames = true,
                googleGameId = gameId,
                achievements =
                [
                    .. Enumerable
                        .Range(0, rows)
                        .Select(row => new PlatformAchievementMapping
                        {
                            key = $"{row}",
                            triggerType = trigger,
                            googleAchievementId = $"id{row}",
                        }),
                ],
            }.GoogleConfigurationError()
        );

    void Begin(float seconds = 5)
    {
        _driver.SignIn("ann");
        _driver.StepUntil(
            () =>
                GameManager.Instance is { CurrentCampEntryPhase: GameManager.CampEntryPhase.None } game
                && !game.InGamePlayPauseCheck(),
            20
        );
        _driver.Game.Add<IPlayGames>(_platform);
        _driver.Game.Add(_driver.Content.Get<PlatformEngagementSettings>("tryout"));
        PlatformEngagementBridge.ObserveServerState("ann", Reached(2));
        _driver.Run(seconds);
    }

    static AchievementStateResponse Reached(int stages) =>
        new()
        {
            ok = true,
            definitionEntries =
            [
                new()
                {
                    triggerType = (int)AchievementTriggerType.ClearStage,
                    tiers =
                    [
                        new() { tierOrder = 1, targetValue = 1 },
                        new() { tierOrder = 2, targetValue = 2 },
                        new() { tierOrder = 3 },
                    ],
                },
            ],
            progressEntries = [new() { triggerType = (int)AchievementTriggerType.ClearStage, progress = stages }],
        };
}
