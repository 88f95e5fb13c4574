/*
 * Checks how health, shield and their events answer to hits, healing, a changed maximum,
 * immortality and the large health of raid bosses. Where attributes, factions or conditions
 * matter, a test puts real characters on the field; otherwise Bare gives a health system whose
 * maximum and defence come from functions. Most tests subscribe to events before they act, then
 * compare what was told with what is left. Several listeners strike, heal or take health from
 * within an event, so the order inside a hit is part of what is checked.
 */
using Xunit;
using static Fighters;

public sealed class HealthSystemTests : IDisposable
{
    /// <summary>
    /// Far above the 2,147,483,647 that an int can hold.
    /// </summary>
    const long RaidBossHealth = 10_000_000_000;

    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// Each row holds a name, the blow and its outcome. Halves round to the even number: 14 reduced
    /// by 0.75 is 3.5 and becomes 4, 10 becomes 2.5 and then 2, and 15 raised by half is 22.5 and
    /// becomes 22. Damage to health stops at what is left, while the intended damage does not: 500
    /// on 100 health gives 100 and 500.
    /// </summary>
    public static TheoryData<string, Blow, Outcome> Blows =>
        new()
        {
            { "plain", new(30), new(70, 0, 0, 30, 30) },
            { "nothing", new(0), new(100, 0, 0, 0, 0, IsTold: false) },
            { "the shield takes it all", new(8, Shield: 10), new(100, 2, 8, 0, 0) },
            { "the shield takes a part", new(8, Shield: 5), new(97, 0, 5, 3, 3) },
            { "a shield that loses nothing", new(8, Shield: 10, ShieldLoss: 0), new(100, 10, 0, 0, 0, IsTold: false) },
            { "a shield that loses little", new(14, Shield: 10, ShieldLoss: 1), new(96, 9, 1, 4, 4) },
            { "2.5 is 2", new(10, Reduction: 0.75f), new(98, 0, 0, 2, 2) },
            { "3.5 is 4", new(14, Reduction: 0.75f), new(96, 0, 0, 4, 4) },
            { "reduced to nothing", new(14, Reduction: 1), new(100, 0, 0, 0, 0, IsTold: false) },
            { "the target suffers", new(15, DebuffMultiplier: 1.5f, Suffers: StatusType.Burn), new(78, 0, 0, 22, 22) },
            { "the target suffers from nothing", new(15, DebuffMultiplier: 1.5f), new(85, 0, 0, 15, 15) },
            {
                "the target is frostbitten",
                new(15, FrostbiteBonus: 0.5f, Suffers: StatusType.Frostbite),
                new(78, 0, 0, 22, 22)
            },
            { "more than is left", new(500), new(0, 0, 0, 100, 500) },
            {
                "more than numbers hold",
                new(int.MaxValue, DebuffMultiplier: 3, Suffers: StatusType.Burn),
                new(0, 0, 0, 100, int.MaxValue)
            },
        };

