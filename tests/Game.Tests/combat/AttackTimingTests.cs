/*
 * Checks when the attacks of a duel fire or become ready, by running simulated time and looking at
 * what happened between two moments. Attacks registered as Time announce themselves through an
 * event, which the tests count. Those registered as Action must be requested, and a request that
 * succeeds starts the cooldown again. The tests share one attack through a field and may change
 * it, because xUnit builds a new instance of the class for each test.
 */
using Engine;
using Xunit;

public sealed class AttackTimingTests : IDisposable
{
    readonly Duel _duel = new();
    readonly AttackData _attack = new() { damageRate = 1, cooldown = 1 };

    public void Dispose() => _duel.Dispose();

    [Theory]
    [InlineData(false, 2.99f, 3.01f)]
    [InlineData(true, 0, 0.02f)]
    public void Some_attacks_come_by_themselves(bool isReadyAtOnce, float notYet, float first)
    {
        // Nothing is ready in the first second of a game.
        _duel.Ground.Run(1);
        var moments = new List<double>();
        _duel.Attacks.OnTimeBasedAttackTriggered += _ => moments.Add(Game.Current.Clock.Time);
        _attack.skipInitialCooldown = isReadyAtOnce;
        _duel.Attacks.RegisterAttack(AttackType.Time, _attack);
        // The second registration of the same attack must not double its blows: the count below is
        // 3, not 6.
        _duel.Attacks.RegisterAttack(AttackType.Time, _attack);
        _duel.Ground.Run(notYet);
        Assert.Empty(moments);
        // The first blow falls 3 s after the registration, or at once, and the others follow 1 s
        // apart. In the first case 3.01 - 2.99 + 2 = 2.02 s more take in the blows at 3, 4 and 5
        // s.
        _duel.Ground.Run(first - notYet + 2);
        Assert.Equal(3, moments.Count);
    }

    [Fact]
    public void No_attack_comes_by_itself_while_play_waits_or_its_owner_sleeps()
    {
        GameManager game = _duel.Ground.Manager<GameManager>();
        int blows = 0,
            bites = 0;
        _duel.Attacks.OnTimeBasedAttackTriggered += _ => blows++;
        _duel.Enemy.AttackSystem.OnTimeBasedAttackTriggered += _ => bites++;
        _attack.skipInitialCooldown = true;
        foreach (Character one in new Character[] { _duel.Hero, _duel.Enemy })
            one.AttackSystem.RegisterAttack(AttackType.Time, _attack);
        game.onTransition = true;
        _duel.Enemy.aiMachine.OnDisableAI();
        // Longer than the cooldown of 1 s, so both would have attacked by now if nothing held them
        // back.
        _duel.Ground.Run(1.5f);
        Assert.Equal((0, 0), (blows, bites));
        game.onTransition = false;
        _duel.Ground.Run(0.1f);
        Assert.Equal((1, 0), (blows, bites));
        _duel.Enemy.aiMachine.OnEnableAI();
        // About 0.2 s have passed since the transition ended, less than the hero's cooldown, so
        // his count stays at 1.
        _duel.Ground.Run(0.1f);
        Assert.Equal((1, 1), (blows, bites));
    }

    [Fact]
    public void An_attack_that_fails_holds_back_no_other()
    {
        var told = new List<AttackData>();
        AttackData broken = new() { damageRate = 1, cooldown = 1 };
        _duel.Attacks.OnTimeBasedAttackTriggered += attack =>
        {
            // Noted before the throw, so that the list also proves that the broken attack had its
            // turn.
            told.Add(attack.Data);
            if (attack.Data == broken)
                throw new InvalidOperationException("broken");
        };
        _duel.Attacks.RegisterAttack(AttackType.Time, broken);
        _duel.Attacks.RegisterAttack(AttackType.Time, _attack);
        // Both attacks are due at 3 s and again at 4 s, so 3.5 s hold exactly one turn of each.
        _duel.Ground.Run(3.5f);
        Assert.Equal([broken, _attack], told);
        Assert.Single(_duel.Ground.Log.Errors);
        _duel.Ground.Log.Errors.Clear();
    }

    [Fact]
    public void An_action_must_wait_for_its_cooldown()
    {
        _attack.cooldown = 2;
        _duel.Attacks.RegisterAttack(AttackType.Action, _attack);
        // A newly registered action starts with its cooldown running.
        Assert.False(_duel.Attacks.RequestActionBasedAttack(_attack));
        _duel.Ground.Run(2);
        Assert.Contains(_attack, _duel.Attacks.GetAvailableActionAttacks());
        Assert.True(_duel.Attacks.RequestActionBasedAttack(_attack));
        Assert.False(_duel.Attacks.RequestActionBasedAttack(_attack));
    }

    [Fact]
    public void A_cooldown_is_shorter_as_long_as_something_shortens_it()
    {
        BeginCooldown();
        _duel.Attacks.RegisterAttack(AttackType.Event, _attack);
        _duel.Attacks.RegisterAttackModifier(_attack, new(this, BonusType.Cooldown, 0.5f));
        // The modifier comes while the cooldown is already running, and still brings its end from
        // 2 s down to 1.5 s or less.
        _duel.Ground.Run(1.5f);
        Assert.True(_duel.Attacks.RequestActionBasedAttack(_attack));
        _duel.Attacks.UnregisterModifiersBySource(_attack, this);
        _duel.Ground.Run(1.5f);
        Assert.False(_duel.Attacks.RequestActionBasedAttack(_attack));
        // The hero keeps the attack as an action, with its cooldown.
        _duel.Attacks.UnRegisterAttack(AttackType.Event, _attack);
        Assert.Equal(0, _duel.Attacks.GetAttackInstance(_attack).FinalConstCooldownBonus);
        // With the 1.5 s before, this makes the full 2 s since the last use.
        _duel.Ground.Run(0.5f);
        Assert.True(_duel.Attacks.RequestActionBasedAttack(_attack));
    }

    [Fact]
    public void A_cooldown_lasts_twice_as_long_at_half_speed()
    {
        BeginCooldown();
        BlessingTimeHelper.GlobalTimeScale = 0.5f;
        // 2 s at half speed are 4 s, so 3.9 s are too few and 0.1 s more is enough.
        _duel.Ground.Run(3.9f);
        Assert.False(_duel.Attacks.RequestActionBasedAttack(_attack));
        _duel.Ground.Run(0.1f);
        Assert.True(_duel.Attacks.RequestActionBasedAttack(_attack));
    }

    /// <summary>The hero has just used the attack, which takes 2 s until it is ready again.</summary>
    void BeginCooldown()
    {
        _attack.cooldown = 2;
        _duel.Attacks.RegisterAttack(AttackType.Action, _attack);
        _duel.Ground.Run(2);
        Assert.True(_duel.Attacks.RequestActionBasedAttack(_attack));
    }
}
