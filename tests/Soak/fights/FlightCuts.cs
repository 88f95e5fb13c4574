/*
 * Plays rounds in a single game that lasts for the whole trial. Each round puts up some foes,
 * throws eight weapons, lets them fly for a random time, and may then cut off foes, caster or
 * room. Afterwards it clears up and waits until the pool has as many objects in use as before the
 * round. Events of the caster's attack system fill the lists of flying modules and of hits, which
 * start empty in each round. Three lists of findings gather what stayed, what hit twice and which
 * bonus remained, and the trial passes only if they are empty and each kind of cut was tried often
 * enough.
 */
using System.Numerics;
using Engine;

/// <summary>
/// Throws weapons and takes away their target, their caster or their room at any moment, or lets their time run out.
/// Nothing of them may stay: no projectile, no effect, no bonus. And no throw may hit the same target twice.
/// </summary>
sealed class FlightCuts : IDisposable
{
    const int Side = 9,
        AtOnce = 8,
        MostSecondsToEnd = 12,
        FlightsForEachCut = 200;

    /// <summary>
    /// The trial makes this mixer itself, so Play has to step it along with the game.
    /// </summary>
    readonly SoundMixer _sound = new(isSilent: true);
    readonly SeededChance _chance;
    readonly GameDriver _driver;
    readonly AttackData[] _weapons;
    /// <summary>
    /// A hit is known by its attack, its wave and its target. The same weapon may strike a target
    /// again in another wave.
    /// </summary>
    readonly HashSet<(AttackData, int, Ref<GridEntity>)> _hits = [];
    /// <summary>
    /// Modules go back to the pool while this list still names them, so each use asks Now again
    /// instead of keeping the module.
    /// </summary>
    readonly List<Ref<ModuleExecutor>> _flying = [];
    readonly Findings _left = new(),
        _doubled = new(),
        _bonuses = new();
    Player _caster;
    /// <summary>
    /// The attack damage of the present caster before he has thrown anything. Play compares with
    /// it, so it's read anew for each caster.
    /// </summary>
    float _plainAttack;
    int _thrown,
        _cutTargets,
        _cutCasters,
        _cutRooms,
        _hitCount;

    FlightCuts(int seed)
    {
        _chance = new(seed);
        _driver = GameDriver.Start("ground", sound: _sound).LayFloor(Side, Side);
        _weapons = _driver.Content.Get<Template>("scene-weapons").Get<PlaygroundWeapons>().weapons;
        // Bring registers foes with the current room, so there has to be one before the first
        // round.
        GameManager.Instance.CurrentRoom = new SceneObject("Room").Add<RoomController>();
        // This hero stays in his corner for the whole trial, so a player is left while the caster
        // is taken away. Foes only get columns and rows from 1 on, and never his cell.
        _driver.Put<Player>("warrior", 0, 0).HealthSystem.SetCheatImmortal(true);
        BringCaster();
    }

    [Trial(
        "--flight-cuts",
        "throws weapons, takes away their target, caster or room at any moment, and checks that nothing is left"
    )]
    public static int Run(int flights = 200, int seed = 1)
    {
        using var cuts = new FlightCuts(seed);
        // Only whole rounds are played, so the number of throws is rounded up to a multiple of
        // eight: 10 flights become 16.
        while (cuts._thrown < flights)
            cuts.Round();
        return cuts.Tell() ? 0 : 1;
    }

    public void Dispose() => _driver.Dispose();

    /// <returns>Whether all was as it should be.</returns>
    bool Tell()
    {
        // Each kind of cut comes about once in 32 throws, so far fewer mean that something isn't tried any more.
        bool isTried = Math.Min(_cutTargets, Math.Min(_cutCasters, _cutRooms)) >= _thrown / FlightsForEachCut;
        // With 200 throws the bound is 200 / 200 = 1, so each kind of cut must have happened at
        // least once. Below 200 it is 0, and short runs pass this check.
        if (!isTried)
            Console.Error.WriteLine("targets, casters or rooms were hardly ever taken away while weapons were flying");
        Trials.Tell(
            new
            {
                flights = _thrown,
                hits = _hitCount,
                cutTargets = _cutTargets,
                cutCasters = _cutCasters,
                cutRooms = _cutRooms,
                leftBehind = _left.Count,
                bonusesLeft = _bonuses.Count,
                hitTwice = _doubled.Count,
            }
        );
        return isTried && _left.Count + _doubled.Count + _bonuses.Count == 0;
    }