    [Theory, MemberData(nameof(Blows))]
    public void A_hit_takes_what_it_says(string what, Blow blow, Outcome expected)
    {
        Character hero = _ground.PutHero(0, 0),
            enemy = _ground.PutEnemy(1, 0);
        HealthSystem health = enemy.HealthSystem;
        health.AddShield(blow.Shield);
        // Reduction, multiplier and shield are set in all rows. The defaults in Blow are 0 or 1
        // and change nothing.
        enemy.AttributeSystem.SetMultiplicativeIncomingDamageReduction(this, blow.Reduction);
        hero.AttributeSystem.Tune(this, tuning =>
        {
            tuning.DebuffDamageMultiplier = blow.DebuffMultiplier;
            tuning.FrostbiteTargetDamageBonus = blow.FrostbiteBonus;
        });
        // Rows that name no status add a condition with None. The target then suffers from
        // nothing, and the multiplier for suffering targets must stay without effect: 15 remains
        // 15.
        enemy.ConditionHandler.AddEffect(
            new()
            {
                behaviorType = EffectBehaviorType.ActiveAbility,
                statusTypeToApply = blow.Suffers,
                duration = 1,
            },
            hero,
            this,
            0
        );
        // The answer replaces what the shield loses, not what it absorbs: 14 on a shield of 10
        // with a loss of 1 leaves a shield of 9, and still only 4 reach the health. Null adds no
        // listener, which differs from a loss of 0.
        if (blow.ShieldLoss is { } loss)
            health.OnShieldTakingDamage += _ => loss;
        DamageInfo told = default;
        int times = 0;
        health.OnDamaged += info => (told, times) = (info, times + 1);

        health.TakeDamage(Hit(blow.Amount, hero));
        var outcome = new Outcome(
            health.CurrentHp,
            health.CurrentShield,
            told.DamageToShield,
            told.DamageToHealth,
            told.IntendedDamageToHealth,
            IsTold: times == 1
        );
        Assert.True(expected == outcome, $"{what}: {outcome}");
        // IsTold is false for two tellings as well as for none, so this check is needed to rule
        // out a second one.
        Assert.InRange(times, 0, 1);
    }

    /// <summary>
    /// The first hit of 8 meets a shield of 5 and passes 3 on. The second finds no shield, so both
    /// shield events are missing from its list.
    /// </summary>
    [Fact]
    public void All_who_listen_are_told_in_one_order()
    {
        Enemy enemy = _ground.PutEnemy(1, 0);
        HealthSystem health = enemy.HealthSystem;
        health.AddShield(5);
        var told = new List<string>();
        health.OnBeforeDamageTaken += _ => Note("before", false);
        // Reads the shield itself, to show that it is still whole when this event comes.
        health.OnIncomingDamagePreShield += _ => told.Add($"shield of {health.CurrentShield}");
        health.OnShieldTakingDamage += amount =>
        {
            told.Add($"absorbs {amount}");
            return amount;
        };
        health.OnShieldChanged += shield => told.Add($"shield {shield}");
        health.OnHealthChanged += (now, before, most) => told.Add($"health {before} > {now} of {most}");
        health.OnDamaged += info => told.Add($"damaged {info.DamageToHealth}");
        HealthSystem.OnAnyDamageApplied += (who, _) => told.Add($"any {who == health}");
        // One answer of true is enough to prevent the death, even though the second listener says
        // false, so "died" never appears. The second is still asked.
        health.OnFatalDamage += _ => Note("fatal 1", true);
        health.OnFatalDamage += _ => Note("fatal 2", false);
        health.OnDied += () => told.Add("died");

        health.TakeDamage(Hit(8));
        Assert.Equal(
            ["before", "shield of 5", "absorbs 5", "shield 0", "health 100 > 97 of 100", "damaged 3", "any True"],
            told
        );
        told.Clear();
        health.TakeDamage(Hit(97));
        Assert.Equal(
            ["before", "shield of 0", "health 97 > 0 of 100", "damaged 97", "any True", "fatal 1", "fatal 2"],
            told
        );

        // Lets a listener write down its turn and give its answer in one expression.
        bool Note(string what, bool answer)
        {
            told.Add(what);
            return answer;
        }
    }

    [Theory]
    [InlineData(Faction.Enemy, Faction.Enemy, false)]
    [InlineData(Faction.Enemy, Faction.Player, true)]
    [InlineData(Faction.Neutral, Faction.Enemy, true)]
    [InlineData(Faction.Neutral, Faction.Player, true)]
    public void Friends_cannot_hurt_each_other(Faction target, Faction attacker, bool isHurt)
    {
        Character other = attacker == Faction.Player ? _ground.PutHero(0, 0) : _ground.PutEnemy(0, 0);
        HealthSystem health = _ground.PutEnemy(1, 0).HealthSystem;
        health.ChangeFaction(target);
        // The first listener answers true, which refuses the hit and keeps the second from being
        // asked. The health therefore stays at 100 in all rows, and only wasAsked tells whether
        // the hit came past the check of factions.
        bool wasAsked = false;
        health.OnBeforeDamageTaken += _ => wasAsked = true;
        health.OnBeforeDamageTaken += _ => throw new InvalidOperationException("The first one refused already.");
        health.TakeDamage(Hit(10, other));
        Assert.Equal((isHurt, 100), (wasAsked, health.CurrentHp));
    }

