/*
 * Checks blessings whose blows leave something behind on the struck foe: a burn, a shock, delayed
 * damage, a spear or a bomb. A test places foes, gives the hero a blessing with Own, strikes with
 * Strike, and then moves the clock with Driver.Run, because most effects show only after some
 * time. Results are read from the foe's health and statuses, from Hits by way of Count, or from
 * Marks. Several tests return a foe to Pool and take the same object out again, to prove that
 * nothing left on the old foe reaches the next one.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Blessings that leave something on whom a blow has met.</summary>
public sealed class MarkBlessingTests() : BlowFight(isLucky: true)
{
    /// <summary>
    /// Spears and bombs are both counted here, so a test can tell what a mark is only by owning one
    /// of these blessings at a time.
    /// </summary>
    int Marks => All<FollowingMark>().Count;

    [Fact]
    public void Fire_and_lightning_stay_on_whom_a_normal_hit_meets()
    {
        Enemy foe = Foe(6, 4),
            other = Foe(7, 4);
        Own("ignition");
        Own("lightning-ring");
        // This blow is tagged as an area attack and is not flagged as a normal one, so it must
        // leave neither status. It goes to a foe of its own, which keeps the second check on an
        // untouched one.
        Strike(other, new() { damageRate = 0, synergyTags = AttackSynergyTag.Area });
        Assert.Equal((false, false), (Has(other, StatusType.Burn), Has(other, StatusType.Shock)));
        Strike(foe);
        Assert.Equal((true, true), (Has(foe, StatusType.Burn), Has(foe, StatusType.Shock)));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(3, 0.43f)]
    public void Fire_hurts_again_after_the_seconds_that_its_blessing_names(int grade, float seconds)
    {
        Enemy foe = Foe(6, 4);
        List<(double Time, int Damage)> hurt = [];
        foe.HealthSystem.OnDamaged += hit => hurt.Add((Hero.Clock.Time, hit.DamageAmount));
        Own("ignition", grade);
        Strike(foe);
        // The extra tenth of a second lets the second damage arrive but not a third: at grade 3
        // the run lasts 0.53 seconds, and a third would be due only after 0.86. The list must
        // therefore hold exactly two entries.
        Driver.Run(seconds + 0.1f);
        Assert.Equal([6, 6], hurt.Select(hit => hit.Damage));
        Assert.Equal(seconds, hurt[1].Time - hurt[0].Time, 0.02);
    }

    [Theory]
    [InlineData(0.3f, 1, 3)]
    [InlineData(0.31f, 1, 0)]
    [InlineData(0.3f, 0.15f, 0)]
    public void The_weak_suffer_a_moment_longer(float life, float rate, int more)
    {
        Driver.Game.Add<IChance>(new FixedChance(0.99));
        Enemy foe = Foe(6, 4);
        HealthSystem health = foe.HealthSystem;
        // Wound sets health so that its own blow ends exactly at this value. With rate 1 it adds
        // 20 and the blow takes 20; with rate 0.15 both are 3. Only the later loss is then left to
        // measure.
        float left = MathF.Round(health.MaxHp * life);
        Own("deep-wound");
        Wound();
        Driver.Run(0.05f);
        Assert.Equal(left, health.CurrentHp);
        // The first check comes 0.05 seconds after the blow and sees no extra loss; by 0.15
        // seconds the extra 3 must be gone. A life of 0.31 lies just above the limit, and a blow
        // of 3 is too small to add anything.
        Driver.Run(0.1f);
        Assert.Equal(left - more, health.CurrentHp);

        // The next foe in the same body was never hurt.
        Wound();
        Pool.Return(foe.Object);
        Assert.Same(foe, Foe(6, 4));
        Driver.Run(0.2f);
        Assert.Equal(health.MaxHp, health.CurrentHp);

        void Wound()
        {
            health.SetCurrentHealth(left + MathF.Round(20 * rate), 0);
            Strike(foe, new() { damageRate = rate, isNormalAttack = true });
        }
    }

    [Fact]
    public void What_burned_out_flares_up_unless_it_was_taken_away()
    {
        Enemy foe = Foe(6, 4);
        Own("ember");
        AttackData ember = Attack("ember");
        foe.ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        // A burn that is released has not run its course, so no ember may follow. The second burn
        // is left alone for 3.3 seconds and must flare up exactly once.
        foe.ConditionHandler.ReleaseAllConditions();
        Driver.Run(0.2f);
        Assert.Equal(0, Count(ember));
        foe.ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        Driver.Run(3.3f);
        Assert.Equal(1, Count(ember));
    }

    [Fact]
    public void A_spear_makes_all_pain_worse_but_not_its_own()
    {
        Enemy foe = Foe(6, 4);
        Own("demon-spear");
        Strike(foe);
        Strike(foe);
        // The second blow finds a spear already in place and must not add another.
        Assert.Equal(1, Marks);
        // A blow of 12 costs 14, while one of 2 costs just 2, so the extra depends on the damage
        // and is no fixed sum. If the spear answered its own 2 points as well, the first loss
        // could grow beyond 14.
        AssertPain(foe, damage: 12, taken: 12 + 2);
        AssertPain(foe, damage: 2, taken: 2);
        Driver.Run(2);
        AssertPain(foe, damage: 12, taken: 12);
        Assert.Equal(0, Marks);
    }

    [Fact]
    public void The_next_foe_in_the_same_body_carries_no_spear()
    {
        Enemy foe = Foe(6, 4);
        Own("demon-spear");
        Strike(foe);
        Assert.Equal(1, Marks);
        Pool.Return(foe.Object);
        Assert.Same(foe, Foe(6, 4));
        // AssertPain lets half a second pass before the marks are counted, so the old spear has
        // that long to disappear, but it may not add damage even at once.
        AssertPain(foe, damage: 12, taken: 12);
        Assert.Equal(0, Marks);
    }

    /// <summary>Some leap out of the picture or dive into the floor.</summary>
    [Fact]
    public void No_mark_hangs_over_the_floor_while_its_foe_is_away()
    {
        Enemy foe = Foe(6, 4);
        Own("demon-spear");
        Strike(foe);
        SceneObject mark = Assert.Single(All<FollowingMark>()).Object;
        foe.Vanish();
        Driver.Run(0.1f);
        // The mark is moved far off rather than removed, since the same object must sit exactly on
        // the foe again after ComeBack.
        Assert.True(Vector2.Distance(foe.Object.Position, mark.Position) > 100);
        foe.ComeBack();
        Driver.Run(0.1f);
        Assert.Equal(foe.Object.Position, mark.Position);
    }

    [Theory]
    [InlineData(6, 2.9f, 1, 0)]
    [InlineData(5, 2.9f, 0, 1)]
    [InlineData(6, 3.1f, 0, 1)]
    public void A_bomb_goes_off_after_enough_hits_without_a_long_pause(int hits, float pause, int bursts, int bombsLeft)
    {
        Enemy foe = Foe(6, 4);
        Foe(7, 4);
        Own("impact-bomb");
        for (int i = 1; i <= hits; i++)
        {
            if (i == hits)
                Driver.Run(pause);
            Strike(foe);
        }
        Driver.Run(0.2f);
        // The hits of a bomb set no other one ticking.
        Assert.Equal((bursts * 2, bombsLeft), (Count(Attack("impact-bomb")), Marks));
    }

    [Fact]
    public void Nobody_carries_a_bomb_of_a_hero_who_is_away()
    {
        Enemy foe = Foe(6, 4);
        Own("impact-bomb");
        Hero.Object.IsOn = false;
        Strike(foe);
        Assert.Equal(0, Marks);
    }

    [Fact]
    public void Kept_stacks_go_off_again_with_each_further_hit()
    {
        Enemy foe = Foe(6, 4);
        Hero.AttributeSystem.Tune(this, tuning => tuning.StackRetentionChance = 1);
        Own("impact-bomb");
        for (int i = 0; i < 8; i++)
            Strike(foe);
        Driver.Run(0.2f);
        // The sixth hit sets off the bomb, and with a retention chance of 1 the seventh and eighth
        // each do so again: three bursts on a single foe.
        Assert.Equal(3, Count(Attack("impact-bomb")));
        Pool.Return(foe.Object);
        Driver.Run(0.1f);
        Assert.Equal(0, Marks);
    }

    [Fact]
    public void What_ails_one_flies_to_others_and_wakes_a_mandrake()
    {
        Enemy ill = Foe(4, 6),
            near = Foe(4, 8);
        Own("contagion", grade: 3);
        Own("mandrake");
        // A burn without a source must neither spread nor wake the mandrake. The same burn with
        // the hero as its source does both in the second half.
        ill.ConditionHandler.AddEffect(StatusType.Burn, 0, null, this);
        Driver.Run(1.5f);
        Assert.Empty(Hits);
        ill.ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        Driver.Run(1.7f);
        Assert.True(Has(near, StatusType.Burn));
        Assert.Contains(Hits, hit => hit.AttackData == Attack("mandrake") && hit.Target == ill);
    }

    [Fact]
    public void Who_caught_something_can_catch_it_again_after_a_rest()
    {
        Enemy near = Foe(4, 8);
        Own("contagion", grade: 3);
        AttackData spores = Attack("spore");
        Foe(4, 6).ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        Driver.Run(1.7f);
        Assert.True(Has(near, StatusType.Burn));
        Heal();
        // Calling OnTargetHit directly spares the wait for spores to fly, so only the rest since
        // the last infection decides the outcome.
        Attacks.OnTargetHit(near.HealthSystem, spores, default, default);
        Assert.False(Has(near, StatusType.Burn));
        Driver.Run(6);
        // Healing once more makes sure that the burn seen below comes from this hit and not from
        // anything that happened in the six seconds.
        Heal();
        Attacks.OnTargetHit(near.HealthSystem, spores, default, default);
        Assert.True(Has(near, StatusType.Burn));

        void Heal() => near.ConditionHandler.ReleaseAllConditions();
    }

    static bool Has(Enemy foe, StatusType status) => foe.ConditionHandler.HasStatus(status);

    /// <param name="taken">What the foe loses by the damage and by all that follows from it.</param>
    void AssertPain(Enemy foe, int damage, int taken)
    {
        // Health is read before the blow and again half a second later, so damage that follows
        // late is counted too. Callers must allow for that half second, as it also uses up the
        // lifetime of a mark.
        HealthSystem health = foe.HealthSystem;
        float before = health.CurrentHp;
        health.TakeDamage(Fighters.Hit(damage));
        Driver.Run(0.5f);
        Assert.Equal(taken, before - health.CurrentHp);
    }
}
