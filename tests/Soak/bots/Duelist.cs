using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Fights like a player. A careful one leaves red cells as soon as it has noticed them, and strikes a boss only while
/// he can't surprise it; a careless one only strikes.
/// </summary>
/// <param name="chance">Without it the bot never uses the hero's skill, and waits when it can't reach anybody.</param>
sealed class Duelist(GameDriver driver, WarningWatch watch, bool isCareful, Random? chance = null)
{
    // An ordinary player's, who neither waits for the red nor knows it by heart.
    const double ReactionSeconds = GameDriver.HandSeconds,
        TapSeconds = 0.09,
        PatienceSeconds = 1.5,
        CalmSeconds = 3;

    readonly NearestWay _way = new();
    readonly SkillSense? _skill = chance is null ? null : new(chance);
    Key? _held;
    bool _isWalled,
        _isAiming,
        _hasRested;

    /// <summary>
    /// Whether it strikes although its hero can shoot. It chooses anew whenever it flees, since foes who shoot by turns
    /// would drive it from one place to the other for ever.
    /// </summary>
    bool _comesNear;
    double _until,
        _lastStep,
        _nextBlow;

    /// <summary>Where it goes when there is nobody to fight.</summary>
    public Grid? Goal { get; set; }

    /// <summary>Otherwise it waits for its foe, and only steps aside.</summary>
    public bool Strikes { get; init; } = true;

    /// <summary>
    /// With it the bot strikes as people do, who never wait for the end of a blow: again and again, and never quite
    /// evenly.
    /// </summary>
    public Random? Rhythm { get; init; }

    /// <summary>Whether it pays attention to warnings now: no player does so all the time.</summary>
    public bool IsCareful
    {
        get => isCareful;
        set => isCareful = value;
    }

    /// <summary>Releases its key, because something else controls the hero now.</summary>
    public void LetGo()
    {
        if (_held is { } key)
            driver.KeyUp(key);
        _held = null;
    }

    public void Step()
    {
        double now = driver.Game.Clock.RealTime;
        bool isResting = GameManager.Instance.ActivePlayer is { CurrentState: CharacterState.Idle },
            hadRested = _hasRested;
        _hasRested = isResting;
        // What it has pressed during a blow comes only now. A press in this very step would wait in its turn, and from
        // then on the hero would always be one step behind.
        if (isResting && !hadRested)
            return;
        if (now < _until && !(_isAiming && HasNoticedRed()))
            return;
        if (_held is { } key)
        {
            if (_isAiming && GoesOnShooting(key))
            {
                _until = now + ReactionSeconds;
                return;
            }
            driver.KeyUp(key);
            _held = null;
            // A gate first shows what the hero would leave behind, and ignores presses until that can have been read.
            if (Goal is { } goal && goal.GridCovers.Any(static cover => cover is Portal) && Bot.IsBeside(goal))
                _until = now + Bot.ReadSeconds;
            return;
        }
        if (
            GameManager.Instance.ActivePlayer is { IsDie: false, ThisGrid: { } cell } hero
            && Decide(hero, cell, now) is { } press
        )
        {
            driver.KeyDown(press.Key);
            _held = press.Key;
            _until = now + press.Seconds;
        }
    }

    /// <summary>Whoever is holding his skill when he sees red lets go of it.</summary>
    bool HasNoticedRed() =>
        isCareful && GameManager.Instance.ActivePlayer is { ThisGrid: { } cell } && IsDangerous(cell);

    /// <summary>Whoever shoots goes on for as long as there is somebody to hit.</summary>
    bool GoesOnShooting(Key key) =>
        !HasNoticedRed()
        && GameManager.Instance.ActivePlayer is { IsDie: false, IsHoldChannelActive: true, ThisGrid: { } cell } hero
        && SkillSense.Target(hero, cell, IsSpared) == key;

