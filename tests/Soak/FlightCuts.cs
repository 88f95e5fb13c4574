/*
 * Throws eight weapons a round at up to four foes, may cut something away while they fly, and
 * checks that the game comes back to where it was. Round compares the pool's count of objects in
 * play before and after, Note looks for a second hit by the same wave, and the private Run moves
 * sound and game on and checks the caster's attack once nothing flies. Each check has its own
 * Findings, and one entry in any of them fails the trial. _flying is filled by a handler that
 * BringCaster attaches, so it has to run before the first throw.
 */
using System.Numerics;
using Engine;

/// <summary>
/// Throws weapons and takes away their target, their caster or their room at any moment, or lets their time run out.
/// Nothing may be left of them: no carrier, no effect, no bonus. And nobody may be hit twice by one throw.
/// </summary>
sealed class FlightCuts : IDisposable
{
    const int Side = 9,
        AtOnce = 8,
        MostSecondsToEnd = 12;

    readonly SoundMixer _sound = new(isSilent: true);
    readonly SeededChance _chance;
    readonly GameDriver _driver;
    readonly AttackData[] _weapons;
    /// <summary>
    /// Attack, wave and struck target together. A foe may be hit again by another weapon or a later
    /// wave, but a trio that is already in the set is a doubled hit. Emptied each round.
    /// </summary>
    readonly HashSet<(AttackData, int, Ref<GridEntity>)> _hits = [];
    readonly List<Ref<ModuleExecutor>> _flying = [];
    readonly Findings _left = new(),
        _doubled = new(),
        _bonuses = new();
    Player _caster;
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
        GameManager.Instance.CurrentRoom = new SceneObject("Room").Add<RoomController>();
        // This warrior isn't _caster, so RemoveCaster leaves him standing. He has cell 0, 0, and
        // foes are placed from 1 upwards.
        _driver.Put<Player>("warrior", 0, 0).HealthSystem.SetCheatImmortal(true);
        BringCaster();
    }

    [Trial(
        "--flight-cuts",
        "throws weapons, takes away their target, caster or room at any moment, and looks what is left"
    )]
    public static int Run(int flights = 200, int seed = 1)
    {
        using var cuts = new FlightCuts(seed);
        // Whole rounds only: 200 flights are 25 rounds of eight, and 201 would become 208.
        while (cuts._thrown < flights)
            cuts.Round();
        Trials.Tell(
            new
            {
                flights = cuts._thrown,
                hits = cuts._hitCount,
                cutTargets = cuts._cutTargets,
                cutCasters = cuts._cutCasters,
                cutRooms = cuts._cutRooms,
                leftBehind = cuts._left.Count,
                bonusesLeft = cuts._bonuses.Count,
                hitTwice = cuts._doubled.Count,
            }
        );
        return cuts._left.Count + cuts._doubled.Count + cuts._bonuses.Count == 0 ? 0 : 1;
    }

    public void Dispose() => _driver.Dispose();

    void Round()
    {
        // Taken before the foes are brought, so they too must be gone again for the count to
        // match.
        int before = _driver.Game.Pool.Outstanding;
        var foes = new List<Enemy>();
        for (int i = 0; i < 4; i++)
            if (_driver[_chance.Next(1, Side), _chance.Next(1, Side)] is var cell && !cell.HasMainObject())
                foes.Add(Bring(cell));
        _hits.Clear();
        _flying.Clear();
        for (int i = 0; i < AtOnce; i++)
            Throw(foes);
        Run(_chance.Between(0, 1.5f));
        Cut(foes);
        Run(_chance.Between(0, 2));
        // Weapons that last for ever are put away by whoever made them.
        foreach (Ref<ModuleExecutor> one in _flying)
            if (one.Now is { IsActive: true, duration: > 100 } lasting)
                lasting.DespawnWithoutEndEffects();
        foreach (Enemy foe in foes)
            PutAway(foe);
        double end = _driver.Game.Clock.Time + MostSecondsToEnd;
        while (_driver.Game.Pool.Outstanding > before && _driver.Game.Clock.Time < end)
            Run(0.05f);
        // Equal, not just low enough: a count that has sunk below the start is reported too.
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

    /// <summary>Takes away some foes, the caster or the room, or nothing.</summary>
    void Cut(List<Enemy> foes)
    {
        // A draw of 3, or of 0 without foes, matches no case: then the weapons fly on undisturbed.
        switch (_chance.Next(0, 4))
        {
            case 0 when foes.Count > 0:
                _cutTargets++;
                foreach (Enemy foe in foes.ToArray())
                    if (_chance.Next(0, 2) == 0)
                        PutAway(foe);
                break;
            case 1:
                _cutCasters++;
                // The old caster leaves cell 4, 4 before the new one is put there. Weapons that he
                // threw stay in _flying and are still watched.
                RemoveCaster();
                BringCaster();
                break;
            case 2:
                _cutRooms++;
                // A room that is left gives back whatever still flies in it.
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
        // About one throw in five, and each throw in a round without foes, goes at a random point
        // instead of a foe.
        Enemy? target = foes.Count > 0 && _chance.Next(0, 5) > 0 ? _chance.Pick(foes) : null;
        Vector3 aim = target is null
            ? new(_chance.Next(0, Side), _chance.Next(0, Side), 0)
            : new(target.Object.Position, 0);
        // This is one use of the attack, so all its hits belong to one wave.
        _caster.AttackSystem.GenerateAttack(
            weapon,
            _caster,
            targetingResult: target is null ? new([aim]) : new([(GridEntity)target])
        );
    }

    Enemy Bring(Grid cell)
    {
        Enemy foe = _driver.Put<Enemy>("ghoul", cell.x, cell.y);
        foe.SetAIEnabled(false);
        foe.AttributeSystem.SetBaseStat(StatType.Hp, 100_000);
        foe.AttributeSystem.ForceRecalculate();
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: false);
        return foe;
    }

    static void PutAway(Enemy foe)
    {
        // Foes taken by Cut stay in the round's list and come here again, so one who is gone
        // already has to be passed over.
        if (foe is not { IsAlive: true, Object.IsActive: true, IsDie: false })
            return;
        foe.GridClear();
        Pool.Return(foe.Object);
    }

    void BringCaster()
    {
        _caster = _driver.Put<Player>("warrior", 4, 4);
        _caster.HealthSystem.SetCheatImmortal(true);
        AttackSystem attacks = _caster.AttackSystem;
        foreach (AttackData weapon in _weapons)
        {
            // Waves of an attack that nobody has registered would all have the same number.
            attacks.RegisterAttack(AttackType.Event, weapon);
            attacks.RegisterAttack(
                AttackType.Event,
                (weapon.behaviorModule as MovingAttackBehaviorModule)?.tickAttackData
            );
        }
        attacks.OnModuleSpawned += (_, one) => _flying.Add(one);
        attacks.onAttackHit += (_, hit) => Note(hit);
        // Read while the new caster has thrown nothing, so it is the figure without bonuses that
        // Run compares with.
        _plainAttack = _caster.AttackDamage;
    }

    void RemoveCaster()
    {
        GameManager.AllPlayers.Remove(_caster);
        _caster.GridClear();
        _caster.Object.Destroy();
    }

    void Note(DamageInfo hit)
    {
        _hitCount++;
        // Hits without a wave number, or without damage to health, count in _hitCount only.
        if (
            hit is { HitWaveSerial: >= 1, DamageToHealth: > 0, AttackData: { } attack, Target: { } struck }
            && !_hits.Add((attack, hit.HitWaveSerial, new(struck)))
        )
            _doubled.Add($"{attack.Name} has hit {struck} twice");
    }

    /// <summary>
    /// Give it a float: Run(2) with a plain int would choose the static trial above.
    /// </summary>
    void Run(float seconds)
    {
        _sound.Step(seconds);
        _driver.Run(seconds);
        // While a weapon flies, a raised attack may be right, so it is compared only when none
        // does. A bonus that stays is noted on each call, so the count tells sightings, not
        // separate bonuses.
        if (_flying.TrueForAll(static one => one.Now is not { IsActive: true }) && _caster.AttackDamage != _plainAttack)
            _bonuses.Add($"the caster strikes with {_caster.AttackDamage}, and should with {_plainAttack}");
    }
}