    void Round()
    {
        // Taken before the foes appear, so they have to be put away again before the count can
        // return to this value.
        int before = _driver.Game.Pool.Outstanding;
        var foes = new List<Enemy>();
        // A cell that is already taken is skipped, so a round may have fewer than four foes, or
        // none.
        for (int i = 0; i < 4; i++)
            if (_driver[_chance.Next(1, Side), _chance.Next(1, Side)] is var cell && !cell.HasMainObject())
                foes.Add(Bring(cell));
        _hits.Clear();
        _flying.Clear();
        for (int i = 0; i < AtOnce; i++)
            Throw(foes);
        Play(_chance.Between(0, 1.5f));
        Cut(foes);
        Play(_chance.Between(0, 2));
        // Weapons without an end are removed by whoever has made them, so the trial does it here.
        foreach (Ref<ModuleExecutor> one in _flying)
            if (one.Now is { IsActive: true, duration: > 100 } lasting)
                lasting.DespawnWithoutEndEffects();
        // Foes that Cut has already taken are still in the list. PutAway passes over them.
        foreach (Enemy foe in foes)
            PutAway(foe);
        // What remains may run out by itself for up to 12 seconds of game time. The loop looks
        // every 0.05 s, so most of that wait is spared when the pool is soon even.
        double end = _driver.Game.Clock.Time + MostSecondsToEnd;
        while (_driver.Game.Pool.Outstanding > before && _driver.Game.Clock.Time < end)
            Play(0.05f);
        // Both must hold: the count is exactly what it was, and no module of this round is active.
        // A count below the former one is reported too.
        if (_driver.Game.Pool.Outstanding == before && !_flying.Any(one => one.Now is { IsActive: true }))
            return;
        _left.Add(
            "still in play: "
                + string.Join(
                    ", ",
                    _driver
                        .Game.Pool.Templates.Where(kind => kind.Outstanding > 0)
                        .Select(kind => $"{kind.Template.Name} {kind.Outstanding}")
                )
        );
    }

    /// <summary>Takes away some foes, the caster or the room, or nothing, while weapons fly.</summary>
    void Cut(List<Enemy> foes)
    {
        // A cut while nothing flies would test nothing, so it's neither done nor counted.
        if (!_flying.Exists(static one => one.Now is { IsActive: true }))
            return;
        // The numbers are 0 to 3, and 3 has no case, so about one round in four goes on
        // undisturbed.
        switch (_chance.Next(0, 4))
        {
            case 0:
                // Each foe goes with a chance of one half. If the draw spares all of them, no cut
                // is counted.
                List<Enemy> gone = foes.FindAll(_ => _chance.Next(0, 2) == 0);
                gone.ForEach(PutAway);
                if (gone.Count > 0)
                    _cutTargets++;
                break;
            case 1:
                // A new caster comes at once, because Play and the next throws need one. What the
                // old one has thrown is still flying then.
                _cutCasters++;
                RemoveCaster();
                BringCaster();
                break;
            case 2:
                _cutRooms++;
                // When the hero leaves a room, it returns everything that still flies in it to the pool.
                foreach (Ref<ModuleExecutor> one in _flying)
                    if (one.Now is { IsActive: true } flying)
                        Pool.Return(flying.Object);
                break;
        }
    }

