/*
 * Runs the achievement bridge in a real game against a scripted platform, which counts sign-ins,
 * records what is unlocked and takes its answers from a queue. Begin brings the player into the
 * idle camp, switches the integration on and reports the cleared stages. The tests queue their
 * answers before they call it, since the bridge signs in and reports while Begin runs.
 */
using Engine;
using OutGame.Platform;
using Xunit;

public sealed class PlatformEngagementTests : IDisposable
{
    readonly ScriptedPlayGames _platform = new();
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Nobody_signs_in_there_as_long_as_it_is_switched_off()
    {
        // Only the platform is added here, not the settings, so no bridge comes into being even
        // when cleared stages are reported.
        _driver.Game.Add<IPlayGames>(_platform);
        PlatformEngagementBridge.ObserveServerState("ann", ClearedStages.Told(1));
        _driver.Run(1);
        Assert.Equal((0, null), (_platform.SignIns, Game.Find<PlatformEngagementBridge>()));
    }

    [Fact]
    public void In_the_idle_camp_one_achievement_after_the_other_is_unlocked()
    {
        Begin();
        Assert.Equal(["tryout_first_stage", "tryout_five_stages"], _platform.Unlocked);
        _driver.Game.Application.SetPaused(true);
        _driver.Game.Application.SetPaused(false);
        // Coming back from a pause reports both achievements again, hence four entries for two
        // achievements.
        _driver.Run(12); // Somebody else may have signed in there meanwhile.
        Assert.Equal(4, _platform.Unlocked.Count);
    }

    [Fact]
    public void A_report_that_fails_is_tried_three_times()
    {
        // With an empty queue the platform lets an unlock succeed, as the test before shows. A try
        // beyond these seven answers would therefore leave an entry in Unlocked.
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

    void Begin(float seconds = 5)
    {
        _driver.SignIn("ann");
        // The bridge is to find the camp idle, so the entry phases and whatever pauses the game
        // must be over first.
        _driver.StepUntil(
            () =>
                GameManager.Instance is { CurrentCampEntryPhase: GameManager.CampEntryPhase.None } game
                && !game.InGamePlayPauseCheck(),
            20
        );
        _driver.Game.Add<IPlayGames>(_platform);
        _driver.Game.Add(_driver.Content.Get<PlatformEngagementSettings>("tryout"));
        PlatformEngagementBridge.ObserveServerState("ann", ClearedStages.Told(2));
        _driver.Run(seconds);
    }
}
