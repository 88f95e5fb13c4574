/*
 * Turns plain targets into elites and checks their strength, their aura and the special power of
 * each variant. The constructor enters a room, because Put registers its targets with the current
 * one. Most tests then call BecomeElite, let simulated time run, and compare health, damage
 * reduction or what is visible.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class EliteTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground");

    public EliteTests() => _ground.EnterRoom();

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(EliteVariantType.Giant, 20000, 15, 1)]
    [InlineData(EliteVariantType.Dwarf, 10000, 10, 1.5f)]
    [InlineData(EliteVariantType.Immortal, 13000, 10, 1)]
    [InlineData(EliteVariantType.Commander, 13000, 10, 1)]
    [InlineData(EliteVariantType.Warden, 13000, 10, 1)]
    public void An_elite_is_stronger_for_one_life_and_shows_it(
        EliteVariantType variant,
        int health,
        int attack,
        float speed
    )
    {
        Enemy one = Put(4, 4);
        // Read before the base value is replaced below, to compare with the attack after a new
        // life begins.
        int weak = one.IntAttackDamage;
        // Its own would depend on how hard the stage is.
        one.AttributeSystem.SetBaseStat(StatType.Attack, 10);
        // The aura of an elite is one more object from the pool.
        int plain = _ground.Game.Pool.Outstanding;
        one.BecomeElite(variant);
        // Must change nothing: the first variant stays, and no second aura is taken from the pool.
        one.BecomeElite(EliteVariantType.Giant);
        Assert.Equal(
            (variant, health, attack, speed),
            (one.EliteVariant, one.CurrentHp, one.IntAttackDamage, one.MoveSpeed)
        );
        Assert.Equal(plain + 1, _ground.Game.Pool.Outstanding);
        // A new life takes back all that the elite had gained. The health is 10000 again, and the
        // aura returns to the pool.
        Assert.True(one.Initialize(_ground[5, 5]));
        Assert.Equal((false, 10000, weak, 1), (one.IsElite, one.CurrentHp, one.IntAttackDamage, one.MoveSpeed));
        Assert.Equal(plain, _ground.Game.Pool.Outstanding);
    }

    [Fact]
    public void No_flames_of_an_elite_burn_where_it_does_not_stand()
    {
        Enemy one = Put(4, 4);
        one.BecomeElite(EliteVariantType.Giant);
        SceneObject flames = one.Object.Find("GiantAura")!;
        one.Vanish();
        _ground.Step();
        Assert.False(flames.IsActive);
        one.ComeBack();
        _ground.Step();
        Assert.True(flames.IsActive);
    }

    [Fact]
    public void Every_kind_of_elite_can_appear()
    {
        Enemy one = Put(4, 4);
        var met = new SortedSet<EliteVariantType>();
        // The kind is drawn by chance, and a hundred draws make it very unlikely that one is
        // missing.
        for (int i = 0; i < 100; i++)
        {
            // An enemy that is already an elite keeps its variant, so it is made plain before the
            // next draw.
            one.ResetVariant();
            one.ActivateElite();
            met.Add(one.EliteVariant);
        }
        // The sorted set lists the kinds by value, as GetValues does, so the two can be compared
        // in order.
        Assert.Equal(Enum.GetValues<EliteVariantType>().Where(static kind => kind != EliteVariantType.None), met);
    }

    [Theory]
    [InlineData("golden-ghoul")]
    [InlineData("astra-golem")]
    public void The_prey_of_a_special_mode_never_becomes_an_elite(string prey)
    {
        Enemy one = _ground.Put<Enemy>(prey, 4, 4);
        one.BecomeElite(EliteVariantType.Giant);
        Assert.False(one.IsElite);
    }

    [Fact]
    public void A_message_in_a_fight_covers_no_foe()
    {
        // In a fight the panel of the camp is not shown.
        _ground.Open<FixedCanvasManager>().panels.campPanelRoot.Object.IsOn = false;
        PopupCanvasManager hub = _ground.Open<PopupCanvasManager>();
        Box words = hub.systemMessageUI.Object.Get<Box>();
        Say();
        // Where the message stands with no foe about. The target is then put at this very place,
        // and the second message has to give way.
        Vector2 place = words.AreaOnCanvas.Middle;
        Put(4, 4).Object.Position = _ground.Find<Camera>().ToWorld(place);
        Say();
        Assert.False(words.AreaOnCanvas.Contains(place));

        void Say()
        {
            hub.ShowSystemMessage("elite.Immortal", 1);
            _ground.Run(0.3f);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_immortal_survives_its_death_for_three_seconds(bool dives)
    {
        Enemy one = Put(4, 4);
        one.BecomeElite(EliteVariantType.Immortal);
        one.HealthSystem.TakeDamage(Fighters.Hit(99999));
        if (dives)
        {
            // To be gone for a moment must neither end the three seconds nor take away the
            // protection.
            one.Vanish();
            one.ComeBack();
        }
        one.HealthSystem.TakeDamage(Fighters.Hit(99999));
        Assert.Equal((1, false), (one.CurrentHp, one.IsDie));
        // 2.9 s are still within the three seconds, and the 0.2 s that follow lead past them.
        _ground.Run(2.9f);
        Assert.False(one.IsDie);
        _ground.Run(0.2f);
        Assert.True(one.IsDie);
    }

    [Fact]
    public void The_commander_guards_the_two_nearest()
    {
        // From the leader, near is 1 cell away, other 2 and far 4, so near and other get the
        // guard.
        Enemy leader = Put(0, 0),
            far = Put(4, 0),
            near = Put(1, 0),
            other = Put(0, 2),
            away = Put(7, 7);
        leader.BecomeElite(EliteVariantType.Commander);
        _ground.Run(0.3f);
        Assert.Equal([0, 0.5f, 0.5f, 0], new[] { far, near, other, away }.Select(one => one.DamageReductionRate));
        // One guarded enemy dies and the other moves farther off than the rest. Now far is the
        // nearest, and it takes over a place.
        near.HealthSystem.ForceKill();
        other.TeleportToGrid(_ground[8, 8]);
        _ground.Run(0.3f);
        Assert.Equal((0.5f, 0), (far.DamageReductionRate, other.DamageReductionRate));
        leader.HealthSystem.ForceKill();
        // No step in between: the guard ends at the moment the commander dies.
        Assert.Equal(0, far.DamageReductionRate);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(3, true)]
    public void The_warden_keeps_out_what_is_thrown_from_outside(int from, bool hits)
    {
        Player hero = _ground.Put<Player>("warrior", from, 4);
        Enemy warden = Put(5, 4);
        warden.BecomeElite(EliteVariantType.Warden);
        AttackData arrow = _ground.Content.Get<AttackData>("arrow");
        // Aimed at (8, 4), beyond the warden at (5, 4), so the arrow has to cross its cell. From x
        // = 0 it comes from outside, from x = 3 the shooter stands within the guarded ground.
        hero.AttackSystem.GenerateAttack(arrow, targetingResult: new([new Vector3(8, 4, 0)]));
        _ground.Run(0.8f);
        Assert.Equal(hits, warden.CurrentHp < warden.MaxHp);
    }

    Enemy Put(int x, int y)
    {
        Enemy one = _ground.PutTarget(x, y);
        // The current room must exist by now, which the constructor sees to.
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(one, countTowardsClear: true);
        return one;
    }
}