    void Throw(List<Enemy> foes)
    {
        _thrown++;
        AttackData weapon = _chance.Pick(_weapons);
        // Four throws in five aim at a foe, if there is one. The others go to any cell of the
        // floor, even an empty one.
        Enemy? target = foes.Count > 0 && _chance.Next(0, 5) > 0 ? _chance.Pick(foes) : null;
        Vector3 aim = target is null
            ? new(_chance.Next(0, Side), _chance.Next(0, Side), 0)
            : new(target.Object.Position, 0);
        // This is a single attack, so all its hits belong to one wave.
        _caster.AttackSystem.GenerateAttack(
            weapon,
            _caster,
            targetingResult: target is null ? new([aim]) : new([(GridEntity)target])
        );
    }

    /// <summary>
    /// The foe neither moves nor strikes by itself, and has so much health that it outlasts many
    /// hits. Otherwise it could die before Cut takes it away.
    /// </summary>
    Enemy Bring(Grid cell)
    {
        Enemy foe = _driver.Put<Enemy>("ghoul", cell.x, cell.y);
        foe.SetAIEnabled(false);
        foe.AttributeSystem.SetBaseStat(StatType.Hp, 100_000);
        foe.AttributeSystem.ForceRecalculate();
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: false);
        return foe;
    }

    /// <summary>
    /// Whoever is dead, dying or already returned is left alone, so no foe goes back to the pool
    /// twice. The cell is freed before the return, while the foe still stands on it.
    /// </summary>
    static void PutAway(Enemy foe)
    {
        if (foe is not { IsAlive: true, Object.IsActive: true, IsDie: false })
            return;
        foe.GridClear();
        Pool.Return(foe.Object);
    }

    /// <summary>
    /// Used at the start and after each cut of the caster. Registrations and event handlers belong
    /// to his attack system, so a new caster needs all of them again.
    /// </summary>
    void BringCaster()
    {
        _caster = _driver.Put<Player>("warrior", 4, 4);
        _caster.HealthSystem.SetCheatImmortal(true);
        AttackSystem attacks = _caster.AttackSystem;
        foreach (AttackData weapon in _weapons)
        {
            // Without being registered, all waves of an attack would have the same number.
            attacks.RegisterAttack(AttackType.Event, weapon);
            // The ticks of a moving weapon strike with attack data of their own, which is
            // registered as well. For other behaviours this argument is null.
            attacks.RegisterAttack(
                AttackType.Event,
                (weapon.behaviorModule as MovingAttackBehaviorModule)?.tickAttackData
            );
        }
        attacks.OnModuleSpawned += (_, one) => _flying.Add(one);
        attacks.onAttackHit += (_, hit) => Note(hit);
        _plainAttack = _caster.AttackDamage;
    }

    /// <summary>
    /// The caster is destroyed rather than returned to the pool, and leaves the list of players and
    /// the grid first.
    /// </summary>
    void RemoveCaster()
    {
        GameManager.AllPlayers.Remove(_caster);
        _caster.GridClear();
        _caster.Object.Destroy();
    }

    /// <summary>
    /// Counts each hit, but looks for doubles only among those that cost health and have a wave
    /// number from 1 on. If wave 3 of an attack strikes the same foe twice, the second Add returns
    /// false and is noted; a hit in wave 4 has a new key.
    /// </summary>
    void Note(DamageInfo hit)
    {
        _hitCount++;
        if (
            hit is { HitWaveSerial: >= 1, DamageToHealth: > 0, AttackData: { } attack, Target: { } struck }
            && !_hits.Add((attack, hit.HitWaveSerial, new(struck)))
        )
            _doubled.Add($"{attack.Name} has hit {struck} twice");
    }

    void Play(float seconds)
    {
        _sound.Step(seconds);
        _driver.Run(seconds);
        // A bonus may last as long as something flies, so the damage is compared only when no
        // module of the round is active.
        if (_flying.TrueForAll(static one => one.Now is not { IsActive: true }) && _caster.AttackDamage != _plainAttack)
            _bonuses.Add($"the caster strikes with {_caster.AttackDamage}, and should with {_plainAttack}");
    }
}
