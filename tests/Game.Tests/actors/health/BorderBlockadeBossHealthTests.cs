/*
 * Checks the arithmetic of a boss's health with plain numbers and without a running game: damage,
 * a changed maximum, rounding and the score.
 */
using Xunit;

public sealed class BorderBlockadeBossHealthTests
{
    /// <summary>The boss has 333 of 1000 left when the maximum changes.</summary>
    [Theory]
    [InlineData(1500, true, 500)]
    [InlineData(1500, false, 333 + 500)]
    [InlineData(500, false, 333)]
    [InlineData(200, false, 200)]
    public void A_new_maximum_keeps_the_part_or_heals_by_the_growth(long maximum, bool preserveRatio, long expected)
    {
        // Damage returns what was really taken, so -5 takes nothing. Keeping the part turns 333 of
        // 1000 into 499.5 of 1500, rounded to 500. Otherwise growth is added, and a smaller
        // maximum only cuts what exceeds it.
        var health = new BorderBlockadeBossHealth(1000);
        Assert.Equal(667, health.Damage(667));
        Assert.Equal(0, health.Damage(-5));
        health.Resize(maximum, preserveRatio);
        Assert.Equal((expected, maximum), (health.Current, health.Maximum));
    }

    [Theory]
    [InlineData(2.5, 2L)]
    [InlineData(3.5, 4L)]
    [InlineData(0.9, null)]
    [InlineData(double.NaN, null)]
    [InlineData(45_035_996_274.0, null)]
    public void A_maximum_is_rounded_or_refused(double value, long? expected)
    {
        // Halves go to the even neighbour, 2.5 to 2 and 3.5 to 4. But 0.9 is refused, although it
        // would round to 1.
        if (expected is { } rounded)
            Assert.Equal(rounded, BorderBlockadeBossHealth.RoundMaximum(value));
        else
            Assert.Throws<ArgumentOutOfRangeException>(() => BorderBlockadeBossHealth.RoundMaximum(value));
    }

    /// <summary>The part of the time that is left is added to the damage.</summary>
    [Theory]
    [InlineData(1_000_000, 30_000, 120_000, 1_000_000 + 250_000)]
    [InlineData(7, 1, 3, 7 + 2)]
    [InlineData(7, 0, 3, 7)]
    public void A_fast_fight_scores_more(long damage, long left, long limit, long score) =>
        Assert.Equal(score, BorderBlockadeBossHealth.Score(damage, left, limit));
}
