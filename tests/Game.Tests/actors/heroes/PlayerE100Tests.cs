/*
 * Checks the hero "e100": his double punch, the electric current he gathers in a fight, and the
 * overload that a full store brings. The constructor runs before each test and sets up what they
 * share: a hero at level 3 who deals no criticals, and a foe one cell ahead. Current grows by one
 * a second once BeginFight has been called; a bolt spends some of it, and at ten the overload
 * starts.
 */
using Engine;
using Xunit;

public sealed class PlayerE100Tests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(8, 3);
    readonly PlayerE100 _hero;
    readonly Enemy _foe;

    public PlayerE100Tests()
    {
        _hero = _ground.PutHero<PlayerE100>("e100", level: 3);
        _hero.StrikeWithoutCriticals();
        _foe = _ground.PutTarget(1);
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_swing_is_two_half_punches()
    {
        var hits = new List<int>();
        _hero.AttackSystem.onAttackHit += (_, hit) => hits.Add(hit.DamageAmount);
        _ground.Strike(_hero);
        // The cast comes before the division, so both steps cut off fractions: 25.8 becomes 25 and
        // then 12 for each punch.
        int half = (int)_hero.AttackDamage / 2;
        Assert.Equal([half, half], hits);
    }

    /// <summary>A step cuts a swing short only once both have struck, and a pillar turns him away no sooner.</summary>
    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 1)]
    public void A_press_aside_during_a_swing_loses_neither_punch(bool isBarred, int row)
    {
        // The hero stands at (0, 1), so this bars the cell that the press upwards leads to and he
        // must stay in row 1.
        if (isBarred)
            _ground.Put<GridFeature>("obstacle", 0, 2);
        // Twice the rounded half, not the whole damage: 25 gives 24.
        int swing = (int)_hero.AttackDamage / 2 * 2;
        Assert.Equal(
            swing,
            _foe.LossDuring(() =>
            {
                _ground.Press(Key.D, 0.05f);
                // This press falls into the swing that the first one began. Were the step taken at
                // once, the second punch would be missing from the loss.
                _ground.Press(Key.W, 0.05f);
                _ground.StepUntil(() => _hero.CurrentState != CharacterState.Attacking, maxSeconds: 0.5f);
            })
        );
        _ground.Run(0.3f);
        Assert.Equal(new Vector2Int(0, row), _hero.ThisGrid?.pos);
    }

    [Fact]
    public void Current_comes_by_fighting_and_a_bolt_costs_three()
    {
        _ground.Run(2);
        Assert.Equal(0, _hero.CurrentElectricCurrent);
        _ground.BeginFight(_foe);
        // Just short of the three that a bolt costs, so the release below must do nothing and
        // leave him idle. The short runs after it carry him past three.
        _ground.Run(2.9f);
        Assert.Equal(2.9f, _hero.CurrentElectricCurrent, 0.02f);
        Assert.Equal(0, _foe.LossDuring(() => _ground.Release(_hero, seconds: 0.05f)));
        Assert.Equal(CharacterState.Idle, _hero.CurrentState);
        _ground.Run(0.2f);
        float before = _hero.CurrentElectricCurrent;
        int bolt = (int)MathF.Round(_hero.AttackDamage * _hero.chargeAttack.damageRate);
        Assert.Equal(bolt, _foe.LossDuring(() => _ground.Release(_hero, seconds: 0.5f)));
        // Meanwhile some current has come back, one in a second.
        Assert.Equal(before - _hero.skillCost + 0.5f, _hero.CurrentElectricCurrent, 0.02f);
    }

    /// <summary>If a stun stops him before the bolt, it costs him nothing.</summary>
    [Theory]
    [InlineData(1.5f, true)]
    [InlineData(0.05f, false)]
    public void Full_it_is_overloaded_until_one_great_bolt(float cutAfter, bool hits)
    {
        // Both are read before the fight, since the overload changes them: a fifth more damage and
        // 0.7 of the charge time.
        float usual = _hero.AttackDamage,
            charge = _hero.ChargeTime;
        _ground.BeginFight(_foe);
        _ground.Run(10.1f);
        Assert.Equal((10, true), (_hero.CurrentElectricCurrent, _hero.fxOverload.IsOn));
        // The overload lasts into the next room.
        _hero.GridClear();
        _hero.PlayerInitializeFromRuntime(_ground[0, 1], preserveCombatVitals: true);
        Assert.Equal((usual * 1.2f, charge * 0.7f), (_hero.AttackDamage, _hero.ChargeTime));
        // A hero who holds a charge keeps it.
        _ground.KeyDown(Key.D);
        _ground.Run(6);
        Assert.True(_hero.fxOverload.IsOn);
        int damage = (int)MathF.Round(_hero.AttackDamage * _hero.overloadedChargeAttack.damageRate);
        Assert.Equal(
            hits ? damage : 0,
            _foe.LossDuring(() =>
            {
                _ground.KeyUp(Key.D);
                // After 1.5 seconds the bolt has struck and the cancelling changes nothing; after
                // 0.05 it is still to come and never does.
                _ground.Run(cutAfter);
                _hero.CancelCurrentAction();
            })
        );
        _ground.Run(0.5f);
        Assert.Equal(!hits, _hero.fxOverload.IsOn);
        // A bolt that struck leaves the store below its maximum, while one cut short leaves it
        // full and the overload on.
        Assert.Equal(hits, _hero.CurrentElectricCurrent < _hero.maxElectricCurrent);
        Assert.Equal(hits ? (usual, charge) : (usual * 1.2f, charge * 0.7f), (_hero.AttackDamage, _hero.ChargeTime));
    }
}
