using System.Collections;
using Engine;

/// <summary>
/// A boss who summons chasers at first. When half of her health is gone, she surrounds herself with roses and heals
/// behind them, until somebody has got through and hit her often enough.
/// </summary>
public sealed class EnemyDorazodav : EnemyBoss
{
    const string RecoveryTriggerName = "RecoveryTrigger",
        RecoveryBoolName = "Recovery";
    const float RecoveryCenterTeleportDelay = 1.2f,
        RecoverySettleSeconds = 0.8f,
        RecoveryEndAttackDelay = 1,
        RecoveryHealInterval = 1;
    static readonly IReadOnlyList<Vector2Int> _corners = [new(-5, -5), new(-5, 5), new(5, -5), new(5, 5)],
        _guards = [new(-2, 0), new(2, 0), new(0, -2), new(0, 2)];

    /// <summary>Seconds between two chasers; 0 for none at all.</summary>
    public float chaserSummonInterval = 20;
    public EnemyType chaserEnemyType = EnemyType.Chaser;
    public required Template chaserSummonEffectPrefab,
        rosewallPrefab;
    public float chaserSpawnDelaySeconds = 0.6f;

    /// <summary>The number of hits that end her recovery.</summary>
    public required int recoveryHits;

    /// <summary>The fraction of her maximum health that she regains in each second of her recovery.</summary>
    public required float recoveryHealPart;

    /// <summary>Used as soon as her recovery has ended.</summary>
    public required AttackData recoveryEndAttack;

    /// <summary>Relative to her own cell. Where the middle of a side is left open, a chaser guards the gap.</summary>
    public Vector2Int[] recoveryRosewallOffsets =
    [
        new(-2, 2),
        new(-1, 2),
        new(0, 2),
        new(1, 2),
        new(2, 2),
        new(-2, 1),
        new(2, 1),
        new(-2, 0),
        new(2, 0),
        new(-2, -1),
        new(2, -1),
        new(-2, -2),
        new(-1, -2),
        new(0, -2),
        new(1, -2),
        new(2, -2),
    ];

    readonly Chasers _chasers;
    readonly RoseHedge _roses;
    Phase _phase;
    Routine? _hiding,
        _strikingBack;

    /// <summary>Her AI sleeps from the moment when she hides until she has struck back.</summary>
    bool _isAsleep;
    int _hits;
    float _sinceHealed;

    public EnemyDorazodav() => (_chasers, _roses) = (new(this), new(this));

    public override bool Initialize(Grid? newGrid)
    {
        // The AI is reset for a new life, so nobody has put it to sleep yet.
        _isAsleep = false;
        if (!base.Initialize(newGrid))
            return false;
        AttackSystem.RegisterAttack(AttackType.Action, recoveryEndAttack);
        return true;
    }

    public override string GetBossPatternAttackSfxKey(AttackData attackData, string phase)
    {
        string? own = BuildBossAttackKey(attackData, phase).ToLowerInvariant() switch
        {
            "attackamalilithnormal.start" or "attackamalilithnormaladditional.start" => "warning",
            "attackamalilithnormal.fire" or "attackamalilithnormaladditional.fire" => "whip",
            "attackamalilithnormal.fire2" or "attackamalilithnormaladditional.fire2" => "whipThorn",
            "attackamalilithskill.start"
            or "attackamalilithskilladditional.start"
            or "attackamalilithskilladditionalsecond.start"
            or "attackamalilithrecoveryattack.start" => "warning2",
            "attackamalilithskill.fire"
            or "attackamalilithskilladditional.fire"
            or "attackamalilithskilladditionalsecond.fire"
            or "attackamalilithrecoveryattack.fire" => "floor3x3",
            "attackamalilithskill.fire2"
            or "attackamalilithskilladditional.fire2"
            or "attackamalilithskilladditionalsecond.fire2" => "whipThorn",
            "attackamalilithskill.fire3"
            or "attackamalilithskilladditional.fire3"
            or "attackamalilithskilladditionalsecond.fire3" => "whipThornArea",
            _ => null,
        };
        return own is null ? base.GetBossPatternAttackSfxKey(attackData, phase) : "Dorazodav.attack." + own;
    }

    internal void Sound(string key) => PlayBossPatternSfx("Dorazodav." + key);

    protected override void Enabled()
    {
        base.Enabled();
        _phase = Phase.CallingChasers;
        _chasers.Reset();
        HealthSystem.OnDamaged += CountHit;
        HealthSystem.OnBlocked += CountHit;
    }

    protected override void Disabled()
    {
        HealthSystem.OnDamaged -= CountHit;
        HealthSystem.OnBlocked -= CountHit;
        // Otherwise she would still be invisible when her room is switched on again.
        if (_phase != Phase.CallingChasers && !IsDie)
            ResetAnimatorToIdle(true);
        EndRecovery();
        _roses.Remove();
        base.Disabled();
    }

