/*
 * Checks how AttributeSystem turns the values on a character's sheet and its modifiers into final
 * stats. Spawn puts a character with a real AttributeSystem on the floor, and Sheet fills in the
 * one stat a test is about. Modifiers are added under a source and leave together when that source
 * is removed, so tests use _source and the test object itself as two separate owners. Beyond plain
 * stats, the tests cover limits for heroes, damage reduction, speed turned into attack, news of a
 * new maximum health and combat power.
 */
using Xunit;
using static ModifierType;
using static StatModifierLayer;

public sealed class AttributeSystemTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    /// <summary>
    /// Only its identity matters: modifiers are found again by this object when they are removed.
    /// </summary>
    readonly object _source = new();

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// Flat amounts of Run and Meta are added first, 100 + 20 + 10 = 130. Percentages of one layer
    /// add up, and the layers multiply. Unspecified counts with Run, 1 + 0.1 + 0.2 = 1.3, beside
    /// 1.5 for Meta and 1.1 for Etc. Limits come last: three halvings of a charge time of 2 give
    /// 0.25, which is held at 0.4, and a critical rate of 10 - 30 ends at 0.
    /// </summary>
    public static TheoryData<string, StatType, float, float, (float, ModifierType, StatModifierLayer)[]> Cases =>
        new()
        {
            // 130 × 1.5 × 1.3 × 1.1, rounded to whole points.
            {
                "all layers",
                StatType.Attack,
                100,
                279,
                [
                    (20, Const, Run),
                    (10, Const, Meta),
                    (0.1f, Percent, Run),
                    (0.2f, Percent, Unspecified),
                    (0.5f, Percent, Meta),
                    (0.1f, Percent, Etc),
                ]
            },
            { "no flat amounts beside the layers", StatType.Attack, 100, 100, [(20, Const, Etc)] },
            { "never without health", StatType.Hp, 500, 5, [(-2, Percent, Run)] },
            {
                "charging twice as fast, twice",
                StatType.ChargeTime,
                2,
                0.5f,
                [(-0.5f, Percent, Run), (-0.5f, Percent, Meta)]
            },
            {
                "charging no faster than that",
                StatType.ChargeTime,
                2,
                0.4f,
                [(-0.5f, Percent, Run), (-0.5f, Percent, Meta), (-0.5f, Percent, Etc)]
            },
            { "halves to even", StatType.Energy, 2, 4, [(1.5f, Const, Run)] },
            { "a critical rate below nothing", StatType.CriticalRate, 10, 0, [(-30, Const, Run)] },
            { "damage stats begin with 1", StatType.BossDamage, 0, 1.1f, [(0.1f, Percent, Run)] },
        };

    [Theory, MemberData(nameof(Cases))]
    public void Modifiers_are_counted_by_layer_and_leave_with_their_source(
        string what,
        StatType stat,
        float own,
        float expected,
        (float, ModifierType, StatModifierLayer)[] modifiers
    )
    {
        Enemy enemy = Spawn(new Enemy { data = Sheet(stat, own) });
        AttributeSystem stats = enemy.AttributeSystem;
        // Taken from the system instead of the sheet, because the two can differ: boss damage is 0
        // in its row but starts at 1.
        float before = stats.GetCalculateStat(stat);
        foreach ((float value, ModifierType type, StatModifierLayer layer) in modifiers)
            stats.AddModifier(stat, new(value, type, _source, layer));
        // Allows for the rounding of float products such as 1 × 1.1.
        Assert.True(
            Math.Abs(expected - stats.GetCalculateStat(stat)) < 0.0001f,
            $"{what}: {stats.GetCalculateStat(stat)}"
        );
        stats.RemoveAllModifiersFromSource(_source);
        Assert.Equal(before, stats.GetCalculateStat(stat));
    }

    /// <summary>
    /// The first number is on the sheet, the second is what a hero gets and the third what an enemy
    /// gets. The enemy keeps its full value each time.
    /// </summary>
    [Theory]
    [InlineData(StatType.CriticalRate, 130, 100, 130)]
    [InlineData(StatType.DefenceRate, 0.9f, 0.7f, 0.9f)]
    [InlineData(StatType.DamageReductionRate, 0.9f, 0.7f, 0.9f)]
    public void Only_heroes_have_limits(StatType stat, float own, float hero, float enemy) =>
        Assert.Equal(
            (hero, enemy),
            (
                Spawn(new Player { data = Sheet(stat, own) }).AttributeSystem.GetCalculateStat(stat),
                Spawn(new Enemy { data = Sheet(stat, own) }).AttributeSystem.GetCalculateStat(stat)
            )
        );

    [Fact]
    public void A_hero_always_feels_a_third_of_a_hit_unless_something_allows_more()
    {
        AttributeSystem hero = Spawn(new Player { data = Sheet(StatType.DamageReductionRate, 0.7f) }).AttributeSystem;
        AttributeSystem enemy = Spawn(new Enemy { data = Sheet(StatType.DamageReductionRate, 0.7f) }).AttributeSystem;
        // 0.7 on the sheet lets 0.3 of a hit through, and halving that gives 0.15. The enemy gets
        // this, while the hero is held at 0.3.
        foreach (AttributeSystem stats in new[] { hero, enemy })
            stats.SetMultiplicativeIncomingDamageReduction(_source, 0.5f);
        Assert.Equal(
            (0.3f, 0.15f),
            (hero.GetIncomingDamageMultiplier(), MathF.Round(enemy.GetIncomingDamageMultiplier(), 5))
        );
        // Owned by the test object and not by _source, so the permission and the reduction can be
        // taken away separately.
        hero.SetDamageReductionCapBypass(this, true);
        Assert.Equal(0.15f, hero.GetIncomingDamageMultiplier(), 5);
        // With the halving and the permission both gone, only the sheet counts: 1 - 0.7 = 0.3.
        hero.RemoveAllModifiersFromSource(_source);
        hero.RemoveAllModifiersFromSource(this);
        Assert.Equal(0.3f, hero.GetIncomingDamageMultiplier(), 5);
    }

    [Fact]
    public void Speed_beyond_its_limit_becomes_attack()
    {
        AttributeSystem stats = Spawn(new Player { data = Sheet(StatType.Attack, 100) }).AttributeSystem;
        // Takes away the speed modifiers a hero brings along, so that the base of 2 and the 100 %
        // added below are all there is.
        stats.RemoveAllModifiersFromSource(Player.BaseActionSpeedMetaModifierSource);
        stats.SetBaseStat(StatType.MoveSpeed, 2);
        stats.AddModifier(StatType.MoveSpeed, new(1, Percent, _source, Run));
        // Speed would be 2 × 2 = 4 but is held at 2 × 1.5 = 3. The ratio is 0.5 over its limit,
        // half of that becomes attack, and 100 × 1.25 = 125.
        stats.Tune(this, tuning =>
            (tuning.FixedMoveSpeedRatio, tuning.MoveSpeedOvercapToAttackConversionRate) = (1.5f, 0.5f)
        );
        stats.ForceRecalculate();
        // The second run must not convert again on top of the first: attack stays at 125.
        stats.ForceRecalculate();
        Assert.Equal((3f, 125f), (stats.GetCalculateStat(StatType.MoveSpeed), stats.GetCalculateStat(StatType.Attack)));
        // A ratio of 0 means no limit, so the full speed of 4 returns and the attack gained from
        // it goes.
        stats.Tune(this, tuning => tuning.FixedMoveSpeedRatio = 0);
        stats.ForceRecalculate();
        Assert.Equal((4f, 100f), (stats.GetCalculateStat(StatType.MoveSpeed), stats.GetCalculateStat(StatType.Attack)));
    }

    [Fact]
    public void A_new_maximum_is_told_once_for_all_changes_that_belong_together()
    {
        AttributeSystem stats = Spawn(new Enemy { data = Sheet(StatType.Hp, 100) }).AttributeSystem;
        // Settles the starting value of 100 before anyone listens, so the list holds only later
        // changes.
        stats.ForceRecalculate();
        var told = new List<float>();
        stats.OnMaxHpCalculated += told.Add;
        stats.BeginBatchUpdate();
        stats.AddModifier(StatType.Hp, new(20, Const, _source, Run));
        // Reading inside the batch already gives the new value, yet it must not tell the listener:
        // 120 may not show up in the list.
        Assert.Equal(120, stats.GetCalculateStat(StatType.Hp));
        stats.AddModifier(StatType.Hp, new(30, Const, _source, Run));
        stats.EndBatchUpdate();
        // Nothing has changed since the batch ended, so this run must stay silent.
        stats.ForceRecalculate();
        Assert.Equal([150], told);
        // Only the flat 20 handed in is left out, 150 - 20 = 130, although the 30 was added in the
        // same layer.
        Assert.Equal(130, stats.GetMaxHpWithoutRunBonuses(20, 0));
    }

    [Fact]
    public void Completed_stories_raise_a_hero_and_count_for_its_power()
    {
        SaveLoadDataManager save = _ground.Manager<SaveLoadDataManager>();
        // An id that occurs twice counts once, and one without an entry in the database is passed
        // over.
        save.Local.completedHeroDictionaryIds = ["rain", "rain", "unknown"];
        _ground.Manager<DataManager>().HeroDictionaryDB = new([
            new()
            {
                id = "rain",
                localizedTitle = new() { ko = "비", en = "Rain" },
                statReward = new()
                {
                    statType = StatType.Attack,
                    modifierType = Percent,
                    amount = 0.5f,
                },
            },
        ]);
        Player hero = Spawn(
            new Player
            {
                data = new()
                {
                    maxHp = 200,
                    startShield = 10,
                    attackDamage = 100,
                    criticalRate = 50,
                    criticalDamageRate = 2,
                },
            }
        );
        hero.AttributeSystem.AddModifier(StatType.Attack, new(1, Percent, _source, Run));
        // 100 × 1.5 from the story × 2 from the run. Within one layer it would be 100 × 2.5 = 250,
        // so the reward must sit in a layer other than Run.
        Assert.Equal(300, hero.AttackDamage);
        // 150 attack × 1.5 for criticals, and 210 health with the shield.
        Assert.Equal(
            (435f, 435f),
            (hero.AttributeSystem.GetCombatPower(), hero.AttributeSystem.GetStableCombatPower())
        );
    }

    T Spawn<T>(T character)
        where T : Character
    {
        // The first character gets (0, 0) and the second (1, 0), which lets a test compare a hero
        // and an enemy on the same ground. There is no place for a third.
        Grid free = _ground[0, 0].HasMainObject() ? _ground[1, 0] : _ground[0, 0];
        return _ground.Put(character, free.x, free.y, new AttributeSystem());
    }

    /// <summary>
    /// Everything but the chosen stat is 0, except health, which stays at 100. A stat without a
    /// line here, such as MoveSpeed, is ignored and has to be set on the system. Whole-number
    /// fields cut off fractions of the value.
    /// </summary>
    static CharacterData Sheet(StatType stat, float own) =>
        new()
        {
            maxHp = stat == StatType.Hp ? (int)own : 100,
            energy = stat == StatType.Energy ? (int)own : 0,
            attackDamage = stat == StatType.Attack ? (int)own : 0,
            criticalRate = stat == StatType.CriticalRate ? (int)own : 0,
            chargeTime = stat == StatType.ChargeTime ? own : 0,
            defenceRate = stat == StatType.DefenceRate ? own : 0,
            damageReductionRate = stat == StatType.DamageReductionRate ? own : 0,
        };
}
