using Engine;
using Xunit;

public sealed class SecondStageTests
{
    [Theory]
    [InlineData("kaen", 1.3f, 68, 0)]
    [InlineData("kaen", 2.1f, 83, 83)]
    [InlineData("tsubaki", 1.1f, 44, 0)]
    [InlineData("tsubaki", 1.7f, 67, 67)]
    public void Who_charges_longer_hits_harder_and_further(string template, float seconds, int nearBy, int farOff)
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(8, 3);
        ground.PutHero<Player>(template);
        ground.Game.Add<IChance>(new FixedChance(0.9));
        var hits = new Dictionary<int, int>();
        foreach (int x in new[] { 1, 3 }) ground.PutTarget(x).HealthSystem!.OnDamaged += hit => hits.TryAdd(x, hit.DamageAmount);
        ground.Press(Key.D, seconds);
        ground.Run(1);
        Assert.Equal((nearBy, farOff), (hits[1], hits.GetValueOrDefault(3)));
    }
}
