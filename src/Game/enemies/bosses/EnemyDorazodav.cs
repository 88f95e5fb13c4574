using System.Collections;
using Engine;

/// <summary>
/// Calls chasers as long as she is strong. Below half of her health she grows roses around herself and heals behind
/// them, until somebody has come through and struck her often enough.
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
    public Template? chaserSummonEffectPrefab;
    public required Template rosewallPrefab;
    public float chaserSpawnDelaySeconds = 0.6f;

    /// <summary>Blows that end her recovery.</summary>
    public required int recoveryHits;

    /// <summary>The part of all her health that comes back in each second of her recovery.</summary>
    public required float recoveryHealPart;

    /// <summary>As soon as she has recovered.</summary>
    public AttackData? recoveryEndAttack;

    /// <summary>From her own cell. Where a side is left open, a chaser guards it.</summary>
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

    readonly List<Ref<Enemy>> _chasers = [];
    readonly RoseHedge _roses;
    Routine? _hiding,
        _ending;
    bool _hasHidden,
        _isRecovering,
        _isAsleep;
    int _hits;
    float _sinceCalled,
        _sinceHealed;

    public EnemyDorazodav() => _roses = new(this);

    public override bool Initialize(Grid? newGrid)
    {
        // A new life begins with a mind that nobody has put to sleep.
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

    protected override void Enabled()
    {
        base.Enabled();
        _hasHidden = false;
        _sinceCalled = 0;
        _chasers.Clear();
        HealthSystem.OnDamaged += CountHit;
        HealthSystem.OnBlocked += CountHit;
    }

    protected override void Disabled()
    {
        HealthSystem.OnDamaged -= CountHit;
        HealthSystem.OnBlocked -= CountHit;
        // Without this she would still be out of sight when her room is switched on again.
        if (_hasHidden && !IsDie)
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
        if (_isRecovering)
            Recover();
        else if (_isAsleep && _ending is not { HasEnded: false })
            Wake();
        if (_hasHidden)
            return;
        if (HealthSystem.HealthRatio < SecondHalf && !aiMachine.blackBoard.isActionInProgress)
            _hiding = Run(Co_Hide());
        else
            CallChasers();
    }

    protected override void HandleDeath()
    {
        FellChasers();
        EndRecovery();
        _roses.Wither();
        base.HandleDeath();
    }

    void CallChasers()
    {
        if (chaserSummonInterval <= 0)
            return;
        for (_sinceCalled += Clock.Delta; _sinceCalled >= chaserSummonInterval; _sinceCalled -= chaserSummonInterval)
        {
            List<Grid> free =
            [
                .. (GameManager.Instance.CurrentRoom?.GetWalkableGridTiles() ?? [])
                    .Select(tile => tile.ThisGrid)
                    .OfType<Grid>()
                    .Where(IsSpawnable),
            ];
            if (free.Count == 0)
                continue;
            Sound("fairy.attackWarning");
            CallChaser(Game.Of<IChance>().Pick(free));
        }
    }

    void CallChaser(Grid cell)
    {
        if (chaserSummonEffectPrefab is not null)
        {
            Sound("fairy.summon");
            Pool.Get(chaserSummonEffectPrefab, PlaceOf(cell));
        }
        var coming = new Summoning(this, 1, nameof(EnemyDorazodav));
        coming.Run(Co_Come(coming, cell));
    }

    IEnumerator Co_Come(Summoning coming, Grid cell)
    {
        Ref<Enemy> caller = this;
        if (chaserSpawnDelaySeconds > 0)
            yield return Wait.Seconds(chaserSpawnDelaySeconds);
        if (caller.Now is not { IsActive: true, IsDie: false } || !IsSpawnable(cell))
            yield break;
        Sound("fairy.attack");
        coming.PlaceAll(chaserEnemyType, [cell], welcome: chaser => _chasers.Add(chaser));
    }

    void FellChasers()
    {
        foreach (Ref<Enemy> one in _chasers)
            if (one.Now is { IsActive: true, IsDie: false } chaser)
                chaser.HealthSystem.SetCurrentHealth(0, 0);
        _chasers.Clear();
    }

    /// <summary>
    /// Until she stands among her roses nothing hurts her or the hero, who can't do anything meanwhile.
    /// </summary>
    IEnumerator Co_Hide()
    {
        _hasHidden = true;
        _isRecovering = true;
        _hits = 0;
        _sinceHealed = 0;
        Sound("phase1.end");
        FellChasers();
        _isAsleep = true;
        aiMachine.OnDisableAI();
        CancelCurrentAction();
        ResetToIdleAnimation();
        ResetAnimatorToIdle(true);
        ResetColorInstant();
        Animator.SetTrigger(RecoveryTriggerName);

        Player? hero = GameManager.Instance.ActivePlayer;
        HealthSystem? his = hero?.HealthSystem;
        HealthSystem.OnBeforeDamageTaken += Refuse;
        his?.OnBeforeDamageTaken += Refuse;
        hero?.thisController.SetExternalInputLock(true);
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
            hero?.thisController.SetExternalInputLock(false);
        }

        static bool Refuse(DamageInfo hit) => true;
    }

    /// <summary>The hero is thrown into a corner, or he might stand where the roses grow.</summary>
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
            if (cells.GetGridAt(middle.pos + offset) is { } cell && IsSpawnable(cell))
                CallChaser(cell);
    }

    /// <summary>Below the cell on which the fight began.</summary>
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
        if (!_isRecovering || HealthSystem.CurrentHp < 1)
            return;
        _hits++;
        if (_hits < recoveryHits)
            return;
        EndRecovery();
        Sound("phantom.attack");
        _roses.Wither();
        _ending = Run(Co_StrikeBack());
    }

    IEnumerator Co_StrikeBack()
    {
        yield return Wait.Seconds(RecoveryEndAttackDelay);
        if (!PerformAttackAction(recoveryEndAttack))
            yield break;
        // The state also ends when something cuts the attack short.
        while (CurrentState == CharacterState.Attacking)
            yield return null;
    }

    void EndRecovery()
    {
        _hiding?.Stop();
        _ending?.Stop();
        _isRecovering = false;
        Animator.SetBool(RecoveryBoolName, false);
    }

    void Wake()
    {
        _isAsleep = false;
        aiMachine.OnEnableAI();
    }

    static bool IsSpawnable(Grid cell) => !cell.ImpossibleSpawn && Summoning.IsFree(cell);

    void Sound(string key) => PlayBossPatternSfx("Dorazodav." + key);
}
