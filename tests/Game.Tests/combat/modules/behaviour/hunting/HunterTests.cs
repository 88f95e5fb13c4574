/*
 * Flies attacks that choose or change their own target, and checks the way they take, whom they
 * hit and when they end. Each test throws through a ShootingRange, whose Duel supplies the hero, a
 * first enemy at (2, 3) and the list of hits. Tests then step the game by hand, or let TimeOf run
 * an attack to its end and measure how long that took. Place swaps the first enemy for a drawn
 * floor where the way itself matters. Throws and hits add up within a test, so a loop that counts
 * them has to clear the list in between.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Attacks that find their enemy by themselves. All start at the hero, (2, 2).</summary>
public sealed class HunterTests : IDisposable
{
    /// <summary>
    /// A point ten cells to the right of the hero. Most tests aim there although their enemies
    /// stand elsewhere, so a hit shows that the attack steered by itself.
    /// </summary>
    static readonly Vector3 _right = new(12, 2, 0);

    readonly ShootingRange _range = new();

    Duel Duel => _range.Duel;
    GameDriver Ground => Duel.Ground;

    public void Dispose() => _range.Dispose();

    // '#' is a thing in the way, 'E' the enemy, 'B' one that covers two by two cells from there on.
    [Theory]
    [InlineData("straight on", ". . . . .|. . . . .|. . . . E|. . . . .|. . . . .", "32 42", 1)]
    [InlineData("round things", ". . . . .|. . . . .|. . . # E|. . . . .|. . . . .", "23 33 43 42", 1)]
    [InlineData("no way", ". . . . .|. . . # #|. . . # E|. . . # #|. . . . .", "", 0)]
    [InlineData("a large one, on its nearest cell", ". . . . .|. . . B .|. . . . .|. . . . .|. . . . .", "32", 1)]
    public void A_hound_runs_along_the_cells(string what, string floor, string way, int hits)
    {
        // The hound starts at (2, 2). In the third drawing (3, 3), (3, 2) and (3, 1) are blocked
        // and shut off the enemy at (4, 2), so no next cell is expected at all.
        Place(floor);
        ModuleExecutor hound = _range.Throw(
            ShootingRange.Shot(new GridHomingProjectileBehaviorModule(), seconds: 1),
            _right
        );
        string went = "";
        // The step limit ends the loop even if the hound stays active.
        for (int i = 0; i < 130 && hound.IsActive; i++)
        {
            // The next cell stays the same for many steps, so it is noted just when it differs
            // from the last one. Going round the thing at (3, 2) gives "23 33 43 42": up, right,
            // right, down.
            if (hound.gridHomingNextGrid is { } next && !went.EndsWith($"{next.x}{next.y}", StringComparison.Ordinal))
                went += $" {next.x}{next.y}";
            Ground.Game.Step();
        }
        // Leaves a hit at the very end of the run a moment to be counted.
        Ground.Run(0.05f);
        Assert.Equal((what, way, hits), (what, went.Trim(), Duel.Hits.Count));
    }

    [Theory]
    [InlineData(0, 1, true, 2, 1)]
    [InlineData(1, 0, true, 2, 3)]
    [InlineData(1, 0, false, 3, 2)]
    public void Without_an_enemy_a_hound_patrols(int headingX, int headingY, bool isBlocked, int x, int y)
    {
        // An empty drawing still matters, because Place takes the first enemy away.
        Place(". . . . .|. . . . .|. . . . .|. . . . .|. . . . .");
        if (isBlocked)
            Ground.Put(new GridFeature(), 2 + headingX, 2 + headingY);
        // The aim lies nine cells along the heading, so it gives a direction and not a cell to
        // stop at.
        ModuleExecutor hound = _range.Throw(
            ShootingRange.Shot(new GridHomingProjectileBehaviorModule()),
            new(2 + headingX * 9, 2 + headingY * 9, 0)
        );
        // The first cell is chosen by the time of the throw, before any step. A free heading is
        // kept: (1, 0) leads to (3, 2). Blocked to the right it turns up to (2, 3), and blocked
        // upwards it turns back to (2, 1).
        Assert.Equal(Ground[x, y], hound.gridHomingNextGrid);
    }

    [Fact]
    public void Frost_flies_through_the_nearest_enemy_without_being_aimed()
    {
        Duel.AddEnemy(2, 4);
        // The aim is the hero's own cell and gives no direction. Both enemies stand in one line
        // above him, at (2, 3) and (2, 4), so two hits mean that it flew at the nearer one and on
        // through it.
        _range.TimeOf(_range.Throw(ShootingRange.Shot(new HoarfrostBehaviorModule()), new(2, 2, 0)));
        Assert.Equal(2, Duel.Hits.Count);
    }

    [Fact]
    public void All_rays_of_a_prism_arrive_together_and_none_is_left_behind()
    {
        // With the first enemy at (2, 3) there are four, and three rays. The one at (4, 4) is the
        // farthest, about 2.8 cells away against 2 for (0, 2), and goes without.
        foreach ((int x, int y) in new[] { (4, 4), (0, 2), (1, 1) })
            Duel.AddEnemy(x, y);
        Template ray = Duel.Plant("ray", "<Object name=\"Ray\"/>");
        AttackData shot = ShootingRange.Shot(new RainbowPrismShotBehaviorModule { shotEffectPrefab = ray });
        shot.targetingModule = new CasterNearestEnemiesTargetingModule { maxTargets = 3 };
        _range.Throw(shot, _right);
        Ground.Run(0.05f);
        Assert.Equal(3, OutOf(ray));
        // The prism is cut off on its way, and thrown again.
        _range.Thrown[0].DespawnWithoutEndEffects();
        // Rays are pooled objects of their own, so cutting off the prism has to give them back as
        // well.
        Assert.Equal(0, OutOf(ray));
        _range.Throw(shot, _right);
        Ground.Run(0.09f);
        // Nothing has landed after 0.09 s and all three have after 0.14 s, though their ways
        // differ in length. The empty list also shows that the rays of the first prism did no
        // harm.
        Assert.Empty(Duel.Hits);
        Ground.Run(0.05f);
        // Sorted by cell, so the order in which the rays were counted does not matter.
        Assert.Equal(
            [(0, 2), (1, 1), (2, 3)],
            Duel.Hits.Select(hit =>
                    ((int)MathF.Round(hit.Target.Object.Position.X), (int)MathF.Round(hit.Target.Object.Position.Y))
                )
                .Order()
        );
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void An_ego_sword_tells_where_it_landed(bool isAlone, int hits)
    {
        var owner = new SwordOwner();
        if (isAlone)
            Duel.Enemy.HealthSystem.ForceKill();
        // Repeated with the same owner, so that a sword thrown later has to report as well as the
        // first.
        for (int i = 0; i < 5; i++)
        {
            ModuleExecutor sword = _range.Throw(
                ShootingRange.Shot(new EgoSwordBehaviorModule(), seconds: 9, speed: 10),
                _right,
                Duel.Enemy.Object
            );
            // The owner is set after the throw but before any step, since TimeOf runs the flight
            // to its end and the report comes on the way.
            sword.behaviorOwner = owner;
            Assert.InRange(_range.TimeOf(sword), 0, 2);
            Ground.Run(0.05f);
            // With the enemy dead the sword still reports its end, with null for the one it hit.
            Assert.Equal((hits, isAlone ? null : Duel.Enemy), (Duel.Hits.Count, owner.Landed[0]));
            Duel.Hits.Clear();
            owner.Landed.Clear();
        }
    }

    [Fact]
    public void An_ego_sword_flies_on_as_long_as_there_is_an_enemy()
    {
        Duel.AddEnemy(4, 2);
        Duel.AddEnemy(0, 4);
        ModuleExecutor sword = _range.Throw(
            ShootingRange.Shot(new EgoSwordBehaviorModule(), seconds: 9, speed: 1),
            _right,
            Duel.Enemy.Object
        );
        // Three enemies are there, counting the first. Each time the present target is killed, one
        // step is enough to find another, and after the third the sword ends long before its 9 s
        // are over.
        for (int fallen = 0; fallen < 3; fallen++)
        {
            Assert.True(sword.IsActive);
            sword.targetTransform.Now.Get<Enemy>().HealthSystem.ForceKill();
            Ground.Game.Step();
        }
        Assert.False(sword.IsActive);
    }

    [Fact]
    public void An_ego_sword_that_waits_turns_after_its_enemy()
    {
        ModuleExecutor sword = _range.Throw(
            ShootingRange.Shot(new EgoSwordBehaviorModule { launchDelay = 1 }),
            _right,
            Duel.Enemy.Object
        );
        Vector3 before = sword.direction;
        Duel.Enemy.Object.Position = new(2, 1);
        Ground.Game.Step();
        // The enemy jumps from above the hero to below him. A dot product of -1 means that the
        // direction has turned right round while the sword still waits.
        Assert.Equal(-1, Vector3.Dot(before, sword.direction), 0.01f);
    }

    [Fact]
    public void The_charmed_are_left_for_the_next_enemy()
    {
        Enemy charmed = Duel.AddEnemy(3, 2),
            next = Duel.AddEnemy(4, 2);
        // Slow speed and a long delay keep both from reaching or shutting on anybody, so just
        // their choice of target is seen.
        BaseBehaviorModule[] hunters =
        [
            new BeehiveBehaviorModule(),
            new SoulPrisonBehaviorModule { colliderActivationDelay = 9 },
        ];
        foreach (BaseBehaviorModule hunter in hunters)
            _range.Throw(ShootingRange.Shot(hunter, speed: 0.1f), _right, Duel.Enemy.Object);
        // The two nearest, at (2, 3) and (3, 2), change sides after the throw. The hunters have to
        // drop a living target and pass over its neighbour for the one at (4, 2).
        charmed.HealthSystem.ChangeFaction(Faction.Neutral);
        Duel.Enemy.HealthSystem.ChangeFaction(Faction.Neutral);
        Ground.Run(0.3f);
        Assert.All(_range.Thrown, hunter => Assert.Equal(next.Object, hunter.targetTransform.Now));
    }

    [Fact]
    public void A_prism_sends_no_ray_at_the_charmed()
    {
        // The one enemy there is gets charmed before the throw, so there is nobody left for a ray.
        Duel.Enemy.HealthSystem.ChangeFaction(Faction.Neutral);
        _range.Throw(ShootingRange.Shot(new RainbowPrismShotBehaviorModule()), _right);
        Ground.Run(0.2f);
        Assert.Empty(Duel.Hits);
    }

    [Theory]
    [InlineData(0.15f, 0.1f, 0)]
    [InlineData(0.15f, 0.2f, 1)]
    [InlineData(0, 0.1f, 1)]
    public void A_soul_prison_needs_its_moment_before_it_shuts(float delay, float seconds, int hits)
    {
        // The enemy is within reach from the start, so the delay alone decides: with 0.15 s there
        // is no hit after 0.1 s, but one after 0.2 s.
        Duel.Enemy.Object.Position = new(2.1f, 2);
        var prison = new SoulPrisonBehaviorModule { colliderActivationDelay = delay };
        _range.Throw(ShootingRange.Shot(prison, speed: 0.1f), _right, Duel.Enemy.Object);
        Ground.Run(seconds);
        Assert.Equal(hits, Duel.Hits.Count);
    }

    [Fact]
    public void A_soul_prison_goes_on_to_the_next_and_hovers_when_there_is_none()
    {
        // The long delay below keeps the prison from shutting, so it changes targets without a
        // hit.
        Enemy next = Duel.AddEnemy(4, 2);
        ModuleExecutor prison = _range.Throw(
            ShootingRange.Shot(new SoulPrisonBehaviorModule { colliderActivationDelay = 9 }, speed: 1),
            _right,
            Duel.Enemy.Object
        );
        Duel.Enemy.HealthSystem.ForceKill();
        Ground.Game.Step();
        Assert.Equal(next.Object, prison.targetTransform.Now);
        next.HealthSystem.ForceKill();
        Ground.Run(0.1f);
        Vector2 place = prison.Object.Position;
        // Having nobody to hunt does not end the prison. It lives on for about 0.9 s, and its
        // place stays the same meanwhile.
        Assert.InRange(_range.TimeOf(prison), 0.85f, 0.95f);
        Assert.Equal(place, prison.Object.Position);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_spirit_hits_the_one_for_whom_it_was_meant_or_nobody(bool dies, int hits)
    {
        // The first enemy stands at (2, 3), right between the hero and the one who is meant, and
        // has to come away with full health.
        Enemy meant = Duel.AddEnemy(2, 4);
        ModuleExecutor spirit = _range.Throw(
            ShootingRange.Shot(new SpiritProjectileBehaviorModule()),
            _right,
            meant.Object
        );
        Ground.Run(0.2f);
        if (dies)
            meant.HealthSystem.ForceKill();
        // If the target falls on the way, the spirit ends almost at once and does not look for
        // another.
        Assert.InRange(_range.TimeOf(spirit), 0, dies ? 0.02f : 0.4f);
        Assert.Equal((hits, Duel.FullHealth), (Duel.Hits.Count(hit => hit.Target == meant), Duel.Enemy.CurrentHp));
        Assert.Equal(hits, Duel.Hits.Count);
    }

    /// <summary>Puts things and enemies on the floor as they are drawn, the upper row first.</summary>
    void Place(string floor)
    {
        // The cell has to be given up as well, or the enemy would still block it in the drawing
        // after being switched off.
        Duel.Enemy.GridClear();
        Duel.Enemy.Object.IsOn = false;
        string[] rows = floor.Split('|');
        for (int y = 0; y < rows.Length; y++)
        for (int x = 0; x < rows[y].Split(' ').Length; x++)
            switch (rows[rows.Length - 1 - y].Split(' ')[x])
            {
                case "#":
                    Ground.Put(new GridFeature(), x, y);
                    break;
                case "E":
                    Duel.AddEnemy(x, y);
                    break;
                case "B":
                    var large = new Enemy { data = Fighters.Body(maxHp: 1000) };
                    // The size is set before the enemy is placed, since it decides which cells are
                    // taken. A 'B' at (3, 3) reaches to (4, 4).
                    large.data.gridSize = new(2, 2);
                    Duel.AddEnemy(x, y, large);
                    break;
            }
    }

    /// <summary>
    /// Counts what has been taken from the pool for this template and not given back, summed in
    /// case the pool knows it more than once.
    /// </summary>
    int OutOf(Template template) =>
        Ground.Game.Pool.Templates.Where(known => known.Template == template).Sum(known => known.Outstanding);

    sealed class SwordOwner : IEgoSwordOwner
    {
        public List<Enemy?> Landed { get; } = [];

        /// <summary>
        /// Null is kept too, so a report without an enemy can be told from no report at all.
        /// </summary>
        public void NotifyProjectileEnemyHit(ModuleExecutor module, Vector3 hitPosition, Enemy? hitEnemy) =>
            Landed.Add(hitEnemy);
    }
}