    /// <summary>
    /// A defence of 15 and one of 0.15 mean the same, and 1 means one percent, not all. A hit is
    /// blocked when the draw lies below the rate, so a draw equal to it, such as 0.15, lets the hit
    /// through.
    /// </summary>
    [Theory]
    [InlineData(15, 0.149, true)]
    [InlineData(15, 0.15, false)]
    [InlineData(0.15f, 0.149, true)]
    [InlineData(1, 0.009, true)]
    [InlineData(1, 0.01, false)]
    public void A_part_of_all_hits_is_blocked(float defence, double draw, bool isBlocked)
    {
        _ground.Game.Add<IChance>(new FixedChance(draw));
        HealthSystem health = Bare(100, () => defence);
        int blocked = 0;
        health.OnBlocked += _ => blocked++;
        health.TakeDamage(Hit(10));
        // The last damage info is kept for a blocked hit too.
        Assert.Equal(
            (isBlocked ? 1 : 0, isBlocked ? 100 : 90, 10),
            (blocked, health.CurrentHp, health.LastDamageInfo.DamageAmount)
        );
    }

    /// <summary>
    /// The blow of 500 lands inside the event of the first hit and kills. When the first hit goes
    /// on afterwards, it finds no health left and must not report the death again. The counter goes
    /// up before the inner blow, so that blow's own event doesn't strike once more.
    /// </summary>
    [Fact]
    public void Hit_once_more_while_it_is_hit_it_dies_once()
    {
        HealthSystem health = Bare(100);
        int deaths = 0,
            strikes = 0;
        health.OnDied += () => deaths++;
        health.OnDamaged += _ =>
        {
            if (strikes++ == 0)
                health.TakeDamage(Hit(500));
        };
        health.TakeDamage(Hit(10));
        Assert.Equal((1, 0), (deaths, health.CurrentHp));
        // A player who gives up his revival dies once more.
        health.ForceKill();
        Assert.Equal(2, deaths);
    }

    /// <summary>
    /// The hit leaves 95, and the listener takes just these. The hit itself wasn't fatal, so the
    /// death has to be noticed after the listeners have run, and only once.
    /// </summary>
    [Fact]
    public void What_karma_takes_during_a_hit_kills_once_as_well()
    {
        HealthSystem health = Bare(100);
        int deaths = 0;
        health.OnDied += () => deaths++;
        health.OnDamaged += _ => health.LoseHealthFromKarmaDuringDamage(95);
        health.TakeDamage(Hit(5));
        Assert.Equal((1, 0), (deaths, health.CurrentHp));
    }

    /// <summary>
    /// In the tutorial a hit stops at 1 health: of 3 only 2 are taken. The second hit has nothing
    /// to take and tells nobody, so the list holds a single entry.
    /// </summary>
    [Fact]
    public void Learning_to_play_kills_nobody()
    {
        _ground.Manager<TutorialManager>().IsTutorialActive = true;
        HealthSystem hero = _ground.PutHero(0, 0).HealthSystem;
        hero.SetCurrentHealth(3, 0);
        var taken = new List<int>();
        hero.OnDamaged += info => taken.Add(info.DamageToHealth);
        hero.TakeDamage(Hit(10));
        hero.TakeDamage(Hit(10));
        Assert.Equal((1, 2), (hero.CurrentHp, Assert.Single(taken)));
    }

