using System.Collections;
using Engine;

/// <summary>A hero who attacks for as long as a press is held, and has no skill to charge.</summary>
public abstract class ChannellingPlayer : Player
{
    Routine? _channel;

    /// <summary>Whether a press is held.</summary>
    protected bool IsHolding { get; private set; }

    public override bool UsesActiveSkillChargeBar => false;
    public override bool IsHoldChannelActive => IsHolding;

    public override void StartCasting()
    {
        if (!IsActionEnable())
            return;
        AdvanceCombatRoomFromEntryForSkillCharge();
        TryPlaySkillChargeSound();
        IsHolding = true;
        _channel?.Stop();
        _channel = Run(Co_Channel());
    }

    public override void CancelCasting()
    {
        StopHolding();
        base.CancelCasting();
    }

    /// <summary>Letting go ends the shots, and fires nothing more.</summary>
    public override void PerformSkillActionFromCasting(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        int chargeSkillLevel = 0
    )
    {
        StopHolding();
        MarkPendingPerfectCharge(false);
    }

    public override bool PerformMoveAction(Grid targetGrid, Action? onStart = null, Action? onComplete = null)
    {
        if (IsHolding)
            CancelCasting();
        return base.PerformMoveAction(targetGrid, onStart, onComplete);
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        StopHolding();
        HideChargeBar(true);
    }

    /// <summary>
    /// The attack of the next shot, called as soon as it could come. Null while the hero must first get ready for it.
    /// </summary>
    protected abstract AttackData? PrepareShot();

    protected override void OnForcedActionCleanup()
    {
        base.OnForcedActionCleanup();
        StopHolding();
    }

    protected override void HandleDeath()
    {
        StopHolding();
        base.HandleDeath();
    }

    protected override void Disabled()
    {
        StopHolding();
        base.Disabled();
    }

    protected virtual void StopHolding()
    {
        IsHolding = false;
        _channel?.Stop();
        _channel = null;
    }

    IEnumerator Co_Channel()
    {
        while (IsHolding)
        {
            if (IsActionEnable() && PrepareShot() is { } shot)
                PerformAttackAction(shot);
            yield return null;
        }
    }
}