    /// <summary>The key that it presses next, and for how long; null while it had better wait.</summary>
    (Key Key, double Seconds)? Decide(Player hero, Grid cell, double now)
    {
        if (isCareful && WayOutOfVines() is { } pull)
            return (pull, ReactionSeconds);
        // A careful player decides to flee while his blow still lasts.
        bool mayGoOn =
            hero.CurrentState == CharacterState.Attacking && (Rhythm is not null || isCareful && IsDangerous(cell));
        if (hero.CurrentState != CharacterState.Idle && !mayGoOn)
            return null;
        // A hero who holds his skill right beside a foe is struck meanwhile.
        if (
            _skill is not null
            && !_comesNear
            && !IsDangerous(cell)
            && !IsBesideFoe(cell)
            && _skill.Aim(hero, cell, IsSpared) is { } aim
        )
        {
            _isAiming = true;
            return aim;
        }
        _isAiming = false;
        if ((Choose(hero, cell) ?? Wander(cell, now)) is not { } way)
            return null;
        _lastStep = now;
        return (way, TapSeconds);
    }

    Key? Wander(Grid cell, double now) =>
        chance is null || now < _lastStep + PatienceSeconds
            ? null
            : Search(cell, at => !IsDangerous(at) && chance.Next(6) == 0, mayPassDanger: false);

