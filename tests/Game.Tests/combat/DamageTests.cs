/*
 * Checks how much a hit hurts, from the bonuses that go into its damage to what shield, block and
 * health make of it. Each test builds a duel, changes it, strikes, and then runs the ground for a
 * moment, because the hit only lands as time passes. The duel collects the hits, and the tests
 * compare them with the health that the enemy has left. A plain hit does 100, and the duel fixes
 * each draw of chance at 0.5, so the expected numbers are exact.
 */
using Xunit;
using static BonusType;

public sealed class DamageTests
{
    /// <summary>
    /// Each case pairs the expected damage with the change to the duel that leads to it. The name
    /// of the case is its key and also what the test run shows.
    /// </summary>
    static readonly Dictionary<string, (int Damage, Action<Duel> Change)> _cases = new()
    {
        ["plain"] = (150, duel => duel.Attack.damageRate = 1.5f),
        ["bonuses of the attack"] = ((150 + 10) * 12 / 10, duel =>
        {
            duel.Attack.damageRate = 1.5f;
            // The constant is added before the percentage: (150 + 10) * 1.2 = 192, whereas the
            // other order would give 190.
            Keep(duel, (ConstDamage, 10), (PercentDamage, 0.2f));
        }),
        ["12.5 is 12"] = (12, duel => duel.Attack.damageRate = 0.125f),
        ["13.5 is 14"] = (14, duel => duel.Attack.damageRate = 0.135f),
        ["less than nothing"] = (0, duel => Keep(duel, (PercentDamage, -2))),
        ["more than numbers hold"] = (int.MaxValue, duel => duel.Attack.damageRate = 1e9f),
        ["always critical"] = (200, duel => Keep(duel, (ConstCriticalRate, 150))),
        ["never critical"] = (100, duel => Keep(duel, (ConstCriticalRate, -10))),
        ["critical by a draw"] = (200, duel => Keep(duel, (ConstCriticalRate, 50.1f))),
        ["not critical by a draw"] = (100, duel => Keep(duel, (ConstCriticalRate, 50))),
        ["critical once, and stronger"] = ((200 + 50) * 11 / 10, duel =>
        {
            // The negative rate alone would rule out a critical hit, so only the one-time bonus
            // below can cause it. The doubling grows by 0.5 to 2.5, and a tenth more of that makes
            // 275.
            Keep(duel, (ConstCriticalDamage, 0.5f), (ConstCriticalRate, -10));
            Once(duel, (OnetimeCritical, 0), (PercentCriticalDamage, 0.1f));
        }),
        ["a normal attack"] = (140, duel =>
        {
            duel.Attack.isNormalAttack = true;
            duel.More(StatType.NormalAttackDamage, 0.4f);
            // Must have no effect, since the attack is not marked as a skill: the result is 140
            // and not 170.
            duel.More(StatType.SkillDamage, 0.3f);
        }),
        ["a charged skill"] = (130 * 3 / 2, duel =>
        {
            duel.Attack.isSkillAttack = true;
            duel.More(StatType.SkillDamage, 0.3f);
            // The bonus for skills gives 130, and the charge adds half of that, which makes 195.
            duel.Stats.Tune(duel, tuning =>
                (tuning.ChargeFixedUnitTimeSeconds, tuning.ChargeFixedSkillDamageMultiplier) = (1, 0.5f)
            );
        }),
        // 15 and a half of it are 22.5, which counts as 22; half of that again makes 33.
        ["twice half as much again, rounded twice"] = (33, duel =>
        {
            duel.Attack.damageRate = 0.15f;
            Once(duel, (PercentDamage, 0.5f), (PercentDamage, 0.5f));
        }),
        ["in the middle of an area"] = (120 * 3 / 2, duel => Area(duel, 3)),
        ["at its edge"] = (120, duel => Area(duel, 4)),
        ["no area"] = (100, duel =>
        {
            // Area keeps a tag that is already set, so the strike falls on the centre and still
            // does a plain 100.
            duel.Attack.synergyTags = AttackSynergyTag.Summon;
            Area(duel, 3);
        }),
        ["a tick of a condition"] = (300, duel =>
        {
            duel.Attack.applyDebuffDotDamageMultiplier = true;
            duel.Stats.Tune(duel, tuning => tuning.DebuffDotDamageMultiplier = 3);
        }),
    };