    /// <summary>
    /// What is told as the health before lies a whole healing below the one after it, also where less was missing.
    /// </summary>
    [Theory]
    [InlineData(90, 50, 100, 50)]
    [InlineData(20, 50, 70, 20)]
    [InlineData(20, 0, 20, 20)]
    [InlineData(20, -5, 20, null)]
    [InlineData(0, 50, 0, null)]
    public void Healing_tells_its_whole_amount(int hp, int amount, int after, int? toldBefore)
    {
        HealthSystem health = Bare(100);
        health.SetCurrentHealth(hp, 0);
        int? told = null;
        // Subscribed after the health is set, so only the healing is heard. Healing 90 by 50 ends
        // at 100 and tells 50 as the health before. Healing by 0 still tells, while a negative
        // amount, or healing the dead, leaves null.
        health.OnHealthChanged += (_, before, _) => told = before;
        health.Heal(amount);
        Assert.Equal((after, toldBefore), (health.CurrentHp, told));
    }

    /// <summary>
    /// Each listener gets the first amount, not the answer of the one before: 20 and 30 are given
    /// for 10, and the 30 counts, so 10 health becomes 40. The shield gets 11, and taking 4 away
    /// doesn't ask the listener, which leaves 7.
    /// </summary>
    [Fact]
    public void The_last_of_several_answers_counts()
    {
        HealthSystem health = Bare(100);
        health.SetCurrentHealth(10, 0);
        health.OnHealing += amount => amount * 2;
        health.OnHealing += amount => amount * 3;
        health.OnShieldRestoring += amount => amount + 1;
        health.Heal(10);
        health.AddShield(10);
        health.AddShield(-4);
        Assert.Equal((40, 7), (health.CurrentHp, health.CurrentShield));
    }

    /// <summary>
    /// One hundredth of a point already counts as 1, and 2.5 as 3, but a part of 0 stays 0.
    /// </summary>
    [Theory]
    [InlineData(0.001f, 1)]
    [InlineData(0.25f, 3)]
    [InlineData(0, 0)]
    public void A_part_of_the_maximum_rounds_up(float part, int amount) =>
        Assert.Equal(amount, Bare(10).GetAmountFromMaxHpPercent(part));

    // The health before, then each new maximum: one below 0 comes while blessings change their grade, in a scope.
    [Theory]
    [InlineData("grows by 20", 80, new[] { 120 }, 100, 0)]
    [InlineData("shrinks below what is left", 100, new[] { 60 }, 60, 0)]
    [InlineData("shrinks above what is left", 50, new[] { 60 }, 50, 0)]
    [InlineData("down and up heals outside of a scope only by the growth", 100, new[] { 60, 100 }, 100, 0)]
    [InlineData("what a scope cut off is kept", 90, new[] { -60 }, 60, 30)]
    [InlineData("and comes back, but not more", 90, new[] { -60, -100 }, 90, 0)]
    [InlineData("nothing is kept past a change outside", 90, new[] { -60, 50, -100 }, 50, 0)]
    [InlineData("the dead stay dead", 0, new[] { 150 }, 0, 0)]
    public void A_changed_maximum_changes_the_health(string what, int hp, int[] maxima, int after, int kept)
    {
        Enemy enemy = _ground.PutEnemy(0, 0);
        HealthSystem health = enemy.HealthSystem;
        // Settles the maximum at 100 before the health is set, so that only the changes in the
        // loop move it.
        enemy.AttributeSystem.ForceRecalculate();
        health.SetCurrentHealth(hp, 0);
        // Outside of a scope growth is added to the health: 80 of 100 becomes 100 of 120. Inside,
        // 90 cut to 60 keeps 30 aside, and a maximum back at 100 returns these 30, not the 40 it
        // grew by. A change outside drops what was kept. The scope ends with each round, and a
        // null one does nothing.
        foreach (int maximum in maxima)
        {
            using BlessingGradeRefreshScope? scope = maximum < 0 ? BlessingGradeRefreshScope.Begin(health) : null;
            // Takes the change of the round before away, so that each maximum is reckoned from 100
            // and the changes don't add up.
            enemy.AttributeSystem.RemoveAllModifiersFromSource(this);
            enemy.AttributeSystem.AddModifier(
                StatType.Hp,
                new(Math.Abs(maximum) - 100, ModifierType.Const, this, StatModifierLayer.Run)
            );
            enemy.AttributeSystem.ForceRecalculate();
        }
        Assert.True(
            (after, kept) == (health.CurrentHp, health.BingoClampedHp),
            $"{what}: {health.CurrentHp}, {health.BingoClampedHp}"
        );
    }

