using System.Collections;
using Engine;

/// <summary>
/// Everything from an enemy's last hit until its body is put away. Some enemies attack once more when they are beaten,
/// and only die after that.
/// </summary>
public partial class Enemy
{
    const float DieStateWaitSeconds = 0.35f,
        DieClipEnd = 0.99f,
        GetUpBlinkSeconds = 0.1f,
        CorpseTintSeconds = 1;

    /// <summary>The attack that the enemy uses when it is beaten. Most have none.</summary>
    public AttackData? deathAttackData;

    bool _isPreDeathTold,
        _hasStruckLast;
    HectoKickFlight? _launch;
    Routine? _fall;

    /// <summary>The enemy is beaten, but still has to finish its death attack, which nothing can stop.</summary>
    public bool IsDying { get; private set; }

    /// <summary>
    /// Sends the body flying. Only works while listeners are being told that the enemy is about to die.
    /// </summary>
    public void BeginHectoKickLaunch(
        Player attacker,
        AttackData attackData,
        float damageRateMultiplier,
        Direction launchDirection
    ) => _launch = new(this, attacker, attackData, Math.Max(0, damageRateMultiplier), launchDirection);

    /// <summary>
    /// The enemy was beaten, but gets up, and nothing hurts it for this long. It begins anew, or the blow for which it
    /// had wound up would still land.
    /// </summary>
    internal void GetUp(int health, float seconds)
    {
        // Its last blow still comes, and whoever only feigns its death stays down.
        if (!IsDying && !HealthSystem.IsImmortal)
        {
            BreakOff();
            aiMachine.OnDisableAiTime(aiMachine.aiStats.attackDelay);
        }
        SetHealthUnseen(health);
        HealthSystem.ApplyImmortal(seconds);
        StartBlinkEffect(seconds, GetUpBlinkSeconds);
    }

    /// <summary>If the death attack is cut short, the enemy still dies.</summary>
    public override void CancelCurrentAction()
    {
        base.CancelCurrentAction();
        if (IsDying)
            FallAtLast();
    }

    protected override void HandleDeath()
    {
        TellPreDeath();
        Object.Get<Offspring>()?.Begin(this);
        base.HandleDeath();
        HideElite();
        aiMachine.OnDisableAI();
        Collider.IsOn = false;
        ConditionHandler.ReleaseAllConditions();
        if (!isSummonedEnemy)
            DropLoot();
        if (!IsDisciple)
            EventManager.Instance.OnEnemyDied?.Invoke(this);
        if (!isSummonedEnemy)
            KarmaManager.Instance.NotifyEnemyKilled();
        if (IsActive)
            _fall = Run(DieCoroutine());
    }

    protected override void ShowFall(Animator animator)
    {
        // A flying body is stiff, and an enemy that has made its death attack has burst.
        if (_launch is not null)
        {
            animator.Play(DieAnimID);
            animator.Speed = 0;
        }
        else if (!_hasStruckLast)
            base.ShowFall(animator);
    }

    protected virtual IEnumerator DieCoroutine()
    {
        if (_launch is { } flight)
        {
            Grid? start = DieGrid ?? GridRepository.Instance.CellAt(Object.Position);
            yield return flight.Co_Fly(start, landed: cell => DieGrid = cell);
        }
        if (!_hasStruckLast)
            yield return WaitUntilDieAnimationFinished();
        FinishDeathSequenceFromPoolOrCorpse();
    }

    protected IEnumerator WaitUntilDieAnimationFinished()
    {
        // The animator enters the death state a few steps later. Measured in real time, since game time may be paused.
        for (double latest = Clock.RealTime + DieStateWaitSeconds; !IsInDieState() && !Clock.IsRealOver(latest); )
            yield return null;
        while (IsInDieState() && Animator.Progress < DieClipEnd)
            yield return null;
    }

    protected bool IsInDieState() => Animator.State.name == DieAnimID;

    protected void FinishDeathSequenceFromPoolOrCorpse()
    {
        IsDeathSequenceFinished = true;
        if (isRemainCorpse && DieGrid is { IsWalkable: true })
        {
            Animator.IsOn = false;
            TintTo(remainCorpseColor, CorpseTintSeconds);
            return;
        }
        ResetAnimatorToIdle(true);
        Pool.Return(Object);
    }

    void DropLoot()
    {
        // The result of the run has counted all finds already.
        if (TransitionCanvasManager.Instance.IsResultPanelVisible() || EnemyLoot.TableOf(this) is not { } table)
            return;
        TryPlayDropSound();
        if (GameManager.Instance.CurrentRoom is { } room)
            EnemyLoot.Drop(table, this, room);
    }

    /// <summary>Announces the death once, while the enemy still stands on its cell.</summary>
    void TellPreDeath()
    {
        if (_isPreDeathTold)
            return;
        DieGrid = ThisGrid;
        _isPreDeathTold = true;
        IsDeathSequenceFinished = false;
        if (!IsDisciple)
            EventManager.Instance.OnEnemyPreDeath?.Invoke(this);
    }

    /// <summary>True if the enemy stays alive to make its death attack.</summary>
    bool TryDelayDeathForDeathAttack(DamageInfo info)
    {
        if (IsDie)
            return false;
        if (IsDying)
            return true;
        // A helpless enemy dies at once, since it couldn't attack any more.
        if (deathAttackData is not { } attack || IsVanished || ConditionHandler.IsHelpless)
            return false;
        TellPreDeath();
        if (_launch is not null)
            return false;
        aiMachine.OnDisableAI();
        CancelCurrentAction();
        AttackSystem.RegisterAttack(AttackType.Action, attack);
        IsDying = PerformAttackAction(attack, null, FallAtLast);
        return IsDying;
    }

    void FallAtLast()
    {
        if (!IsDying)
            return;
        IsDying = false;
        _hasStruckLast = true;
        HealthSystem.ForceKill();
    }
}