    /// <summary>
    /// Only the names are handed to xUnit, which cannot serialise delegates; the test looks its
    /// case up again by name.
    /// </summary>
    public static TheoryData<string> Cases => [.. _cases.Keys];

    [Theory, MemberData(nameof(Cases))]
    public void A_hit_hurts_as_much_as_all_bonuses_say(string what)
    {
        using var duel = new Duel();
        _cases[what].Change(duel);
        // The cases with an area have struck already, at a place of their own.
        if (duel.Hits.Count == 0)
            duel.Strike();
        duel.Ground.Run(0.1f);
        DamageInfo hit = Assert.Single(duel.Hits);
        Assert.Equal(_cases[what].Damage, hit.DamageAmount);
        // The damage may exceed the health, as with int.MaxValue, so it is capped at full health
        // and the enemy ends at 0.
        Assert.Equal(Duel.FullHealth - Math.Min(Duel.FullHealth, hit.DamageAmount), duel.Enemy.CurrentHp);
    }

    /// <summary>
    /// The bonuses are added to each other before they are applied: 0.1 + 0.5 gives 160, where
    /// multiplying them in turn would give 165. Of the two that depend on the enemy, only the
    /// fitting one counts.
    /// </summary>
    [Theory]
    [InlineData(false, 100 + 10 + 50)]
    [InlineData(true, 100 + 10 + 20)]
    public void Some_bonuses_ask_whether_it_is_a_boss(bool isBoss, int damage)
    {
        using var duel = new Duel(isBoss ? new EnemyBoss { data = Fighters.Body(maxHp: 1000) } : null);
        duel.More(StatType.AllDamage, 0.1f);
        duel.More(StatType.NormalMonsterDamage, 0.5f);
        duel.More(StatType.BossDamage, 0.2f);
        duel.Strike();
        duel.Ground.Run(0.1f);
        Assert.Equal(damage, Assert.Single(duel.Hits).DamageAmount);
    }

    [Fact]
    public void A_shield_takes_its_part_of_a_hit()
    {
        using var duel = new Duel();
        duel.Enemy.HealthSystem.AddShield(30);
        duel.Strike();
        duel.Ground.Run(0.2f);
        DamageInfo hit = Assert.Single(duel.Hits);
        // The amount of the hit stays at 100 even though the shield takes 30 of it; only the two
        // parts show where it went.
        Assert.Equal((100, 30, 70), (hit.DamageAmount, hit.DamageToShield, hit.DamageToHealth));
        Assert.Equal(Duel.FullHealth - 70, duel.Enemy.CurrentHp);
    }

    [Fact]
    public void A_hit_that_is_blocked_takes_nothing()
    {
        using var duel = new Duel();
        duel.Enemy.AttributeSystem.SetBaseStat(StatType.DefenceRate, 100);
        duel.Strike();
        duel.Ground.Run(0.2f);
        DamageInfo hit = Assert.Single(duel.Hits);
        // A block leaves the amount at 100 and empties both parts, so the amount alone does not
        // tell whether anything was lost.
        Assert.Equal((100, 0, 0), (hit.DamageAmount, hit.DamageToShield, hit.DamageToHealth));
        Assert.Equal(Duel.FullHealth, duel.Enemy.CurrentHp);
    }

    [Fact]
    public void A_hit_counts_only_what_it_took_itself()
    {
        using var duel = new Duel();
        HealthSystem health = duel.Enemy.HealthSystem;
        health.OnDamaged += Bleed;
        duel.Strike();
        duel.Ground.Run(0.1f);
        // The bleeding takes 30 more while the hit is still being handled: 1000 - 100 - 30 = 870.
        // The hit must still report its own 100.
        Assert.Equal((100, 870), (Assert.Single(duel.Hits).DamageToHealth, duel.Enemy.CurrentHp));

        void Bleed(DamageInfo hit)
        {
            // Comes before the damage, which raises the same event again and would otherwise call
            // this handler without end.
            health.OnDamaged -= Bleed;
            health.TakeDamage(Fighters.Hit(30));
        }
    }

