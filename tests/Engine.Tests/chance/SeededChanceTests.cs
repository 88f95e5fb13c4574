/*
 * Checks that a seed gives a fixed sequence of numbers, first against a stored value and then
 * against the platform's own seeded generator.
 */
using Engine;
using Xunit;

public sealed class SeededChanceTests
{
    [Fact]
    public void Saved_runs_find_their_numbers_again()
    {
        var chance = new SeededChance(1);
        Assert.Equal(0.24866858415709278, chance.NextDouble());
        // The platform keeps the same sequence for old programs, so it can bear witness.
        foreach (int seed in (int[])[0, 1, -7, 123456789, int.MaxValue, int.MinValue])
        {
            var ours = new SeededChance(seed);
            var known = new Random(seed);
            for (int i = 0; i < 200; i++)
            {
                Assert.Equal(known.Next(-5, 1000), ours.Next(-5, 1000));
                Assert.Equal(known.NextDouble(), ours.NextDouble());
                // This range is wider than an int can hold, so the difference of its ends would
                // overflow.
                Assert.Equal(known.Next(int.MinValue, int.MaxValue), ours.Next(int.MinValue, int.MaxValue));
            }
        }
    }
}
