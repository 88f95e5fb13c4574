/*
 * Checks which targets a piercing projectile passes through and when a hit ends its flight.
 * CanPierceThrough judges the target alone; ShouldStopAfterHit joins that answer with two flags,
 * either of which allows piercing.
 */
using Xunit;

public sealed class ProjectilePierceRulesTests
{
    /// <summary>
    /// The last row differs from the third only in its side: an unbreakable feature can be pierced
    /// if it belongs to the enemy.
    /// </summary>
    [Theory]
    [InlineData(BreakType.SoftBreakable, Faction.Neutral, true)]
    [InlineData(BreakType.AttackBreakable, Faction.Neutral, true)]
    [InlineData(BreakType.UnBreakable, Faction.Neutral, false)]
    [InlineData(BreakType.Interact, Faction.Neutral, false)]
    [InlineData(BreakType.UnBreakable, Faction.Enemy, true)]
    public void Only_what_can_break_is_pierced(BreakType kind, Faction side, bool isPierced)
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        GridFeature feature = ground.Put(new GridFeature { breakType = kind, thisFaction = side }, 1, 1);
        Assert.Equal(isPierced, ProjectilePierceRules.CanPierceThrough(feature));
        // Without a flag the shot stops at anything; with either one it stops only where the
        // feature cannot be pierced.
        Assert.Equal((true, !isPierced, !isPierced), (ProjectilePierceRules.ShouldStopAfterHit(false, false, feature),
            ProjectilePierceRules.ShouldStopAfterHit(true, false, feature), ProjectilePierceRules.ShouldStopAfterHit(false, true, feature)));
    }

    [Fact]
    public void Characters_of_both_sides_are_pierced()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Assert.True(ProjectilePierceRules.CanPierceThrough(ground.PutHero(1, 1).HealthSystem));
        Assert.True(ProjectilePierceRules.CanPierceThrough(ground.PutEnemy(2, 1).HealthSystem));
        Assert.False(ProjectilePierceRules.CanPierceThrough(null));
    }
}
