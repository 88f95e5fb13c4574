/*
 * Checks that time scales set by different owners are kept apart: the latest applies, and its
 * release brings back the one before.
 */
using Engine;
using Xunit;

public sealed class BlessingTimeHelperTests
{
    [Fact]
    public void Two_owners_of_time_do_not_end_each_other()
    {
        using var game = new Game(log: new TestLog());
        object card = new(),
            blessing = new();
        BlessingTimeHelper.SetTimeScale(card, 1.5f);
        BlessingTimeHelper.SetTimeScale(blessing, 1.2f);
        // 6 s at a scale of 1.2 take 5 s.
        Assert.Equal(5, BlessingTimeHelper.GetScaledDuration(6), 5);
        BlessingTimeHelper.ReleaseTimeScale(blessing);
        Assert.Equal(1.5f, BlessingTimeHelper.GlobalTimeScale);
        BlessingTimeHelper.ReleaseTimeScale(card);
        Assert.Equal(1, BlessingTimeHelper.GlobalTimeScale);
        BlessingTimeHelper.GlobalTimeScale = -3;
        // A scale of -3 counts as 0.1, so 1 s becomes 10 s.
        Assert.Equal(10, BlessingTimeHelper.GetScaledDuration(1), 5);
    }
}
