/*
 * Tests the traps that shoot, and their projectiles. Stand builds a launcher into the room as part
 * of its grid, while Shoot sends a single pooled arrow without any launcher. Tests then step
 * through time in short stretches on both sides of an expected shot, and compare Flying, the
 * projectiles now in the air, with the hits on the hero. Ticker replaces the shot of an installed
 * trap by a counter, so that its cooldown can be tested alone.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class LauncherTests : IDisposable
{
    readonly TrapRoom _room = new();

    public void Dispose() => _room.Dispose();

    [Fact]
    public void An_arrow_comes_half_a_second_after_the_hero_is_seen_and_hurts_the_first_it_touches()
    {
        Stand("arrow-trap-left", 8, 4);
        _room.Driver.Run(1.45f);
        Assert.Equal(0, Flying<ArrowProjectileByTrap>());
        _room.Driver.Run(0.1f);
        Assert.Equal(1, Flying<ArrowProjectileByTrap>());
        _room.Driver.Run(0.5f);
        Assert.Equal((1, 0), (_room.Hits, Flying<ArrowProjectileByTrap>()));
        // The trap rests for two seconds, and then sees the hero again.
        _room.Driver.Run(1.4f);
        Assert.Equal(0, Flying<ArrowProjectileByTrap>());
        _room.Driver.Run(1.6f);
        Assert.Equal(2, _room.Hits);
        // One row down he is out of the line of the trap at (8, 4), so the count stays at two for
        // longer than the trap rests.
        _room.WalkTo(4, 3);
        _room.Driver.Run(4);
        Assert.Equal(2, _room.Hits);
    }

    [Fact]
    public void Fire_comes_in_its_rhythm_to_all_sides_and_passes_other_launchers()
    {
        Stand("fire-trap", 6, 4);
        Stand("fire-trap", 7, 4);
        _room.Driver.Run(3.45f);
        Assert.Equal(0, Flying<FireballProjectileByTrap>());
        _room.Driver.Run(0.1f);
        // Four from each of the two neighbours. The one that hits the hero is used up, which
        // leaves seven, so none was lost on the launcher beside it.
        Assert.Equal(8, Flying<FireballProjectileByTrap>());
        _room.Driver.StepUntil(() => _room.Hits == 1, maxSeconds: 1);
        Assert.Equal(7, Flying<FireballProjectileByTrap>());
    }

    [Fact]
    public void Shots_vanish_with_the_last_foe()
    {
        Stand("arrow-trap-left", 8, 4);
        Stand("fire-trap", 2, 2);
        _room.Driver.Run(1.2f);
        _room.Foe.HealthSystem.ForceKill();
        _room.Driver.Run(3);
        _room.Room.RegisterSpawnedEnemy(_room.Driver.Put<Enemy>("sparring-foe", 0, 8), countTowardsClear: true);
        _room.Driver.Run(0.55f);
        // The aiming starts afresh with the new foe. Had the 1.2 seconds of the first fight
        // counted, 0.55 more would make 1.75, and the arrow would be out by then, as it takes at
        // most 1.55 in an unbroken fight.
        Assert.Equal(0, Flying<TrapProjectile>());
        _room.Driver.Run(0.2f);
        Assert.Equal(1, Flying<ArrowProjectileByTrap>());
        _room.Room.KillAllEnemies();
        _room.Driver.Step();
        Assert.Equal((0, 0), (Flying<TrapProjectile>(), _room.Hits));
    }

    [Fact]
    public void An_arrow_spares_enemies_breaks_pots_and_goes_back_to_the_pool_once()
    {
        Pot pot = _room.Driver.Put<Pot>("pot", 2, 1);
        Shoot(new(7, 8), Vector3.UnitX);
        Shoot(new(1, 1), Vector3.UnitX);
        // The default way is the zero vector, so this arrow is given no direction.
        Shoot(new(3, 7), default);
        _room.Driver.Run(0.3f);
        Assert.Equal(
            (_room.Foe.HealthSystem.MaxHp, false, 1),
            (_room.Foe.HealthSystem.CurrentHp, pot.IsAlive, Flying<ArrowProjectileByTrap>())
        );
    }

    [Fact]
    public void An_installed_trap_fires_at_once_and_after_each_cooldown()
    {
        Ticker trap = _room.Driver.Put(new Ticker(), 2, 2);
        _room.Driver.Run(0.1f);
        trap.SetActive(true);
        Assert.Equal((1, true), (trap.Shots, trap.BlocksMovement(MovementType.Flying)));
        _room.Driver.Run(1.6f);
        Assert.Equal(2, trap.Shots);
        trap.ForceFire();
        // The shot is forced about 1.4 seconds before it is due. Fire already sees a remaining
        // cooldown of 0, and the full 1.5 is set after it returns.
        Assert.Equal((3, 0, 1.5f), (trap.Shots, trap.LeftAtShot, trap.CooldownRemaining));
        trap.SetActive(false);
        // An inactive trap ignores even a forced shot.
        trap.ForceFire();
        _room.Driver.Run(2);
        Assert.Equal(3, trap.Shots);
    }

    /// <summary>
    /// The copy's position and the cell it is registered on must agree, so both come from the same
    /// x and y.
    /// </summary>
    void Stand(string launcher, int x, int y) =>
        TileResolver.InitializeGridComponents(
            _room.Driver.Content.Get<Template>(launcher).Copy(_room.Room.Object, new(x, y)),
            _room.Driver[x, y],
            _room.Room
        );

    void Shoot(Vector2 from, Vector3 way) =>
        Pool.Get(_room.Driver.Content.Get<Template>("flying-arrow"), from)
            .Get<ArrowProjectileByTrap>()
            .Initialize(way, _room.Room);

    int Flying<T>()
        where T : TrapProjectile => _room.Driver.FindAll<T>().Count;

    sealed class Ticker : InstalledTrap
    {
        public int Shots;
        public float LeftAtShot;

        protected override void Fire()
        {
            // Noted inside the shot, because the cooldown has been set again by the time the
            // caller can look.
            Shots++;
            LeftAtShot = CooldownRemaining;
        }
    }
}
