/*
 * Follows the four attacks of a boss whose AI is switched off, so that he strikes when a test
 * tells him to. Call starts the fourth, in which skulls guard him, and counts in _ends how often
 * its completion is reported. The room's list of enemies shows which skulls live, while marks,
 * rifts and red areas are counted among the objects in the scene. Many checks come in pairs around
 * a moment, one just before it and one just after.
 */
using Engine;
using Xunit;

public sealed class CalamityHollowTests : IDisposable
{
    public enum End
    {
        SkullsFall,
        HeFalls,
        SwitchedOff,
        RoomLeft,
    }

    static readonly Vector2Int _start = new(5, 6);

    readonly GameDriver _driver = GameDriver.Start("ground").LayFloor(11, 13);
    readonly RoomController _room;
    readonly EnemyCalamityHollow _boss;
    readonly HealthSystem _health;
    readonly Player _hero;
    /// <summary>
    /// How often the attack begun by the last Call has reported its end. It must come to one,
    /// however the attack ends.
    /// </summary>
    int _ends;

    public CalamityHollowTests()
    {
        _room = _driver.EnterRoom();
        _boss = _driver.Put<EnemyCalamityHollow>("calamity-hollow", _start.x, _start.y);
        _health = _boss.HealthSystem;
        _room.RegisterSpawnedEnemy(_boss, countTowardsClear: true);
        _hero = _driver.Put<Player>("warrior", 6, 4);
        // Without defence a blow that lands shows in his life.
        _hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        _driver.Run(1.5f);
        _boss.aiMachine.OnDisableAI();
        // By then he may use each of his attacks.
        _driver.Run(25);
        // The tests wound him from here on, so he must not be immortal.
        _health.ReleaseImmortal();
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Each read builds a new array, so a loop over it may kill skulls while the room's own list
    /// changes.
    /// </summary>
    Enemy[] Skulls =>
        [
            .. _room.SpawnedEnemies.Where(enemy =>
                enemy is { enemyType: EnemyType.DarkSkull, IsDie: false, IsActive: true }
            ),
        ];

    /// <summary>The hero stands beside the cross of the first attack, and outside of the ring of the second.</summary>
    [Theory]
    [InlineData(0.51f, false)]
    [InlineData(0.5f, true)]
    public void In_his_second_half_a_second_blow_strikes_what_the_first_one_has_spared(float health, bool isFollowed)
    {
        _health.SetCurrentHealth(_health.MaxHp * health, 0);
        foreach (
            (AttackData attack, int y) in (ReadOnlySpan<(AttackData, int)>)
                [(_boss.skill1Attack, 4), (_boss.skill2Attack, 3)]
        )
        {
            // He already stands at (6, 4) in the first round. Should the teleport to his own cell
            // be refused, the second half of the condition still holds.
            Assert.True(_hero.PerformTeleportAction(_driver[6, y]) || _hero.ThisGrid == _driver[6, y]);
            _driver.Run(1);
            int before = _hero.CurrentHp;
            Assert.True(_boss.PerformAttackAction(attack));
            // The first blow falls within 1.1 s and spares him. In the 1.5 s after it the second
            // one hits him, at 0.5 of the boss's life but not at 0.51.
            _driver.Run(1.1f);
            Assert.Equal(before, _hero.CurrentHp);
            _driver.Run(1.5f);
            Assert.Equal(isFollowed, _hero.CurrentHp < before);
        }
    }

    [Theory]
    [InlineData(End.SkullsFall)]
    [InlineData(End.HeFalls)]
    [InlineData(End.SwitchedOff)]
    [InlineData(End.RoomLeft)]
    public void Six_skulls_guard_him_and_whatever_ends_that_ends_his_attack_once(End end)
    {
        Call();
        _driver.Run(1);
        Assert.Equal(6, Skulls.Length);
        int before = _boss.CurrentHp;
        _health.TakeDamage(Fighters.Hit(900));
        // While he is guarded a hit of 900 costs him a single point, and he refuses to begin
        // another attack.
        Assert.Equal((before - 1, false), (_boss.CurrentHp, _boss.PerformAttackAction(_boss.skill1Attack)));
        // Five of the six fall, which must not end the guard yet; what ends it is left to the
        // switch below.
        foreach (Enemy skull in Skulls.Skip(1))
            skull.HealthSystem.ForceKill();
        _driver.Run(0.1f);
        Assert.Equal((true, 0), (_boss.IsGuarded, _ends));
        Assert.NotNull(_driver.Game.Tree.Root.FindBelow("CommandLine", alsoInactive: false));
        switch (end)
        {
            case End.SkullsFall:
                Skulls[0].HealthSystem.ForceKill();
                break;
            case End.HeFalls:
                _health.ForceKill();
                break;
            case End.SwitchedOff:
                _boss.Object.IsOn = false;
                break;
            case End.RoomLeft:
                EventManager.Instance.OnRoomExit(new(default, RoomType.Boss, 0, 0, 0));
                break;
        }
        _driver.Run(0.1f);
        // One end is reported whichever way it came, and the line drawn to the skulls is gone with
        // the guard.
        Assert.Equal((false, 1), (_boss.IsGuarded, _ends));
        Assert.Null(_driver.Game.Tree.Root.FindBelow("CommandLine", alsoInactive: false));
    }

    [Fact]
    public void Switched_on_again_he_strikes_again()
    {
        Call();
        _driver.Run(1);
        _boss.Object.IsOn = false;
        _driver.Run(0.1f);
        _boss.Object.IsOn = true;
        _driver.Run(0.5f);
        Assert.True(_boss.PerformAttackAction(_boss.skill1Attack));
    }

    [Fact]
    public void He_can_call_skulls_again_25_seconds_after_the_last_one_has_fallen()
    {
        Call();
        _driver.Run(1);
        foreach (Enemy skull in Skulls)
            skull.HealthSystem.ForceKill();
        // The wait counts from the fall of the skulls: after 24.1 s he still refuses, after 25.1 s
        // he calls again.
        _driver.Run(24.1f);
        Assert.False(_boss.PerformAttackAction(_boss.skill4Attack));
        _driver.Run(1);
        Call();
    }

    [Fact]
    public void A_skull_comes_beside_its_grave_when_somebody_stands_there_and_not_at_all_without_a_place()
    {
        // At (2, 3) the grave alone is blocked, so its skull comes to (1, 3). At (8, 3) the four
        // neighbours are blocked too, and that skull stays away, which leaves five.
        Block(2, 3);
        foreach (
            Vector2Int offset in (ReadOnlySpan<Vector2Int>)[new(0, 0), new(1, 0), new(-1, 0), new(0, 1), new(0, -1)]
        )
            Block(8 + offset.x, 3 + offset.y);
        Call();
        _driver.Run(1);
        Assert.Equal((5, true), (Skulls.Length, _driver[1, 3].GridEntity is Enemy));
        foreach (Enemy skull in Skulls)
            skull.HealthSystem.ForceKill();
        _driver.Run(3);
        // The guard outlasts the five who came: it still holds 3 s after their fall and is over
        // after 5 s, though the sixth never appeared.
        Assert.True(_boss.IsGuarded);
        _driver.Run(2);
        Assert.Equal((false, 1), (_boss.IsGuarded, _ends));

        void Block(int x, int y) => _driver.Put<GridFeature>("obstacle", x, y);
    }

    [Fact]
    public void Where_a_grave_is_no_floor_he_calls_nobody_and_may_try_again()
    {
        _driver[2, 3].ImpossibleSpawn = true;
        // Unlike a grave that is merely occupied, this refuses the whole attack. The refusal
        // starts no waiting time, so the Call below succeeds at once.
        Assert.False(_boss.PerformAttackAction(_boss.skill4Attack));
        _driver[2, 3].ImpossibleSpawn = false;
        Call();
    }

    /// <summary>
    /// The first case lets the rifts open before he falls; the other two cut the attack short while
    /// the marks still lie there.
    /// </summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void Thunder_follows_the_hero_three_times_and_leaves_holes_until_the_boss_dies_or_a_raid_ends(
        bool falls,
        bool isRaidOver
    )
    {
        _hero.HealthSystem.SetCheatImmortal(true);
        Assert.True(_boss.PerformAttackAction(_boss.skill3Attack));
        _driver.Run(1.8f);
        Assert.Equal(3, Count("HollowMark"));
        if (!falls)
        {
            _driver.StepUntil(() => Count("HollowRift") == 3, maxSeconds: 4);
            _driver.Run(1);
            // A second after the last rift opened the marks are gone, but three holes with their
            // red cells remain.
            Assert.Equal((0, 3), (Count("HollowMark"), CountRed()));
        }
        if (isRaidOver)
        {
            // A raid is begun just so that it can end; the boss lives on, and still his thunder
            // must go.
            BorderBlockadePartyRuntime.Begin(new() { party = [PlayerType.Warrior] });
            BorderBlockadePartyRuntime.End();
        }
        else
            _health.ForceKill();
        _driver.Step();
        Assert.Equal((0, 0, 0), (Count("HollowMark"), Count("HollowRift"), CountRed()));
        // Marks that were cut short must not open into rifts later.
        _driver.Run(3);
        Assert.Equal(0, Count("HollowRift"));
    }

