/*
 * Checks blessings on the hero's defence, attack, shield, size and purse, and also FreeCells,
 * which picks free cells round a grid. xUnit builds the class anew for each test case, so each
 * gets its own BoardGame and Dispose ends it. A test mostly reads a stat, gives a blessing with
 * its tag values, brings about what the blessing waits for, and compares the stat with the first
 * reading. Foe puts an enemy on a cell, and Strike reports a normal attack on it straight to the
 * attack system. Several tests return a foe to the pool and put another, because the same Enemy
 * object comes back and must not carry over what was noted of the last one.
 */
using System.Numerics;
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that guard the hero, and those that feed it.</summary>
public sealed class GuardBlessingTests : IDisposable
{
    readonly BoardGame _game = new();

    Player Hero => _game.Hero;
    HealthSystem Health => Hero.HealthSystem!; // Every hero has these.
    AttackSystem Attacks => Hero.AttackSystem!;
    ItemManager Items => _game.Driver.Manager<ItemManager>();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_full_purse_makes_strong_and_an_empty_one_too()
    {
        // Read before any blessing is given, so the expected values are relative to the hero's own
        // attack.
        float usual = _game.Stat(StatType.Attack);
        _game.Give(new NouveauRicheBuff(), (Power, 5));
        _game.Give(new PassionBuff(), (Power, 0.2f));
        // The purse is emptied first, so the sums below count from zero.
        Items.SpendGold(Items.Gold);
        // The amounts add up: the purse holds 0, then 4, then 123. Empty gives 0.2. Four gold is
        // neither empty nor a whole five, so nothing is added. 123 holds 24 whole fives, which
        // fits the expected 0.24.
        foreach ((int gold, float bonus) in (ReadOnlySpan<(int, float)>)[(0, 0.2f), (4, 0), (119, 0.24f)])
        {
            Items.AddGold(gold);
            // Half a point of tolerance leaves room for a stat that is rounded to a whole number.
            Assert.Equal(usual * (1 + bonus), _game.Stat(StatType.Attack), 0.51f);
        }
    }

    /// <summary>
    /// The rows fit 0.01 defence for each whole ten of life, and 0.1 more at 20 and 9 life: 55
    /// gives 0.05, 20 gives 0.02 + 0.1 = 0.12, 9 gives 0 + 0.1. The half more attack comes only at
    /// low life without a shield, so 5 points of shield take it away.
    /// </summary>
    [Theory]
    [InlineData(100, 0, 0.1f, 0)]
    [InlineData(55, 0, 0.05f, 0)]
    [InlineData(20, 0, 0.12f, 0.5f)]
    [InlineData(20, 5, 0.12f, 0)]
    [InlineData(9, 0, 0.1f, 0.5f)]
    public void Life_and_shield_decide_what_guards(int life, int shield, float defence, float attack)
    {
        // With a maximum of 100, the life in the rows can be read as a percentage.
        Hero.AttributeSystem!.SetBaseStat(StatType.Hp, 100); // Every hero has one.
        Hero.AttributeSystem.ForceRecalculate();
        // The usual values are read at full life and without a shield, before any of the three
        // blessings is there.
        Health.SetCurrentHealth(100, 0);
        (float usualDefence, float usualAttack) = (_game.Stat(StatType.DefenceRate), _game.Stat(StatType.Attack));
        _game.Give(new WeightBuff(), (Power, 0.01f));
        _game.Give(new SteelHeartBuff(), (Scale, 0.2f));
        _game.Give(new TheLastLeafBuff(), (Power, 0.5f));
        Health.SetCurrentHealth(life, shield);
        Assert.Equal((usualDefence + defence, usualAttack * (1 + attack)), (_game.Stat(StatType.DefenceRate), _game.Stat(StatType.Attack)), Near);
    }

    [Fact]
    public void A_charm_forgives_one_death_and_is_gone()
    {
        Bless record = _game.Driver.Content.Get<Bless>("shaman-charm");
        BlessInstance charm = new(record, -1);
        // The charm goes in through Owned with its real record, so that HasBless can look for it
        // by itemID afterwards.
        _game.Owned.AddBlessing(charm);
        _game.Owned.ReapplyAllBuffs();
        Health.TakeDamage(new() { DamageAmount = 99999 });
        // The blow is far greater than the hero's life, yet 1 is left and the charm is used up.
        Assert.Equal((1, false, false), (Health.CurrentHp, Hero.IsDie, _game.Owned.HasBless(record.itemID)));
        _game.Driver.Run(2);
        // The same blow again: with no charm left it must kill.
        Health.TakeDamage(new() { DamageAmount = 99999 });
        Assert.Equal(0, Health.CurrentHp);
    }