    static Key? WayOutOfVines()
    {
        foreach (Enemy foe in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            if (foe is EnemyElvenKnight { RequiredDirection: { } asked })
                return GameDriver.KeyOf(asked);
        return null;
    }

    Key? Choose(Player hero, Grid cell)
    {
        if (isCareful)
        {
            if (IsDangerous(cell))
            {
                _comesNear = SkillSense.Shoots(hero) && chance?.Next(2) == 0;
                return NearestWay.Aside(cell, at => !IsDangerous(at))
                    ?? Search(cell, at => !IsDangerous(at) && !at.HasMainObject(), mayPassDanger: true);
            }
            if (IsSomebodyInhaling())
                return IsBehindSpine(cell)
                    ? null
                    : Search(cell, at => IsBehindSpine(at) && !IsDangerous(at), mayPassDanger: true);
            Key? toMark = StrikeOfMark(cell)
                ?? Search(cell, at => !IsDangerous(at) && StrikeOfMark(at) is not null, mayPassDanger: false);
            if (toMark is not null)
                return toMark;
        }
        if (!Strikes)
            return IsBesideFoe(cell) || driver.Game.Clock.RealTime < _lastStep + CalmSeconds
                ? null
                : SearchAroundTraps(cell, IsBesideFoe);
        // Spines are worth striking only when they block the way. So it first looks whether it can reach any other foe.
        _isWalled = false;
        _isWalled = isCareful && !IsBesideFoe(cell) && Search(cell, IsBesideFoe, mayPassDanger: true) is null;
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            if (IsFoe(NearestWay.At(cell, x, y), out Enemy? foe))
                return isCareful && foe is EnemyBoss boss && !IsOpen(boss, cell) || !IsInTime() ? null : key;
        // Who can shoot needn't go to his foe.
        if (
            _skill is not null
            && !_comesNear
            && SkillSense.Shoots(hero)
            && SearchAroundTraps(cell, at => !IsBesideFoe(at) && SkillSense.Target(hero, at, IsSpared) is not null)
                is { } toShoot
        )
            return toShoot;
        return SearchAroundTraps(cell, IsBesideFoe) ?? WayToGoal(cell) ?? StrikeOfWall(cell);
    }

    /// <summary>Whether the next blow is due, by its rhythm.</summary>
    bool IsInTime()
    {
        const double Least = 0.28,
            Most = 0.45;
        double now = driver.Game.Clock.RealTime;
        if (Rhythm is null)
            return true;
        if (now < _nextBlow)
            return false;
        _nextBlow = now + double.Lerp(Least, Most, Rhythm.NextDouble());
        return true;
    }

    bool IsBesideFoe(Grid cell) => NearestWay.Ways.Any(way => IsFoe(NearestWay.At(cell, way.X, way.Y), out _));

    /// <summary>
    /// A careful player ignores a boss who is shielded or guarded, and spines that aren't in the way.
    /// </summary>
    bool IsFoe(Grid? cell, [NotNullWhen(true)] out Enemy? foe) =>
        (foe = cell?.GridEntity as Enemy) is { IsDie: false }
        && !(isCareful && (IsSpared(foe) || foe is EnemyMagraSpine && !_isWalled));

    static bool IsSpared(Enemy foe) =>
        foe is EnemyTheAncientGolem { IsShieldOn: true } or EnemyCalamityHollow { IsGuarded: true };

    /// <summary>The key that strikes a star from that cell into the golem's face; null when none does.</summary>
    static Key? StrikeOfMark(Grid from)
    {
        foreach ((Key key, int x, int y) in NearestWay.Ways)
        {
            if (NearestWay.At(from, x, y)?.GridEntity is not AstraGolemAttackMarker)
                continue;
            for (int far = 2; NearestWay.At(from, x * far, y * far) is { IsWalkable: true, GridEntity: var met }; far++)
                if (met is EnemyBoss)
                    return key;
        }
        return null;
    }

    /// <summary>The key that strikes any star beside the cell. The hero may be walled in by stars.</summary>
    static Key? StrikeOfWall(Grid from)
    {
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            if (NearestWay.At(from, x, y)?.GridEntity is AstraGolemAttackMarker)
                return key;
        return null;
    }

    static bool IsSomebodyInhaling() =>
        GameManager.Instance.CurrentRoom?.SpawnedEnemies.Any(foe =>
            foe is EnemyMagra { IsDie: false, IsInhaling: true }
        ) == true;

    static bool IsBehindSpine(Grid cell) => NearestWay.At(cell, 0, 1)?.GridEntity is EnemyMagraSpine { IsDie: false };

    Key? WayToGoal(Grid cell)
    {
        if (Goal is not { } goal)
            return null;
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            if (NearestWay.At(cell, x, y) == goal)
                return key;
        return SearchAroundTraps(cell, at => NearestWay.Ways.Any(way => NearestWay.At(at, way.X, way.Y) == goal));
    }

    /// <summary>Steps on traps only when there is no other way.</summary>
    Key? SearchAroundTraps(Grid cell, Predicate<Grid> isGoal) =>
        Search(cell, isGoal, mayPassDanger: !isCareful, avoidsTraps: isCareful)
        ?? (isCareful ? Search(cell, isGoal, mayPassDanger: false) : null);

    /// <summary>
    /// Whether the boss has no quick attack ready. A careful player strikes only then, because he can't dodge in the
    /// middle of his own blow.
    /// </summary>
    bool IsOpen(EnemyBoss boss, Grid own)
    {
        const double BlowSeconds = 0.46;
        const float QuickSeconds = 0.5f;
        if (
            boss.CurrentState == CharacterState.Attacking
            || boss is EnemyShadowShark { IsSkill2Recovering: true }
            || boss.ThisGrid is not { } at
        )
            return true;
        foreach (AttackData attack in boss.attacks)
            if (
                attack.warningSeconds is > 0 and < QuickSeconds
                && AttackRange.Reaches(attack.attackRanges, at, own)
                && !boss.AttackSystem.IsExcludedFromPossibleAttack(attack)
                && boss.AttackSystem.GetAttackInstance(attack) is { } known
                && driver.Game.Clock.Time - known.LastAttackTime > attack.cooldown - BlowSeconds
            )
                return false;
        return true;
    }

    bool IsDangerous(Grid cell) => watch.DangerOf(cell.x, cell.y) > ReactionSeconds;

    /// <summary>The first step of the shortest way to a goal.</summary>
    Key? Search(Grid from, Predicate<Grid> isGoal, bool mayPassDanger, bool avoidsTraps = false) =>
        _way.Find(from, isGoal, at =>
            !mayPassDanger && IsDangerous(at)
            || avoidsTraps && at.GridCovers.Any(cover => cover is Trap { IsAlive: true })
        );
}