    /// <summary>
    /// Nothing recalculates between the new modifier and the healing, so Heal has to take the
    /// higher maximum in first: 50 and 40 for the growth, then 10.
    /// </summary>
    [Fact]
    public void Healing_that_comes_with_a_higher_maximum_adds_to_it()
    {
        Enemy enemy = _ground.PutEnemy(0, 0);
        enemy.HealthSystem.SetCurrentHealth(50, 0);
        enemy.AttributeSystem.AddModifier(StatType.Hp, new(40, ModifierType.Const, this, StatModifierLayer.Run));
        enemy.HealthSystem.Heal(10);
        Assert.Equal(100, enemy.CurrentHp);
    }

    [Fact]
    public void A_hit_has_dealt_what_it_took_also_when_a_listener_heals_at_once()
    {
        HealthSystem health = Bare(100);
        int dealt = 0;
        // The hit leaves 70 and the listener fills it up to 100 before OnDamaged comes. The damage
        // told must be the 30 taken, not the difference between the health before and after, which
        // is 0. The test for a loss keeps the healing from answering itself.
        health.OnHealthChanged += (now, before, _) =>
        {
            if (now < before)
                health.Heal(50);
        };
        health.OnDamaged += info => dealt = info.DamageToHealth;
        health.TakeDamage(Hit(30));
        Assert.Equal((30, 100), (dealt, health.CurrentHp));
    }

    /// <summary>
    /// The new maximum is taken up when the object is on again, and its growth of 50 goes to the
    /// health as well. Taking the modifier away cuts both back to 100.
    /// </summary>
    [Fact]
    public void What_changes_while_a_room_is_off_counts_when_it_is_on_again()
    {
        Enemy enemy = _ground.PutEnemy(0, 0);
        enemy.Object.IsOn = false;
        enemy.AttributeSystem.AddModifier(StatType.Hp, new(50, ModifierType.Const, this, StatModifierLayer.Run));
        enemy.Object.IsOn = true;
        Assert.Equal((150, 150), (enemy.HealthSystem.CurrentHp, enemy.HealthSystem.MaxHp));
        enemy.AttributeSystem.RemoveAllModifiersFromSource(this);
        enemy.AttributeSystem.ForceRecalculate();
        Assert.Equal(100, enemy.HealthSystem.CurrentHp);
    }

    /// <summary>
    /// The second wish comes at 0.5 and lasts until 1.5, so the hit at 1.4 does nothing, and at 1.6
    /// it is over.
    /// </summary>
    [Fact]
    public void Immortality_lasts_as_long_as_the_longest_wish()
    {
        HealthSystem health = Bare(100);
        health.ApplyImmortal(1);
        _ground.Run(0.5f);
        health.ApplyImmortal(1);
        _ground.Run(0.9f);
        health.TakeDamage(Hit(10));
        Assert.Equal((true, 100), (health.IsImmortal, health.CurrentHp));
        _ground.Run(0.2f);
        Assert.False(health.IsImmortal);
        health.ApplyImmortal(1);
        health.SetCheatImmortal(true);
        // One release ends the timed immortality and that of the cheat together.
        health.ReleaseImmortal();
        Assert.False(health.IsImmortal);
    }

