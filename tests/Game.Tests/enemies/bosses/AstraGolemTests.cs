/*
 * A mark lies on the floor at (6, 4) until a blow turns it into a flying star. Strike deals the
 * blow that counts, the hero's normal attack with a chosen direction, and the driver's clock then
 * carries the star on. The tests read the result from the mark's IsActive, from the cell it held
 * and from the life of the golem it met. The last test leaves the mark alone and follows the
 * golem's leaps.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class AstraGolemTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground").LayFloor(13, 13);
    readonly Player _hero;
    readonly AstraGolemAttackMarker _mark;

    public AstraGolemTests()
    {
        _hero = _driver.Put<Player>("warrior", 5, 4);
        _mark = _driver.Put<AstraGolemAttackMarker>("golem-mark", 6, 4);
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The direction is reduced to its stronger axis: (0.2, 0.9) flies up to (6, 9), (-1, 0.5) left
    /// to (2, 4). A tie such as (1, 1) goes along x, and a zero direction goes right.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 10, 4)]
    [InlineData(1, 1, 10, 4)]
    [InlineData(0, 0, 10, 4)]
    [InlineData(0.2f, 0.9f, 6, 9)]
    [InlineData(-1, 0.5f, 2, 4)]
    public void A_star_flies_straight_on_and_takes_a_tenth_of_the_health_of_whom_it_meets(
        float x,
        float y,
        int foeX,
        int foeY
    )
    {
        // He would otherwise stand at (5, 4), in the way of the star that flies left.
        _hero.TeleportToGrid(_driver[0, 0]);
        EnemyAstraGolem golem = Golem(foeX, foeY);
        HealthSystem health = golem.HealthSystem;
        Strike(new Vector3(x, y, 0));
        // The cell is free at once, before any time has passed.
        Assert.Null(_driver[6, 4].GridEntity);
        _driver.Run(1);
        // The tenth is rounded up, so 95 life would lose 10. The 10 in Strike plays no part in it.
        Assert.Equal(
            (health.MaxHp - (int)MathF.Ceiling(health.MaxHp * 0.1f), false),
            (health.CurrentHp, _mark.IsActive)
        );
    }

    [Fact]
    public void Only_a_heros_normal_attack_sends_it_off_and_a_dash_does_not_clear_it()
    {
        Enemy foe = _driver.Put<Enemy>("skeleton", 9, 9);
        AttackData blow = _hero.normalAttack,
            other = new() { damageRate = 1 };
        // No hit here joins the hero with his normal attack, and even 999 damage must not make up
        // for that.
        foreach (
            DamageInfo hit in new DamageInfo[]
            {
                new() { AttackData = blow },
                new() { AttackData = blow, Attacker = foe.Object },
                new() { AttackData = other, Attacker = _hero.Object },
                new() { Attacker = _hero.Object },
                new() { IsFromTrap = true },
            }
        )
            _mark.TakeDamage(hit with { DamageAmount = 999, IncomingDirection = new(1, 0, 0) });
        _driver.Run(0.5f);
        Assert.Equal((_mark, false), (_driver[6, 4].GridEntity, _mark.BreaksByDash));
        // The hero walks into the star, and so strikes it.
        _driver.Press(Key.D);
        _driver.Run(0.4f);
        Assert.Null(_driver[6, 4].GridEntity);
    }

    [Theory]
    [InlineData(false, 0.9f)]
    [InlineData(true, 0.4f)]
    public void A_star_ends_at_the_edge_of_the_floor_and_at_whatever_stands_in_its_way(bool hasWall, float seconds)
    {
        if (hasWall)
            _driver.Put<GridFeature>("rose-wall", 9, 4);
        // Another mark does not stop the star, which flies over it to the wall at (9, 4) or on to
        // the edge.
        _driver.Put<AstraGolemAttackMarker>("golem-mark", 8, 4);
        Strike(new Vector3(1, 0, 0));
        // The end must fall within 0.15 s of the given time: still flying at 0.25 s and gone by
        // 0.55 s with the wall, 0.75 s and 1.05 s without it.
        _driver.Run(seconds - 0.15f);
        Assert.True(_mark.IsActive);
        _driver.Run(0.3f);
        Assert.False(_mark.IsActive);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_star_vanishes_with_its_room(bool flies)
    {
        if (flies)
            Strike(new Vector3(1, 0, 0));
        _driver.Run(0.1f);
        EventManager.Instance.OnRoomExit.Invoke(new Room(default, RoomType.Stardust, 13, 0, 0));
        Assert.Equal((false, null), (_mark.IsActive, _driver[6, 4].GridEntity));
    }

    [Fact]
    public void At_half_of_his_health_the_golem_begins_to_leap_and_never_lands_on_the_hero()
    {
        EnemyAstraGolem golem = Golem(6, 10);
        _hero.HealthSystem.SetCheatImmortal(true);
        _driver.Run(6);
        bool hasLeapt = false;
        // Looking at every step catches a leap that begins and ends within one Run.
        _driver.Game.StepBegins += () => hasLeapt |= golem.IsVanished;
        _driver.Run(8);
        Assert.False(hasLeapt);
        golem.HealthSystem.SetCurrentHealth(golem.HealthSystem.MaxHp / 2, 0);
        _driver.StepUntil(() => hasLeapt, maxSeconds: 10);
        _driver.StepUntil(() => !golem.IsVanished, maxSeconds: 5);
        // He covers nine cells, and after landing he must hold them all again.
        Assert.Equal(9, Enumerable.Range(0, 13 * 13).Count(cell => _driver[cell % 13, cell / 13].GridEntity == golem));
        Assert.Equal(_hero, _hero.ThisGrid?.GridEntity);
    }

    void Strike(Vector3 way) =>
        _mark.TakeDamage(
            new()
            {
                DamageAmount = 10,
                Attacker = _hero.Object,
                AttackData = _hero.normalAttack,
                IncomingDirection = way,
            }
        );

    EnemyAstraGolem Golem(int x, int y) => _driver.Put<EnemyAstraGolem>("astra-golem", x, y);
}
