/*
 * Checks how karma turns into the strength of a summon, and strength into its visible size. Both
 * tests tune a fresh AttributeSystem and ask SummonKarmaPerformance for the multiplier, the second
 * over many random rolls.
 */
using Engine;
using Xunit;

public sealed class SummonKarmaPerformanceTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// A bonus of 0.3 gives 1.3, and a duplicate at 0.5 gets half of that, 0.65. Size follows a
    /// third of the distance from 1, so 0.65 gives 1 - 0.35 / 3 = 0.8833.
    /// </summary>
    [Theory]
    [InlineData(0, 0, false, 1, 1)]
    [InlineData(0.3f, 0, false, 1.3f, 1.1f)]
    [InlineData(0.3f, 0.5f, true, 0.65f, 0.8833f)]
    [InlineData(0.3f, 0, true, 0, 0.6667f)]
    public void Bonuses_make_summons_stronger_and_larger(
        float bonus,
        float duplicate,
        bool isDuplicate,
        float strength,
        float size
    )
    {
        var stats = new AttributeSystem();
        stats.Tune(this, tuning =>
            (tuning.SummonPerformanceBonus, tuning.SummonDuplicatePerformance) = (bonus, duplicate)
        );
        float found = SummonKarmaPerformance.GetPerformanceMultiplier(stats, isDuplicate);
        Assert.Equal((strength, size), (found, MathF.Round(SummonKarmaPerformance.GetVisualScaleMultiplier(found), 4)));
    }

    [Fact]
    public void Each_summon_may_turn_out_well_or_badly_but_never_its_duplicate()
    {
        // A seeded chance makes the fifty rolls the same in every run.
        _ground.Game.Add<IChance>(new SeededChance(3));
        var stats = new AttributeSystem();
        stats.Tune(this, tuning => (tuning.SummonOutcomeRollEnabled, tuning.SummonDuplicatePerformance) = (true, 1));
        // The set drops repeats and sorts, leaving just the distinct outcomes to compare.
        var found = new SortedSet<float>();
        for (int i = 0; i < 50; i++)
            found.Add(SummonKarmaPerformance.GetPerformanceMultiplier(stats, false));
        Assert.Equal([0.7f, 1.5f, 2], found);
        Assert.Equal(1, SummonKarmaPerformance.GetPerformanceMultiplier(stats, true));
    }
}