    /// <summary>A hero who has just set out still overlaps the last red cell.</summary>
    [Fact]
    public void Thunder_spares_whoever_has_left_the_red_cells_in_the_last_moment()
    {
        Assert.True(_boss.PerformAttackAction(_boss.skill3Attack));
        _driver.StepUntil(() => Red.LiesOn(_driver[6, 4]), maxSeconds: 4);
        int before = _hero.CurrentHp;
        // He waits on the red cell and sets out late, and the second key keeps him walking until
        // the rift opens. The state checked at the end proves that he was hit neither while
        // leaving nor while on his way.
        _driver.Run(0.45f);
        _driver.Press(Key.D);
        _driver.Run(0.3f);
        _driver.Press(Key.D);
        _driver.StepUntil(() => Count("HollowRift") == 1, maxSeconds: 0.2f);
        _driver.Step();
        Assert.Equal((before, CharacterState.Moving), (_hero.CurrentHp, _hero.CurrentState));
    }

    /// <summary>
    /// Needs the attack to be ready and its graves to be floor. The count starts anew here, before
    /// the attack could report anything.
    /// </summary>
    void Call()
    {
        _ends = 0;
        Assert.True(_boss.PerformAttackAction(_boss.skill4Attack, onAttackComplete: () => _ends++));
        Assert.True(_boss.IsGuarded);
    }

    int CountRed() => _driver.FindAll<DangerArea>().Count;

    /// <summary>
    /// Goes by the object's name among the effects now in the scene.
    /// </summary>
    int Count(string name) => _driver.FindAll<AutoReturnToPool>().Count(effect => effect.Object.Name == name);
}
