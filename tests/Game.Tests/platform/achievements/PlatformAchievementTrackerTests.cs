/*
 * Feeds a server answer to PlatformAchievementTracker and checks which achievement it offers to
 * report. An answer asked for by another account, or without progress, yields none.
 */
using OutGame.Platform;
using Xunit;

public sealed class PlatformAchievementTrackerTests
{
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
        tracker.Observe(asked, current, ClearedStages.Told(progress));
        tracker.SetPlayer("p");
        Assert.Equal(id, tracker.BeginNext(0));
        int old = tracker.Generation;
        // A new player makes the old generation stale, so the late success for "p" must not mark
        // the achievement as reported for "q".
        tracker.SetPlayer("q");
        tracker.Complete(old, id, success: true, 0);
        Assert.Equal(id, tracker.BeginNext(0));
    }
}