    [Fact]
    public void A_raid_boss_has_more_health_than_other_numbers_hold()
    {
        long maximum = RaidBossHealth;
        HealthSystem boss = RaidBoss(() => maximum);
        // The int values stop at the largest int, while CurrentHp64 and the ratio go by the real
        // health.
        Assert.Equal((int.MaxValue, int.MaxValue, 1.0), (boss.MaxHp, boss.CurrentHp, boss.HealthRatio));
        boss.TakeDamage(Hit(1));
        Assert.Equal(RaidBossHealth - 1, boss.CurrentHp64);
        boss.Heal(5);
        // The function reads this variable anew, so changing it changes the maximum. The healing
        // had filled the boss up before, and with the refresh the health reaches the new maximum.
        maximum = 2 * RaidBossHealth;
        boss.RefreshExtendedBossMaximum(preserveRatio: false);
        Assert.Equal(2 * RaidBossHealth, boss.CurrentHp64);
    }

    /// <summary>
    /// Only 7 are left when the hit of 100 comes, and the damage told is 7, as for smaller health.
    /// </summary>
    [Fact]
    public void The_last_hit_on_a_raid_boss_takes_what_is_left()
    {
        HealthSystem boss = RaidBoss(static () => RaidBossHealth);
        var taken = new List<int>();
        int deaths = 0;
        boss.OnDamaged += info => taken.Add(info.DamageToHealth);
        boss.OnDied += () => deaths++;
        boss.TakeDamage(Hit(1));
        boss.SetCurrentHealth64(7, 0);
        boss.TakeDamage(Hit(100));
        Assert.Equal([1, 7], taken);
        Assert.Equal((0L, 1), (boss.CurrentHp64, deaths));
    }

    /// <summary>
    /// Without ceil, halves go to the even number: 2.5 is 2 and 3.5 is 4. With it, 2.5 is 3. A part
    /// that is no number gives 0, even when rounding up.
    /// </summary>
    [Theory]
    [InlineData(100_000, 0.00001, false, 1)]
    [InlineData(10, 0.25, false, 2)]
    [InlineData(10, 0.25, true, 3)]
    [InlineData(14, 0.25, false, 4)]
    [InlineData(10, double.NaN, true, 0)]
    public void A_part_of_a_boss_is_at_least_one(int maxHp, double part, bool ceil, int amount) =>
        Assert.Equal(amount, Bare(maxHp).GetExtendedBossHitAmount(part, ceil));

    /// <summary>
    /// Initializes a second time, now with a long maximum. The int maximum stays at 1, so larger
    /// values can come only from the long one.
    /// </summary>
    HealthSystem RaidBoss(Func<long> maximum)
    {
        HealthSystem boss = Bare(1);
        boss.Initialize(() => 1, extendedBossMaxHpProvider: maximum);
        return boss;
    }

    /// <summary>
    /// The maximum and the defence are read through functions, and a null defence means that hits
    /// aren't blocked. The dummy isn't put on the field.
    /// </summary>
    HealthSystem Bare(int maxHp, Func<float>? defence = null)
    {
        HealthSystem health = _ground.Make(new Dummy()).HealthSystem;
        health.Initialize(() => maxHp, defence);
        return health;
    }

    /// <summary>
    /// The defaults change nothing about a hit, so a row names only what makes it special.
    /// </summary>
    public sealed record Blow(
        int Amount,
        int Shield = 0,
        int? ShieldLoss = null,
        float Reduction = 0,
        float DebuffMultiplier = 1,
        float FrostbiteBonus = 0,
        StatusType Suffers = StatusType.None
    );

    /// <summary>
    /// Records compare by value, so the test can check a whole outcome at once and print it when it
    /// differs.
    /// </summary>
    public sealed record Outcome(int Hp, int Shield, int ToShield, int ToHealth, int Intended, bool IsTold = true);
}
