/*
 * Checks what a chosen support hero adds to the active one: stats, stronger blows, and effects
 * that answer to falls, blessings, hits or used pickaxes. Begin sets up the supports' levels and
 * slots first, then puts the hero and announces him, and returns him with a base attack of 1000.
 * Tests compare his stats or the foe's loss with and without the effect. Changes to the slots
 * reach a living hero through SupportPassiveManager.RefreshActivePlayer.
 */
using Engine;
using Xunit;

public sealed class SupportPassiveTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(8, 3);
    readonly SaveLoadDataManager _save;

    public SupportPassiveTests() => _save = _ground.Find<SaveLoadDataManager>();

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// Levels count from 0. Warrior adds 0.005 for level 0 and as much again for each further one,
    /// so level 3 gives 4 * 0.005 = 0.02. Kaen's row expects Attack to stay as it is.
    /// </summary>
    [Theory]
    [InlineData(PlayerType.Warrior, 0, StatType.DefenceRate, 0.005f)]
    [InlineData(PlayerType.Warrior, 3, StatType.DefenceRate, 0.02f)]
    [InlineData(PlayerType.Archer, 2, StatType.CriticalDamage, 0.04f)]
    [InlineData(PlayerType.Dudi, 5, StatType.CriticalRate, 3)]
    [InlineData(PlayerType.Silvia, 5, StatType.SkillDamage, 0.1f)]
    [InlineData(PlayerType.Shinobi, 5, StatType.ChargeTime, -0.063f)]
    [InlineData(PlayerType.Kaen, 5, StatType.Attack, 0)]
    public void Some_change_a_stat_once_however_often_they_are_applied(
        PlayerType support,
        int level,
        StatType stat,
        float change
    )
    {
        Player hero = Begin(2, support, level);
        float with = hero.AttributeSystem.GetCalculateStat(stat);
        // A second refresh must not stack the bonus on top of the first.
        SupportPassiveManager.Instance.RefreshActivePlayer();
        Assert.Equal(with, hero.AttributeSystem.GetCalculateStat(stat));
        // Emptying the slot and refreshing takes the bonus away, so the difference between the two
        // readings is exactly what the support gave.
        _save.Supports.Clear(PlayerType.Mage, 0, isSaved: false);
        SupportPassiveManager.Instance.RefreshActivePlayer();
        Assert.Equal(change, with - hero.AttributeSystem.GetCalculateStat(stat), 0.0005f);
    }

    /// <summary>
    /// The hero's own level opens the slots: at 1 neither works, at 2 only Warrior's, and at 4
    /// Dudi's as well. Both supports are at level 5, which gives 0.03 and 3.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 0)]
    [InlineData(2, 0.03f, 0)]
    [InlineData(4, 0.03f, 3)]
    public void The_second_slot_opens_later_than_the_first(int level, float defence, float critical)
    {
        Player hero = Begin(level, PlayerType.Warrior, 5, PlayerType.Dudi);
        Assert.Equal(hero.data.defenceRate + defence, hero.DefenceRate, 0.0001f);
        Assert.Equal(hero.data.criticalRate + critical, hero.CriticalRate, 0.0001f);
    }

    [Fact]
    public void Nobody_supports_himself_or_twice()
    {
        // Refused, since the mage can't support himself; slot 0 stays free for the archer. He is
        // then refused in slot 1, which remains null.
        _save.Supports.Choose(PlayerType.Mage, 0, PlayerType.Mage, isSaved: false);
        _save.Supports.Choose(PlayerType.Mage, 0, PlayerType.Archer, isSaved: false);
        _save.Supports.Choose(PlayerType.Mage, 1, PlayerType.Archer, isSaved: false);
        Assert.Equal(
            (PlayerType.Archer, null),
            (_save.Supports.Of(PlayerType.Mage, 0), _save.Supports.Of(PlayerType.Mage, 1))
        );
    }

    [Fact]
    public void After_a_fall_the_hero_is_overloaded_and_another_one_only_makes_it_longer()
    {
        Player hero = Begin(2, PlayerType.E100, 1);
        float usual = hero.AttackDamage;
        Enemy fallen = _ground.PutTarget(7);
        Fell();
        _ground.Run(2);
        Fell();
        // The second fall came at 2 seconds, so this is 4.9 after the first and 2.9 after the
        // second. The bonus is still 5%, not 10%, and is gone at 5.1: it lasts three seconds from
        // the latest fall.
        _ground.Run(2.9f);
        Assert.Equal(usual * 1.05f, hero.AttackDamage, 0.001f);
        _ground.Run(0.2f);
        Assert.Equal(usual, hero.AttackDamage);
        // Starts the overload once more, to show that removing the support also ends a bonus that
        // is still running.
        Fell();
        _save.Supports.Clear(PlayerType.Mage, 0, isSaved: false);
        SupportPassiveManager.Instance.RefreshActivePlayer();
        Assert.Equal(usual, hero.AttackDamage);

        void Fell() => EventManager.Instance.OnEnemyDied?.Invoke(fallen);
    }

    /// <summary>
    /// The foe has 100000 health at most. Karon counts him as wounded at 10000, exactly a tenth,
    /// but no longer at 10100. For Niv he is unhurt, and being rooted is what counts.
    /// </summary>
    [Theory]
    [InlineData(PlayerType.Karon, 10000, 1.15f)]
    [InlineData(PlayerType.Karon, 10100, 1)]
    [InlineData(PlayerType.Niv, 100000, 1.1f)]
    public void Some_make_him_hit_harder_whoever_is_wounded_or_held(PlayerType support, int health, float times)
    {
        Player hero = Begin(2, support, 5);
        Enemy foe = _ground.PutTarget(1, health: 100000);
        foe.HealthSystem.SetCurrentHealth(health, 0, 0);
        if (support == PlayerType.Niv)
            foe.ConditionHandler.AddEffect(StatusType.Root, 0, null, this);
        // Built by hand with a rate of 1 and aimed one cell to the right, so the loss is the
        // hero's attack times the support's factor and nothing else.
        var blow = new AttackData
        {
            damageRate = 1,
            colliderData = new() { colliderRange = 1 },
            targetingModule = new CasterOffsetGridTargetingModule { offset = new(1, 0) },
        };
        // A chance critical would change the loss, which is compared exactly.
        hero.StrikeWithoutCriticals();
        Assert.Equal(
            MathF.Round(hero.AttackDamage * times),
            foe.LossDuring(() =>
            {
                hero.AttackSystem.GenerateAttack(blow, hero);
                _ground.Run(0.1f);
            })
        );
    }

    [Fact]
    public void Blessings_make_a_hero_stronger_by_the_handful()
    {
        Player hero = Begin(2, PlayerType.Shaman, 2);
        float usual = hero.AttackDamage;
        Bless bless = _ground.Content.All<Bless>().First();
        var owned = new List<BlessInstance>();
        // A handful is five blessings and is worth 3% here. Twelve make two full handfuls, so 6%;
        // three more make fifteen and 9%; taking one away leaves fourteen, which is two handfuls
        // again.
        for (int i = 0; i < 12; i++)
            Give();
        Assert.Equal(usual * 1.06f, hero.AttackDamage, 0.001f);
        for (int i = 0; i < 3; i++)
            Give();
        Assert.Equal(usual * 1.09f, hero.AttackDamage, 0.001f);
        hero.currentPlayerBlesses.RemoveConsumedBlessing(owned[0]);
        Assert.Equal(usual * 1.06f, hero.AttackDamage, 0.001f);

        void Give()
        {
            owned.Add(new(bless, 1));
            hero.currentPlayerBlesses.AddBlessing(owned[^1]);
        }
    }

    [Fact]
    public void Blessings_that_come_with_a_loaded_run_count_as_well()
    {
        Player hero = Begin(2, PlayerType.Shaman, 2);
        float usual = hero.AttackDamage;
        Bless stone = _ground.Content.Get<Bless>("resonance-stone-power");
        // Loading fills the list by another way than AddBlessing, and the support has to count
        // these twelve too: two handfuls, 6%.
        hero.currentPlayerBlesses.Load(Enumerable.Range(0, 12).Select(_ => new BlessInstance(stone, 1)));
        Assert.Equal(usual * 1.06f, hero.AttackDamage, 0.001f);
    }

    [Fact]
    public void Some_blows_burn_and_some_pickaxes_come_back()
    {
        // The mage is a support here and can't support himself, so the warrior is the hero. Level
        // 4 opens the slot for the second one.
        Player hero = Begin(4, PlayerType.Mage, 5, PlayerType.Dwarf, owner: "warrior");
        // A fixed seed gives the same draws in each run, so the ranges at the end can't fail now
        // and then by bad luck.
        _ground.Game.Add<IChance>(new SeededChance(3));
        Enemy foe = _ground.PutTarget(1, health: 1_000_000);
        int burns = 0;
        // Other conditions may be applied as well; only burns are counted.
        EventManager.Instance.OnStatusEffectApplied += (_, _, data, _, _) =>
            burns += data.statusTypeToApply == StatusType.Burn ? 1 : 0;
        int before = _ground.Manager<ItemManager>().Pickaxes;
        for (int i = 0; i < 400; i++)
        {
            hero.AttackSystem.OnTargetHit(foe.HealthSystem, hero.normalAttack, default, default);
            // The same condition doesn't come twice in one moment.
            _ground.Run(0.11f);
            EventManager.Instance.BroadcastWallPickaxeConsumed(2);
        }
        // Wide bounds around a small chance: 8 to 35 burns are 2% to 8.75% of the 400 hits.
        Assert.InRange(burns, 8, 35);
        Assert.InRange(_ground.Manager<ItemManager>().Pickaxes - before, 40, 85);
    }

    Player Begin(int level, PlayerType first, int supportLevel, PlayerType? second = null, string owner = "mage")
    {
        PlayerType type = Enum.Parse<PlayerType>(owner, ignoreCase: true);
        // Without a second support the first is simply raised to the same level twice.
        foreach (PlayerType support in new[] { first, second ?? first })
            _ground.Reach(support, supportLevel);
        _save.Supports.Choose(type, 0, first, isSaved: false);
        if (second is { } other)
            _save.Supports.Choose(type, 1, other, isSaved: false);
        Player hero = _ground.PutHero<Player>(owner, level);
        // Attack counts in whole points, so a part of a small one would be lost.
        hero.AttributeSystem.SetBaseStat(StatType.Attack, 1000);
        // Announced only after the base attack is set, so whatever answers to the event finds the
        // hero with his final stats.
        EventManager.Instance.OnPlayerSpawned?.Invoke(hero);
        return hero;
    }
}
