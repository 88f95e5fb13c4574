using System.Collections;
using Engine;

/// <summary>
/// An enemy of the tutorial. It does nothing until it is hurt, and tells the lesson when it was hurt and when it has
/// died.
/// </summary>
public sealed class TutorialGhoul : Enemy
{
    const float HitSignalSeconds = 0.15f;

    /// <summary>Larger than other giants, so that new players notice it.</summary>
    const float GiantScale = 1.6f;

    public LessonSignal? hitSignal,
        deadSignal;

    /// <summary>
    /// The most damage that a single hit can do, so that the lesson lasts; 0 for no limit. Fatal hits still kill.
    /// </summary>
    public int maxDamagePerHit;

    /// <summary>Makes it a giant that is awake from the start.</summary>
    public bool isGiant;

    /// <summary>
    /// What its kind strikes with elsewhere. Once the player has dodged, it warns no longer than that, so that he
    /// learns the beat of the real fights.
    /// </summary>
    public AttackData? realBlow;

    bool _wasHurt;

    protected override bool IsTutorialEnemy => true;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        _wasHurt = false;
        Grow();
        return true;
    }

    protected override void Enabled()
    {
        base.Enabled();
        HealthSystem.OnDamaged += React;
        // Elites become normal enemies when their room is switched off, and this room was off until the hero came.
        if (ThisGrid is not null)
            Grow();
    }

    protected override void Disabled()
    {
        HealthSystem.OnDamaged -= React;
        base.Disabled();
    }

    protected override float WarningSeconds(AttackData attack) =>
        base.WarningSeconds(TutorialManager.Instance.IsEnemyEncounterFinished ? realBlow ?? attack : attack);

    protected override void HandleDeath()
    {
        base.HandleDeath();
        if (deadSignal is { } signal)
            TutorialManager.Instance.NotifyTutorialSignal(signal);
    }

    void Grow()
    {
        if (!isGiant)
            return;
        ResetVariant();
        BecomeElite(EliteVariantType.Giant);
        ScaleFigure(GiantScale);
        SetAIEnabled(true);
    }

    void React(DamageInfo hit)
    {
        if (hit.DamageToHealth < 1)
            return;
        if (maxDamagePerHit > 0 && hit.DamageToHealth > maxDamagePerHit)
            HealthSystem.Heal(hit.DamageToHealth - maxDamagePerHit);
        if (_wasHurt || isGiant)
            return;
        _wasHurt = true;
        SetAIEnabled(true);
        if (hitSignal is not { } signal)
            return;
        Run(Co_Tell(signal));
    }

    IEnumerator Co_Tell(LessonSignal signal)
    {
        PlayerController? keys = GameManager.Instance.ActivePlayer?.thisController;
        // The hero can't move until the lesson says what comes next.
        keys?.Lock(this);
        try
        {
            yield return Wait.Seconds(HitSignalSeconds);
            TutorialManager.Instance.NotifyTutorialSignal(signal);
        }
        finally
        {
            keys?.Unlock(this);
        }
    }
}
