/*
 * Tests what can still happen to the hero once the last foe of his room is dead. The constructor
 * puts him on the ground and starts the run, then Fight builds a combat room around one enemy and
 * makes it current and active. Each test lets something dangerous get under way, ends the fight
 * with ForceKill and runs on to see what is left of it. xUnit creates a new instance per test
 * case, so each one has its own driver.
 */
using Engine;
using Xunit;

public sealed class WonRoomTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;

    public WonRoomTests()
    {
        _hero = _driver.Put<Player>("warrior", 4, 4);
        GameManager.Instance.SetState(GameManager.GameState.InRun);
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("time-keeper")]
    [InlineData("wizard")]
    [InlineData("red-wizard")]
    public void What_the_last_foe_has_on_its_way_hits_nobody(string kind)
    {
        Enemy foe = Fight(kind);
        _driver.StepUntil(IsBlowOnItsWay, maxSeconds: 10);
        foe.HealthSystem.ForceKill();
        _hero.HealthSystem.SetCurrentHealth(1, 0);
        Assert.Empty(_driver.FindAll<DangerArea>());
        _driver.Run(2);
        Assert.Equal(1, _hero.CurrentHp);
    }

    /// <summary>The hero could strike them into nobody's face any more.</summary>
    [Fact]
    public void The_stars_that_a_golem_has_placed_go_with_him()
    {
        Enemy golem = Fight("astra-golem");
        var star = _driver.Put<AstraGolemAttackMarker>("golem-mark", 1, 1);
        _driver.Run(0.1f);
        Assert.True(star.IsActive);
        golem.HealthSystem.ForceKill();
        _driver.Run(0.1f);
        Assert.Equal((false, null), (star.IsActive, _driver[1, 1].GridEntity));
    }

    [Fact]
    public void Poison_and_bursting_corpses_hurt_on_but_kill_nobody_even_where_each_wound_is_deadly()
    {
        // Equal minimum and maximum fix the delay at one second, and two tiles are just the
        // distance from the foe at (6, 4) to the hero at (4, 4).
        new KarmaNegativeCorpseExplosionEffect
        {
            maxHpPercent = 50,
            minDelaySeconds = 1,
            maxDelaySeconds = 1,
            explosionRangeTiles = 2,
            explosionEffectType = BlessEffectType.SuperNova,
        }.Apply(_hero);
        Enemy foe = Fight("poison-frog");
        _driver.StepUntil(() => _hero.ConditionHandler.HasStatus(StatusType.Poison), maxSeconds: 10);
        foe.HealthSystem.ForceKill();
        new KarmaNegativeHitChanceInstantDeathEffect { instantDeathChance = 1 }.Apply(_hero);
        // Starting from 2, the final 1 proves both halves of the rule: he was still hurt, and he
        // did not die.
        _hero.HealthSystem.SetCurrentHealth(2, 0);
        Assert.NotEmpty(_driver.FindAll<DangerArea>());
        _driver.Run(6);
        Assert.Equal(1, _hero.CurrentHp);
    }

    /// <summary>
    /// The kill has to wait for this, or there might be no blow yet that could be taken back.
    /// </summary>
    bool IsBlowOnItsWay() =>
        _driver.FindAll<ModuleExecutor>().Count > 0
        || _driver.FindAll<AttackCollider>().Any(static blow => blow.Attack is null);

    Enemy Fight(string kind)
    {
        RoomController room = _driver.MakeRoom(RoomType.CombatNoSecret);
        Enemy foe = _driver.Put<Enemy>(kind, 6, 4);
        foe.Object.SetParent(room.Object);
        GameManager.Instance.CurrentRoom = room;
        room.ActivateRoom();
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Active);
        foe.SetAIEnabled(true);
        // If the room counted as cleared already, the later kill would not be what wins it.
        Assert.False(room.IsCleared);
        return foe;
    }
}
