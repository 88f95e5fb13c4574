using System.Collections;
using Engine;

/// <summary>Teaches: it does nothing before it is hurt, and says when it was and when it has fallen.</summary>
public sealed class TutorialGhoul : Enemy
{
    const float HitSignalSeconds = 0.15f;

    /// <summary>More than any other giant: nobody may miss it the first time.</summary>
    const float GiantScale = 1.6f;

    public string? hitSignal,
        deadSignal;

    /// <summary>
    /// The most that one hit takes, so that the lesson lasts; 0 for no limit. A hit that kills still does.
    /// </summary>
    public int maxDamagePerHit;

    /// <summary>Larger than others, and awake from the start.</summary>
    public bool isGiant;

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
        // No elite outlasts the sleep of its room, which ends only when the hero comes.
        if (ThisGrid is not null)
            Grow();
    }

    protected override void Disabled()
    {
        HealthSystem.OnDamaged -= React;
        base.Disabled();
    }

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
        if (hitSignal is null)
            return;
        // The hero stands still until the lesson says what comes next.
        if (GameManager.Instance.ActivePlayer is { thisController: var keys })
        {
            keys.FlushInputsAndActions();
            keys.SetInputRestriction(Direction.Common, null);
        }
        Run(Co_Tell(hitSignal));
    }

    IEnumerator Co_Tell(string signal)
    {
        yield return Wait.Seconds(HitSignalSeconds);
        TutorialManager.Instance.NotifyTutorialSignal(signal);
        // Without a lesson after this one the hero fights on as he likes.
        if (!TutorialManager.Instance.IsRunningSequence)
            GameManager.Instance.ActivePlayer?.thisController.SetInputRestriction(null, null);
    }
}