    protected override void Update()
    {
        base.Update();
        if (IsDie || GameManager.Instance.InGamePlayPauseCheck())
            return;
        if (_phase == Phase.Recovering)
            Recover();
        else if (_isAsleep && _strikingBack is not { HasEnded: false })
            Wake();
        if (_phase != Phase.CallingChasers)
            return;
        if (HealthSystem.HealthRatio < SecondHalf && !aiMachine.blackBoard.isActionInProgress)
            _hiding = Run(Co_Hide());
        else
            _chasers.Step();
    }

    protected override void HandleDeath()
    {
        _chasers.KillAll();
        EndRecovery();
        _roses.Wither();
        base.HandleDeath();
    }

    /// <summary>
    /// Neither she nor the hero can be hurt until she stands among her roses, since he can't act meanwhile.
    /// </summary>
    IEnumerator Co_Hide()
    {
        _phase = Phase.Recovering;
        _hits = 0;
        _sinceHealed = 0;
        Sound("phase1.end");
        _chasers.KillAll();
        _isAsleep = true;
        aiMachine.OnDisableAI();
        CancelCurrentAction();
        ResetAnimatorToIdle(true);
        ResetColorInstant();
        Animator.SetTrigger(RecoveryTriggerName);

        Player? hero = GameManager.Instance.ActivePlayer;
        HealthSystem? his = hero?.HealthSystem;
        HealthSystem.OnBeforeDamageTaken += Refuse;
        his?.OnBeforeDamageTaken += Refuse;
        hero?.thisController.Lock(this);
        try
        {
            yield return Wait.Seconds(RecoveryCenterTeleportDelay);
            GoToMiddle(hero);
            yield return null;
            Animator.SetBool(RecoveryBoolName, true);
            Sound("phase2.start");
            yield return Wait.Seconds(RecoverySettleSeconds);
        }
        finally
        {
            HealthSystem.OnBeforeDamageTaken -= Refuse;
            his?.OnBeforeDamageTaken -= Refuse;
            hero?.thisController.Unlock(this);
        }

        static bool Refuse(DamageInfo hit) => true;
    }

    /// <summary>Moves the hero to a corner first, since he might stand where the roses grow.</summary>
    void GoToMiddle(Player? hero)
    {
        if (FindMiddle() is not { } middle)
            return;
        GridRepository cells = GridRepository.Instance;
        List<Grid> corners =
        [
            .. _corners
                .Select(offset => cells.GetGridAt(middle.pos + offset))
                .OfType<Grid>()
                .Where(cell => cell.IsFree),
        ];
        if (corners.Count > 0 && hero is { IsAlive: true, IsDie: false })
            hero.TeleportToGrid(Game.Of<IChance>().Pick(corners));
        TeleportToGrid(middle);
        if (ThisGrid != middle)
            return;
        Sound("phantom.summon");
        _roses.Grow(rosewallPrefab, middle, recoveryRosewallOffsets);
        foreach (Vector2Int offset in _guards)
            if (cells.GetGridAt(middle.pos + offset) is { } cell && Chasers.CanAppearOn(cell))
                _chasers.Call(cell);
    }

    /// <summary>The cell below the one on which she appeared.</summary>
    Grid? FindMiddle()
    {
        if (GameManager.Instance.CurrentRoom?.EnemySpawnDatas is not { Count: > 0 } records)
            return null;
        GridRepository cells = GridRepository.Instance;
        CharacterSpawnData start = records.Find(record => record.SpawnID == (int)enemyType) ?? records[0];
        return cells.CellAt(start.SpawnPos) is { } cell ? cells.GetGridAt(cell.x, cell.y - 1) ?? cell : null;
    }

    void Recover()
    {
        for (_sinceHealed += Clock.Delta; _sinceHealed >= RecoveryHealInterval; _sinceHealed -= RecoveryHealInterval)
        {
            HealthSystem.Heal(HealthSystem.GetAmountFromMaxHpPercent(recoveryHealPart));
            Sound("phase2.recovery");
        }
    }

    void CountHit(DamageInfo hit)
    {
        if (_phase != Phase.Recovering || HealthSystem.CurrentHp < 1)
            return;
        _hits++;
        if (_hits < recoveryHits)
            return;
        EndRecovery();
        Sound("phantom.attack");
        _roses.Wither();
        _strikingBack = Run(Co_StrikeBack());
    }

    IEnumerator Co_StrikeBack()
    {
        yield return Wait.Seconds(RecoveryEndAttackDelay);
        if (!PerformAttackAction(recoveryEndAttack))
            yield break;
        // The state also ends if something interrupts the attack.
        while (CurrentState == CharacterState.Attacking)
            yield return null;
    }

    void EndRecovery()
    {
        _hiding?.Stop();
        _strikingBack?.Stop();
        if (_phase == Phase.Recovering)
            _phase = Phase.Recovered;
        Animator.SetBool(RecoveryBoolName, false);
    }

    void Wake()
    {
        _isAsleep = false;
        aiMachine.OnEnableAI();
    }

    /// <summary>She recovers only once in a fight.</summary>
    enum Phase
    {
        CallingChasers,
        Recovering,
        Recovered,
    }
}
