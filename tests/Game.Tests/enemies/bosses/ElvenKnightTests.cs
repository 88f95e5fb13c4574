/*
 * Plays the vine attack of the elven knight against a lone hero and checks how he gets free, is
 * hurt or stays held. The constructor puts both in one column, starts the attack by hand and steps
 * until the boss asks for a direction, so each test begins with the hero bound. The tests then
 * answer with the key for Asked or let time pass, and read the outcome from IsBound, the hero's
 * health and his cell. The boss's AI stays off unless a test turns it on.
 */
using Engine;
using Xunit;

public sealed class ElvenKnightTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly EnemyElvenKnight _boss;
    readonly Player _hero;

    public ElvenKnightTests()
    {
        _boss = _driver.Put<EnemyElvenKnight>("elven-knight", 4, 8);
        _hero = _driver.Put<Player>("warrior", 4, 2);
        // Without defence the expected damage follows from attack and rate alone.
        _hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        _boss.aiMachine.OnDisableAI();
        _driver.Run(14.5f);
        Assert.True(_boss.PerformAttackAction(_boss.vineBindAttack));
        _driver.StepUntil(() => _boss.RequiredDirection is not null, maxSeconds: 2);
    }

    public void Dispose() => _driver.Dispose();

    bool IsBound => _hero.ConditionHandler.HasStatus(StatusType.Root);

    [Fact]
    public void Five_right_presses_free_the_hero_unhurt()
    {
        int health = _hero.CurrentHp;
        Grid? cell = _hero.ThisGrid;
        // IsBound is asserted before each press, so four right ones are not enough. Asked is read
        // anew each time, as the wanted direction may change.
        for (int i = 0; i < 5; i++)
        {
            Assert.True(IsBound);
            // A wrong one costs only time.
            if (i == 2)
                _driver.Press(GameDriver.KeyOf(Character.GetOppositeDirection(Asked)));
            _driver.Press(GameDriver.KeyOf(Asked));
            _driver.Run(0.05f);
        }
        Assert.Equal((false, health, cell), (IsBound, _hero.CurrentHp, _hero.ThisGrid));
        // None of the presses may turn into a step once he is free.
        _driver.Run(0.5f);
        Assert.Equal(cell, _hero.ThisGrid);
        AssertHeroWalks();
    }

    [Theory]
    [InlineData(1.25f, 12)]
    [InlineData(1.35f, 14)]
    [InlineData(0.03f, 1)]
    public void Whoever_is_too_slow_is_hurt_once(float rate, int damage)
    {
        // With an attack of 10 the rates give 12.5, 13.5 and 0.3. The expected 12, 14 and 1 fit
        // rounding halves to the even number, and a least damage of 1.
        _boss.AttributeSystem.SetBaseStat(StatType.Attack, 10);
        _boss.AttributeSystem.ForceRecalculate();
        _boss.failDamageRate = rate;
        int health = _hero.CurrentHp;
        // Bound and unhurt after 4.8 seconds, free and hurt after 5.2: the time limit must fall
        // between the two.
        _driver.Run(4.8f);
        Assert.Equal((true, health), (IsBound, _hero.CurrentHp));
        _driver.Run(0.4f);
        Assert.Equal((false, health - damage), (IsBound, _hero.CurrentHp));
        AssertHeroWalks();
    }

    /// <summary>The hero couldn't step aside.</summary>
    [Fact]
    public void While_the_hero_is_bound_the_knight_comes_closer_but_strikes_only_afterwards()
    {
        _hero.HealthSystem.SetCheatImmortal(true);
        Assert.True(Red.LiesOn(_driver[4, 2]));
        _boss.aiMachine.OnEnableAI();
        int attempts = _boss.AttackAttemptCount;
        _driver.Run(4.8f);
        // The knight has come from row 8 to the cell next to the hero without one attempt to
        // strike.
        Assert.Equal((true, attempts, _driver[4, 3]), (IsBound, _boss.AttackAttemptCount, _boss.ThisGrid));
        _driver.Run(1);
        Assert.Equal((false, attempts + 1), (IsBound, _boss.AttackAttemptCount));
    }

    [Fact]
    public void Time_and_presses_do_not_count_while_play_stands_still()
    {
        GameManager.Instance.StopPlay(this);
        Direction asked = Asked;
        _driver.Press(GameDriver.KeyOf(asked));
        // Longer than the five seconds or so after which the bind would otherwise end.
        _driver.Run(6);
        GameManager.Instance.ResumePlay(this);
        _driver.Run(0.1f);
        Assert.Equal((true, asked), (IsBound, Asked));
    }

    [Theory]
    [InlineData("he is switched off")]
    [InlineData("he dies")]
    [InlineData("he binds again")]
    public void Whatever_ends_it_the_hero_is_free(string end)
    {
        _driver.Run(1);
        if (end == "he is switched off")
            _boss.Object.IsOn = false;
        else if (end == "he dies")
            _boss.HealthSystem.ForceKill();
        else
        {
            // After four seconds in all the first bind still holds, so the second attack is asked
            // for in the middle of it.
            _driver.Run(3);
            _boss.PerformAttackAction(_boss.vineBindAttack);
            _driver.Run(8);
        }
        _driver.Run(0.1f);
        Assert.Equal((false, null), (IsBound, _boss.RequiredDirection));
        AssertHeroWalks();
    }

    /// <summary>The last floor of a run holds the hero as soon as it is won.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_else_holds_the_hero_keeps_him_after_the_fight(bool isBefore)
    {
        // The lock is set either before the boss dies or while his death is announced. Releasing
        // the vines must leave it in place both times.
        if (isBefore)
            _hero.thisController.SetExternalInputLock(true);
        else
            _boss.HealthSystem.OnDied += () => _hero.thisController.SetExternalInputLock(true);
        _boss.HealthSystem.ForceKill();
        _driver.Run(0.1f);
        Grid? from = _hero.ThisGrid;
        _driver.Press(Key.D);
        _driver.Run(0.6f);
        Assert.Equal(from, _hero.ThisGrid);
    }

    /// <summary>
    /// Throws when nothing is asked, so a test that reads it too late fails here.
    /// </summary>
    Direction Asked => _boss.RequiredDirection ?? throw new InvalidOperationException("He asks for nothing.");

    void AssertHeroWalks()
    {
        Grid? from = _hero.ThisGrid;
        _driver.Press(Key.D);
        _driver.Run(0.6f);
        Assert.NotEqual(from, _hero.ThisGrid);
    }
}