    [Fact]
    public void A_spoon_gives_its_shield_once_for_the_whole_run()
    {
        BlessInstance spoon = _game.Give(new SpoonBuff(), (Power, 0.03f));
        int shield = Health.CurrentShield;
        Assert.Equal(Health.GetAmountFromMaxHpPercent(0.1f), shield);
        // The effects are taken down while the dictionary keeps the blessing, then put up again. A
        // second gift would show as a larger shield; customStateValue stays with the instance and
        // still reads 1.
        _game.Owned.ClearAllArtifacts(clearDictionary: false);
        _game.Owned.ReapplyAllBuffs();
        Assert.Equal((shield, 1), (Health.CurrentShield, spoon.customStateValue));
    }

    [Fact]
    public void Eaten_fruits_are_remembered_and_too_many_push_the_first_ones_out()
    {
        var buff = (MercifulFruitBuff)_game.Driver.Content.Get<Bless>("merciful-fruit").buffEffect;
        (float speed, float attack, float critical) = (_game.Stat(StatType.MoveSpeed), _game.Stat(StatType.Attack), _game.Stat(StatType.CriticalRate));
        var blessing = new BlessInstance(_game.Driver.Content.Get<Bless>("merciful-fruit"), -1);
        // The effect is entered by hand, so the test holds it and can feed it fruits and clean it
        // up without the rest of the game.
        var eater = (ActiveMercifulFruitEffect)buff.EnterEffect(Hero, blessing);
        // Four fruits are one too many: the red one, eaten first, drops out. Two yellows and a
        // green stay, which makes attack 1.1 times and speed 1.05 times the usual, with the
        // critical rate as it was.
        foreach (MercifulFruitType fruit in (ReadOnlySpan<MercifulFruitType>)[MercifulFruitType.Red, MercifulFruitType.Yellow, MercifulFruitType.Green, MercifulFruitType.Yellow]) eater.OnFruitPickedUp(fruit);
        AssertEaten();
        eater.CleanUp();
        Assert.Equal(attack, _game.Stat(StatType.Attack), 0.51f);
        // The same blessing enters again and no fruit is picked up, so the bonuses can only come
        // from what was remembered.
        eater = (ActiveMercifulFruitEffect)buff.EnterEffect(Hero, blessing);
        AssertEaten();
        eater.CleanUp();
        // A fruit that reaches an effect already cleaned up must add nothing.
        eater.OnFruitPickedUp(MercifulFruitType.Yellow);
        Assert.Equal(attack, _game.Stat(StatType.Attack), 0.51f);

        void AssertEaten() => Assert.Equal((critical, attack * 1.1f, speed * 1.05f), (_game.Stat(StatType.CriticalRate), _game.Stat(StatType.Attack), _game.Stat(StatType.MoveSpeed)), Near3);
    }

    [Fact]
    public void A_peanut_makes_small_but_never_turns_anybody_round()
    {
        SceneObject figure = Hero.ChildTransform!; // Every hero is seen.
        Vector2 usual = figure.LocalScale;
        BlessInstance peanut = _game.Give(new ShrinkingPeanutBuff(), (Scale, 20));
        // A negative X mirrors the figure. The upgrade makes the blessing set its size again, and
        // it must keep that sign: a Scale of 20 leaves 0.8 of the size, so X becomes -0.8 and Y
        // 0.8.
        figure.LocalScale *= new Vector2(-1, 1);
        peanut.NotifyGradeUpgraded();
        Assert.Equal(usual * new Vector2(-0.8f, 0.8f), figure.LocalScale);
        _game.Owned.RemoveBlessing(peanut.InstanceID);
        // Removal must give back the size but not the old facing; the distance allows for float
        // rounding.
        Assert.True(Vector2.Distance(usual * new Vector2(-1, 1), figure.LocalScale) < 0.001f);
    }

    [Fact]
    public void What_befalls_one_foe_befalls_its_neighbours_once()
    {
        // One neighbour touches the struck foe at a corner, the other stands three cells off and
        // must stay unburnt.
        Enemy struck = Foe(2, 2), near = Foe(3, 3), far = Foe(5, 2);
        // Two of them would answer each other for ever.
        _game.Give(new OversaturationBuff(), (Scale, 3));
        _game.Give(new OversaturationBuff(), (Scale, 3));
        Strike(struck);
        struck.ConditionHandler!.AddEffect(StatusType.Burn, 0, Hero, this); // Every enemy has one.
        Assert.Equal((true, true, false), (Burns(struck), Burns(near), Burns(far)));

        // The next one in the same body was never struck.
        Pool.Return(struck.Object);
        Enemy next = Foe(6, 6), beside = Foe(7, 6);
        // Makes sure that the pool really gave back the same object; otherwise the check below
        // would prove nothing.
        Assert.Same(struck, next);
        next.ConditionHandler!.AddEffect(StatusType.Burn, 0, Hero, this); // As above.
        Assert.False(Burns(beside));

        static bool Burns(Enemy foe) => foe.ConditionHandler!.HasStatus(StatusType.Burn); // As above.
    }

