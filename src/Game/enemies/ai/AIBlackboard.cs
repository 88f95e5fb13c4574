using Engine;

/// <summary>
/// What an enemy knows. It refers to others by Ref, since they may be dead by now, or back from the pool as somebody
/// else.
/// </summary>
public class AIBlackboard : Component
{
    Ref<Character> _nearEnemy,
        _lastSeenEnemy,
        _aggroTarget;

    /// <summary>The nearest opponent that it sees.</summary>
    public Character? nearEenmyCharacter
    {
        get => _nearEnemy.Now;
        set => _nearEnemy = value;
    }

    public Character? lastSeenEnemyCharacter => _lastSeenEnemy.Now;
    public Grid? lastSeenEnemyGrid { get; private set; }

    /// <summary>The last opponent who has hurt this enemy.</summary>
    public Character? aggroTarget => _aggroTarget.Now;

    /// <summary>The enemy makes no decisions while an action runs.</summary>
    public bool isActionInProgress { get; set; }

    /// <summary>The cell from which it disappeared.</summary>
    public Grid? disappearGrid { get; set; }

    /// <summary>The attack that it has decided to use next.</summary>
    public AttackData? possibleAttack { get; set; }

    /// <summary>How many more steps it takes until it rests.</summary>
    public int remainMoveCount { get; set; }

    // Reused in each decision, so that thinking allocates nothing.
    internal List<Grid> Path { get; } = [];

    /// <summary>Cells from which an attack would reach the target.</summary>
    internal List<Grid> Stands { get; } = [];
    internal List<AttackData> Ready { get; } = [];

    /// <param name="clearMemory">Also forgets whom it has seen and who has hurt it.</param>
    public void ReFreshBlackBoard(bool clearMemory)
    {
        nearEenmyCharacter = null;
        possibleAttack = null;
        disappearGrid = null;
        remainMoveCount = 0;
        isActionInProgress = false;
        if (!clearMemory)
            return;
        ClearLastSeenEnemy();
        ClearAggroTarget();
    }

    public void RecordLastSeenEnemy(Character? enemy)
    {
        if (enemy?.ThisGrid is not { } cell)
            return;
        _lastSeenEnemy = enemy;
        lastSeenEnemyGrid = cell;
    }

    public void ClearLastSeenEnemy() => (_lastSeenEnemy, lastSeenEnemyGrid) = (default, null);

    public void SetAggroTarget(Character? attacker)
    {
        if (attacker is { IsDie: false })
            _aggroTarget = attacker;
    }

    public void ClearAggroTarget() => _aggroTarget = default;

    /// <summary>Null if he has died or is gone. The enemy then forgets him for good.</summary>
    public Character? GetValidAggroTarget()
    {
        if (aggroTarget is { IsDie: false, IsActive: true } valid)
            return valid;
        ClearAggroTarget();
        return null;
    }

    public bool HasAnyChaseTarget() =>
        nearEenmyCharacter is not null || GetValidAggroTarget() is not null || lastSeenEnemyGrid is not null;

    /// <summary>
    /// Where it should go: to the opponent that it sees, else to the one who has hurt it, else to where it last saw
    /// somebody.
    /// </summary>
    public Grid? ResolveChaseEndGrid(out ChaseTargetKind kind)
    {
        if (nearEenmyCharacter is { IsDie: false, ThisGrid: { } seen })
        {
            kind = ChaseTargetKind.Sight;
            return seen;
        }
        if (GetValidAggroTarget()?.ThisGrid is { } felt)
        {
            kind = ChaseTargetKind.Aggro;
            return felt;
        }
        kind = lastSeenEnemyGrid is null ? ChaseTargetKind.None : ChaseTargetKind.LastSeen;
        return lastSeenEnemyGrid;
    }

    public void TryRegisterAggroFromDamage(DamageInfo info, Character? owner)
    {
        if (owner is null || info.Attacker is not { IsAlive: true } thing || thing.Get<Character>() is not { } attacker)
            return;
        Faction own = owner.AttackSystem.Faction;
        if (attacker.AttackSystem.Faction != own || own == Faction.Neutral)
            SetAggroTarget(attacker);
    }

    public enum ChaseTargetKind
    {
        None = 0,
        Sight = 1,
        Aggro = 2,
        LastSeen = 3,
    }
}
