/*
 * Provokes blessings that surround somebody with an attack, by letting time pass, dealing damage
 * or landing hits, and checks what they launch. A test owns a blessing through Own or Board.Give,
 * places foes with Foe, and reads the launched executors from Sent. xUnit builds a new instance
 * for each case, so the room that the CompanionFight constructor enters is set up again and the
 * cases need no order.
 */
using Xunit;
using static BlessTag;

/// <summary>Blessings that lie around somebody.</summary>
public sealed class CloakBlessingTests : CompanionFight
{
    [Fact]
    public void A_sun_cloak_grows_and_stays_the_same_cloak()
    {
        BlessInstance blessing = Own("sun-cloak");
        Enemy near = Foe(5, 4),
            far = Foe(6, 4);
        Driver.Run(1.2f);
        Assert.Equal((true, false), (IsHurt(near), IsHurt(far)));
        blessing.SetBaseGrade(3);
        Board.Owned.ReapplyAllBuffs();
        Driver.Run(0.7f);
        Assert.True(IsHurt(far));
        // A single executor after the grade rose means that the running cloak widened from one
        // cell to two, without a second launch. Its reference then shows that losing the blessing
        // ends it.
        ModuleExecutor cloak = Assert.Single(Sent);
        Board.Owned.RemoveBlessing(blessing.InstanceID);
        Assert.False(cloak.IsActive);
    }

    /// <summary>
    /// The projectile module decides, not the shooter: a trap's shot without an attacker still
    /// brings a cloak, a plain hit brings none.
    /// </summary>
    [Theory]
    [InlineData(true, false, 1)]
    [InlineData(true, true, 1)]
    [InlineData(false, false, 0)]
    public void A_wind_cloak_answers_shots_and_stops_the_next_ones(bool isShot, bool isFromTrap, int cloaks)
    {
        Own("wind-cloak");
        Enemy shooter = Foe(8, 4);
        AttackData shot = new()
        {
            damageRate = 1,
            behaviorModule = isShot ? new ProjectileBehaviorModule() : null,
            behaviorDuration = 9,
            behaviorSpeed = 9,
            colliderData = new() { colliderRange = 0.5f },
        };
        Hero.HealthSystem.TakeDamage(
            new()
            {
                DamageAmount = 1,
                Attacker = isFromTrap ? null : shooter.Object,
                IsFromTrap = isFromTrap,
                AttackData = shot,
            }
        );
        Assert.Equal(cloaks, All<WindCloakObject>().Count);
        if (cloaks == 0)
            return;
        int life = Hero.CurrentHp;
        // The hit leaves the hero immortal for a moment. Without this, unchanged life would not
        // prove that the cloak stops shots.
        Hero.HealthSystem.ReleaseImmortal();
        shooter.AttackSystem.CreateModuleExecutor(shot, shooter, Hero.Object, new(4, 4, 0), new(6, 4, 0));
        Attacks.CreateModuleExecutor(shot, Hero, shooter.Object, new(8, 4, 0), new(4, 4, 0));
        Driver.Run(0.6f);
        Assert.Equal((life, true), (Hero.CurrentHp, IsHurt(shooter)));
        Driver.Run(1.2f);
        Assert.Empty(All<WindCloakObject>());
    }

    [Fact]
    public void Critical_hits_add_up_to_cloaks_that_spare_the_struck_unless_it_is_alone()
    {
        BlessInstance blessing = Own("soul-tracker-cloak", grade: 3);
        Enemy struck = Foe(6, 6),
            beside = Foe(7, 6);
        StrikeCritically(struck, times: 2);
        // The state value counts critical hits: two are stored, the third sets it back to 0 and
        // sends the cloak.
        Assert.Equal((2, 0), (blessing.customStateValue, Sent.Count));
        StrikeCritically(struck);
        Assert.Equal((0, beside.Object), (blessing.customStateValue, Assert.Single(Sent).Context.TargetTransform));
        beside.HealthSystem.ForceKill();
        StrikeCritically(struck, times: 3);
        Assert.Equal(struck.Object, Sent[^1].Context.TargetTransform);
    }

    [Theory]
    [InlineData(2, 2)]
    [InlineData(6, 4)]
    [InlineData(0, 0)]
    public void The_fallen_release_prisons_that_hunt_the_nearest(float wanted, int prisons)
    {
        Board.Give("soul-prison", (Chance, 1), (Scale, wanted));
        Enemy fallen = Foe(6, 6),
            near = Foe(7, 6),
            next = Foe(6, 4);
        fallen.HealthSystem.SetCurrentHealth(1, 0);
        Strike(fallen);
        Assert.Equal(prisons, Sent.Count);
        // The nearest foes take turns, one cell away and then two, and the slice cuts the row to
        // the expected count, which stops at four even when six are wanted.
        Assert.Equal(
            new[] { near.Object, next.Object, near.Object, next.Object }[..prisons],
            Sent.Select(prison => prison.Context.TargetTransform)
        );
        Assert.Equal(prisons, Sent.Select(prison => prison.startPosition).Distinct().Count());
    }

    /// <summary>
    /// The base critical rate is 0 here, so the added modifier is what makes these hits critical.
    /// </summary>
    void StrikeCritically(Enemy foe, int times = 1)
    {
        for (int i = 0; i < times; i++)
            Attacks.OnTargetHit(
                foe.HealthSystem,
                new() { damageRate = 0.1f },
                default,
                default,
                [new(this, BonusType.OnetimeCritical, 0)]
            );
    }
}
