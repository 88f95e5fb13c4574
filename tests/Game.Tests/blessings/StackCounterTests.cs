/*
 * Checks how a StackCounter gains, loses and restores stacks, and how karma bends those rules. The
 * tests tune chances to 0 or 1, so that no outcome is left to luck. Where a counter is given a
 * blessing, its count is mirrored in customStateValue, and Restore reads it back from there.
 */
using Xunit;

public sealed class StackCounterTests : IDisposable
{
    readonly BoardGame _game = new();

    AttributeSystem Karma => _game.Hero.AttributeSystem;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// With both chances at 1 the first gain is doubled to 2 and gets one more, making 3. The
    /// second is only doubled, making 5.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1, 2)]
    [InlineData(1, 0, 2, 4)]
    [InlineData(0, 1, 2, 3)]
    [InlineData(1, 1, 3, 5)]
    public void Karma_doubles_gains_and_adds_one_to_the_first(
        float toDouble,
        float toBeginWithOne,
        int first,
        int second
    )
    {
        Karma.Tune(this, tuning =>
            (tuning.StackDoubleGainChance, tuning.StackStartFromOneChance) = (toDouble, toBeginWithOne)
        );
        var stacks = new StackCounter(_game.Hero);
        Assert.True(stacks.Gain());
        Assert.Equal(first, stacks.Count);
        Assert.True(stacks.Gain(most: 5));
        Assert.Equal(second, stacks.Count);
    }

    [Fact]
    public void The_blessing_remembers_them_until_they_are_lost()
    {
        var blessing = new BlessInstance(BoardGame.Record(BlessTag.Power), -1);
        var stacks = new StackCounter(_game.Hero, blessing);
        // Four gains against a limit of 3 show that the count stops there.
        for (int i = 0; i < 4; i++)
            stacks.Gain(most: 3);
        Assert.Equal((3, 3f), (stacks.Count, blessing.customStateValue));
        Karma.Tune(this, tuning => tuning.StackRetentionChance = 1);
        // A retention chance of 1 keeps the stacks, and Lose reports false because nothing was
        // lost.
        Assert.False(stacks.Lose());
        Karma.Tune(this, tuning => tuning.StackRetentionChance = 0);
        Assert.True(stacks.Lose());
        Assert.Equal((0, 0f), (stacks.Count, blessing.customStateValue));
        // With no stacks left, Lose reports false even though retention is off.
        Assert.False(stacks.Lose());
    }

    /// <summary>
    /// Fractions are cut off, negative numbers and NaN become 0, and huge ones stop at the limit of
    /// 3. The corrected number is also written back to the blessing.
    /// </summary>
    [Theory]
    [InlineData(2.7f, 2)]
    [InlineData(-5, 0)]
    [InlineData(1e30f, 3)]
    [InlineData(float.NaN, 0)]
    public void A_file_can_hold_any_number(float saved, int count)
    {
        var blessing = new BlessInstance(BoardGame.Record(BlessTag.Power), -1) { customStateValue = saved };
        var stacks = new StackCounter(_game.Hero, blessing);
        stacks.Restore(most: 3);
        Assert.Equal((count, (float)count), (stacks.Count, blessing.customStateValue));
    }
}