    [Fact]
    public void An_anvil_counts_waves_and_the_last_one_is_critical()
    {
        // Without a critical rate of its own, the hero's only critical hits are those the anvil
        // makes.
        Hero.AttributeSystem!.SetBaseStat(StatType.CriticalRate, 0); // Every hero has one.
        Hero.AttributeSystem.ForceRecalculate();
        List<bool> critical = [];
        Attacks.onAttackHit += (_, hit) => critical.Add(hit.IsCritical);
        _game.Give(new MarlinAnvilBuff(), (Scale, 2));
        Enemy foe = Foe(6, 6);
        // A Scale of 2 means two plain hits before each critical one, and the count must begin
        // again after it: the third and the sixth are critical.
        for (int i = 0; i < 6; i++) Strike(foe);
        Assert.Equal([false, false, true, false, false, true], critical);
    }

    [Fact]
    public void A_hammer_is_charged_by_steps_and_spares_pots()
    {
        _game.Give(new WindHammerBuff(), (Scale, 2));
        Enemy foe = Foe(6, 6);
        var dealt = new List<int>();
        Attacks.onAttackHit += (target, hit) =>
        {
            // Pots are left out, so the places in the list match the three strikes on the foe.
            if (target is not Pot) dealt.Add(hit.DamageAmount);
        };
        Hero.AttributeSystem!.SetBaseStat(StatType.CriticalRate, 0); // Every hero has one.
        Hero.AttributeSystem.ForceRecalculate();
        Strike(foe);
        // One step left and one right make the two steps of Scale, and bring the hero back to
        // where it stood.
        foreach (Direction way in (ReadOnlySpan<Direction>)[Direction.Left, Direction.Right])
        {
            Assert.True(Hero.PerformMoveAction(GridRepository.Instance!.GetGridInDirection(Hero.ThisGrid!, way)!)); // It stands in the middle.
            // A step must be finished before the next one can be asked for.
            _game.Driver.StepUntil(() => Hero.CurrentState == CharacterState.Idle, 2);
        }
        // The pot is hit while the hammer is charged. Were the charge spent on it, the next strike
        // on the foe would not be doubled.
        Attacks.OnTargetHit(_game.Driver.Put<Pot>("pot", 6, 5), Hero.normalAttack!, default, default); // Every hero has one.
        Strike(foe);
        Strike(foe);
        // Whole-number division drops small remainders: the charged strike is twice the first, and
        // the one after it is plain again.
        Assert.Equal((2, 1), (dealt[1] / dealt[0], dealt[2] / dealt[0]));
    }

    [Fact]
    public void The_next_foe_in_the_same_body_has_a_purse_of_its_own()
    {
        _game.Driver.Manager<GameManager>().CurrentRoom = new SceneObject("Room").Add(new RoomController());
        int coins = 0;
        // Each activation stands for one coin, so the test counts events and not gold.
        _game.Driver.Manager<EventManager>().OnBlessingEffectActivated += _ => coins++;
        _game.Give(new ThiefGlovesBuff(), (Chance, 1));
        Enemy foe = Foe(6, 6);
        Strike(foe);
        Strike(foe);
        // The chance is 1, so only the foe's empty purse can keep the second strike from paying.
        Assert.Equal(1, coins);
        Pool.Return(foe.Object);
        Assert.Same(foe, Foe(6, 6));
        Strike(foe);
        Assert.Equal(2, coins);
    }

    [Fact]
    public void What_bursts_out_lies_near_and_within_reach()
    {
        Grid middle = _game.Driver[4, 4];
        // The four straight neighbours come first, beginning at y + 1 and going on to x + 1, y - 1
        // and x - 1; the corners follow.
        Assert.Equal(["4,5", "5,4", "4,3", "3,4", "5,5", "5,3", "3,3", "3,5"], FreeCells.Around(middle, 8).Select(cell => $"{cell.x},{cell.y}"));
        // Walls the middle in, with (4,5) as the only way out.
        for (int x = 3; x <= 5; x++)
            for (int y = 3; y <= 5; y++)
                if ((x, y) is not ((4, 4) or (4, 5))) _game.Driver.Put(new GridFeature(), x, y);
        // Everything found lies behind that gap. Cells such as (2,4) are just as near, but are cut
        // off and must not turn up.
        Assert.Equal(["4,5", "4,6", "5,6", "3,6"], FreeCells.Around(middle, 4).Select(cell => $"{cell.x},{cell.y}"));
    }

    /// <summary>
    /// The first value is a rate and is held tightly; the second is attack, which may be half a
    /// point off.
    /// </summary>
    static bool Near((float, float) one, (float, float) other) => MathF.Abs(one.Item1 - other.Item1) < 0.001f && MathF.Abs(one.Item2 - other.Item2) < 0.51f;
    static bool Near3((float, float, float) one, (float, float, float) other) => MathF.Abs(one.Item1 - other.Item1) < 0.01f && MathF.Abs(one.Item2 - other.Item2) < 0.51f && MathF.Abs(one.Item3 - other.Item3) < 0.01f;

    Enemy Foe(int x, int y) => _game.Driver.Put<Enemy>("sparring-foe", x, y);

    void Strike(Enemy foe) => Attacks.OnTargetHit(foe.HealthSystem, Hero.normalAttack!, default, default); // Every hero has one.
}
