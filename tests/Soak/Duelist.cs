using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Fights as a player does. A careful one leaves red cells as soon as it has seen them and strikes only while a boss
/// can't surprise it; a careless one only strikes.
/// </summary>
/// <param name="chance">Left out, it never uses the hero's skill, and waits for whom it can't reach.</param>
sealed class Duelist(GameDriver driver, WarningWatch watch, bool isCareful, Random? chance = null)
{
    const double ReactionSeconds = 0.2,
        TapSeconds = 0.03,
        PatienceSeconds = 1.5;

    readonly NearestWay _way = new();
    readonly SkillSense? _skill = chance is null ? null : new(chance);
    Key? _held;
    bool _isWalled;
    double _until,
        _lastStep;

    /// <summary>Where it goes when there is nobody to fight.</summary>
    public Grid? Goal { get; set; }

    /// <summary>Whether it minds warnings just now: nobody looks everywhere all the time.</summary>
    public bool IsCareful
    {
        get => isCareful;
        set => isCareful = value;
    }

    /// <summary>Lifts its key, since somebody else leads the hero now, or nobody does.</summary>
    public void LetGo()
    {
        if (_held is { } key)
            driver.KeyUp(key);
        _held = null;
    }

    public void Step()
    {
        double now = driver.Game.Clock.RealTime;
        if (now < _until)
            return;
        if (_held is { } key)
        {
            driver.KeyUp(key);
            _held = null;
            // A gate lets nobody out who hasn't read what he leaves behind.
            if (Goal is { } goal && goal.GridCovers.Any(static cover => cover is Portal) && Bot.IsBeside(goal))
                _until = now + Bot.ReadSeconds;
            return;
        }
        if (GameManager.Instance.ActivePlayer is not { IsDie: false, ThisGrid: { } cell } hero)
            return;
        if (isCareful && WayOutOfVines() is { } pull)
        {
            Hold(pull, now + ReactionSeconds);
            return;
        }
        // Somebody careful decides to flee while his blow still lasts.
        if (
            hero.CurrentState != CharacterState.Idle
            && !(isCareful && hero.CurrentState == CharacterState.Attacking && IsDangerous(cell))
        )
            return;
        // Whoever holds his skill beside a foe is struck meanwhile.
        if (
            _skill is not null
            && !IsDangerous(cell)
            && !IsBesideFoe(cell)
            && _skill.Aim(hero, cell, IsSpared) is { } aim
        )
        {
            Hold(aim.Key, now + aim.Seconds);
            return;
        }
        if ((Choose(cell) ?? Wander(cell, now)) is not { } way)
            return;
        Hold(way, now + TapSeconds);
        _lastStep = now;
    }

    void Hold(Key key, double until)
    {
        driver.KeyDown(key);
        _held = key;
        _until = until;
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

    Key? Choose(Grid cell)
    {
        if (isCareful)
        {
            if (IsDangerous(cell))
                return Search(cell, at => !IsDangerous(at) && !at.HasMainObject(), mayPassDanger: true);
            if (IsSomebodyInhaling())
                return IsBehindSpine(cell)
                    ? null
                    : Search(cell, at => IsBehindSpine(at) && !IsDangerous(at), mayPassDanger: true);
            Key? toMark = StrikeOfMark(cell)
                ?? Search(cell, at => !IsDangerous(at) && StrikeOfMark(at) is not null, mayPassDanger: false);
            if (toMark is not null)
                return toMark;
        }
        // Spines only have to fall where they are in the way: whether anybody else can be reached is asked without
        // them.
        _isWalled = false;
        _isWalled = isCareful && !IsBesideFoe(cell) && Search(cell, IsBesideFoe, mayPassDanger: true) is null;
        foreach ((Key key, int x, int y) in NearestWay.Ways)
            if (IsFoe(NearestWay.At(cell, x, y), out Enemy? foe))
                return isCareful && foe is EnemyBoss boss && !IsOpen(boss, cell) ? null : key;
        return SearchAroundTraps(cell, IsBesideFoe) ?? WayToGoal(cell) ?? StrikeOfWall(cell);
    }

    bool IsBesideFoe(Grid cell) => NearestWay.Ways.Any(way => IsFoe(NearestWay.At(cell, way.X, way.Y), out _));

    /// <summary>Somebody careful leaves out a boss whom others guard, and what only stands there.</summary>
    bool IsFoe(Grid? cell, [NotNullWhen(true)] out Enemy? foe) =>
        (foe = cell?.GridEntity as Enemy) is { IsDie: false }
        && !(isCareful && (IsSpared(foe) || foe is EnemyMagraSpine && !_isWalled));

    static bool IsSpared(Enemy foe) =>
        foe is EnemyTheAncientGolem { IsShieldOn: true } or EnemyCalamityHollow { IsGuarded: true };

    /// <summary>The key that strikes a star from there into the golem's face; null when none does.</summary>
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

    /// <summary>The key that strikes any star beside the cell: stars may shut the hero in.</summary>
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

    /// <summary>Goes over traps only where there is no other way.</summary>
    Key? SearchAroundTraps(Grid cell, Predicate<Grid> isGoal) =>
        Search(cell, isGoal, mayPassDanger: !isCareful, avoidsTraps: isCareful)
        ?? (isCareful ? Search(cell, isGoal, mayPassDanger: false) : null);

    /// <summary>
    /// Whether the boss has no quick blow ready. Only then somebody careful strikes, since in the middle of his own
    /// blow he can't get out of the way.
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

    /// <summary>The first step of the shortest way to such a cell.</summary>
    Key? Search(Grid from, Predicate<Grid> isGoal, bool mayPassDanger, bool avoidsTraps = false) =>
        _way.Find(from, isGoal, at =>
            !mayPassDanger && IsDangerous(at)
            || avoidsTraps && at.GridCovers.Any(cover => cover is Trap { IsAlive: true })
        );
}