    [Fact]
    public void The_smallest_hit_counts_on_the_largest_boss()
    {
        using var duel = new Duel(new RaidBoss { data = Fighters.Body() });
        // The ordinary maximum is only 1, so the health that is checked below can only come from
        // the extended provider.
        duel.Enemy.HealthSystem.Initialize(
            () => 1,
            extendedBossMaxHpProvider: duel.Enemy.AttributeSystem.GetExtendedBossMaxHp
        );
        duel.Attack.damageRate = 0.01f;
        // Two places close together, yet the boss must be hit just once.
        duel.Strike(new(2, 3, 0), new(2.2f, 3, 0));
        duel.Ground.Run(0.1f);
        // A float could not show this loss: near 45 billion its neighbouring values lie 4096
        // apart.
        Assert.Equal(
            (1, 44_999_999_999),
            (Assert.Single(duel.Hits).DamageToHealth, duel.Enemy.HealthSystem.CurrentHp64)
        );
    }

    [Fact]
    public void A_one_time_bonus_goes_with_its_use_and_a_late_one_with_its_hit()
    {
        using var duel = new Duel();
        duel.AddEnemy(3, 3);
        duel.Attack.colliderData.colliderRange = 3;
        Once(duel, (PercentDamage, 1));
        bool isFirst = true;
        // Runs for each target. The bonus added here for the first one makes 200 * 1.5 = 300 and
        // must be gone for the second, which takes 200. The bonus given before the strike covers
        // both targets and is used up by the next strike.
        duel.Attacks.onBeforeAttackApplied += (_, attack) =>
        {
            if (isFirst)
                attack.AddOneTimeModifier(new(this, PercentDamage, 0.5f));
            isFirst = false;
        };
        duel.Strike();
        duel.Ground.Run(0.2f);
        duel.Strike();
        duel.Ground.Run(0.2f);
        Assert.Equal([300, 200, 100, 100], duel.Hits.Select(hit => hit.DamageAmount));
    }

    /// <summary>
    /// Adds bonuses that stay with the attack, whereas those of Once are used up by a strike.
    /// </summary>
    static void Keep(Duel duel, params (BonusType Type, float Value)[] bonuses)
    {
        foreach ((BonusType type, float value) in bonuses)
            duel.Instance.AddModifier(new(duel, type, value));
    }

    static void Once(Duel duel, params (BonusType Type, float Value)[] bonuses)
    {
        foreach ((BonusType type, float value) in bonuses)
            duel.Instance.AddOneTimeModifier(new(duel, type, value));
    }

    /// <summary>
    /// Strikes the cell in column 2 at the given row, while the enemy stands at row 3: row 3 puts
    /// him in the centre, row 4 one cell away from it. It runs the ground itself, so that the hit
    /// is already there when the test decides whether to strike.
    /// </summary>
    static void Area(Duel duel, int row)
    {
        if (duel.Attack.synergyTags == AttackSynergyTag.None)
            duel.Attack.synergyTags = AttackSynergyTag.Area;
        duel.Attack.colliderData.colliderRange = 3;
        duel.Stats.Tune(duel, tuning =>
            (tuning.AreaAttackDamageMultiplier, tuning.AreaAttackCenterDamageMultiplier) = (1.2f, 1.5f)
        );
        duel.Strike(new System.Numerics.Vector3(2, row, 0));
        duel.Ground.Run(0.1f);
    }

    /// <summary>
    /// Its health is far above what an int can hold, which is about 2.1 billion.
    /// </summary>
    sealed class RaidBoss : EnemyBoss
    {
        public override bool UseExtendedBossHealth => true;
        public override double BaseMaxHp64 => 45_000_000_000;
    }
}
