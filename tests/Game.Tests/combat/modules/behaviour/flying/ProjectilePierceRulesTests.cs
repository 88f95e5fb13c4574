/*
 * Checks which things a flying shot may pass through, first by asking ProjectilePierceRules
 * directly and then by firing a real arrow. The rule tests lay a small floor and put one thing on
 * it, while the arrow test steps a whole game until the shot is over. Another test reads planted
 * content, where a GridFeature without a shape has to be reported as a mistake.
 */
using Engine;
using Xunit;

public sealed class ProjectilePierceRulesTests
{
    /// <summary>
    /// Kind and side count together: an UnBreakable thing stops the shot when Neutral, but is
    /// pierced when it belongs to the Enemy.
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
        // Without either flag the shot stops at its first hit, whatever it hit. One flag is enough
        // to carry it on, but just through what can be pierced.
        Assert.Equal(
            (true, !isPierced, !isPierced),
            (
                ProjectilePierceRules.ShouldStopAfterHit(false, false, feature),
                ProjectilePierceRules.ShouldStopAfterHit(true, false, feature),
                ProjectilePierceRules.ShouldStopAfterHit(false, true, feature)
            )
        );
    }

    [Theory]
    [InlineData("breakable-wall", true)]
    [InlineData("solid", true)]
    [InlineData("obstacle", false)]
    [InlineData("lamp-post", false)]
    [InlineData("chest", true)]
    public void Even_a_piercing_shot_ends_at_what_does_not_give_way(string obstacle, bool isFoe)
    {
        using var driver = GameDriver.Start();
        Character archer = isFoe ? driver.Put<Enemy>("panic", 1, 4) : driver.Put<Player>("warrior", 1, 4);
        driver.Put<GridFeature>(obstacle, 4, 4);
        archer.AttackSystem.GenerateAttack(
            driver.Content.Get<AttackData>("arrow"),
            archer,
            targetingResult: new([driver[7, 4].vector3Pos])
        );
        ModuleExecutor arrow = driver.Find<ModuleExecutor>();
        // Piercing is forced before the first step, so the arrow has it for its whole flight from
        // x = 1.
        arrow.forcePierce = true;
        driver.StepUntil(() => !arrow.IsActive, maxSeconds: 3);
        // The obstacle stands at x = 4 and the aim is x = 7, so an arrow that passed through would
        // end beyond this range.
        Assert.InRange(arrow.Object.Position.X, 3, 4);
    }

    [Fact]
    public void Content_refuses_what_nothing_could_hit()
    {
        using var folder = new PlantedContent(typeof(GridFeature).Assembly);
        Content content = folder
            .With("a/ghost-wall.xml", "<Object><GridFeature/></Object>")
            .With("a/stone.xml", "<Object><GridFeature/><BoxShape/></Object>")
            .Read(new TemplateFormat());
        // Single also proves that stone.xml, which has a BoxShape, is accepted.
        Assert.Contains("ghost-wall.xml", Assert.Single(content.Mistakes).ToString());
    }

    [Fact]
    public void Characters_of_both_sides_are_pierced()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Assert.True(ProjectilePierceRules.CanPierceThrough(ground.PutHero(1, 1).HealthSystem));
        Assert.True(ProjectilePierceRules.CanPierceThrough(ground.PutEnemy(2, 1).HealthSystem));
        // No target at all counts as something that cannot be pierced.
        Assert.False(ProjectilePierceRules.CanPierceThrough(null));
    }
}
