using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>Crouches, dashes forward and attacks where the dash ends.</summary>
public sealed class DashAttackAction : AttackAction
{
    /// <summary>How many cells it dashes at most.</summary>
    public int dashCount;

    /// <summary>The speed of the dash, as a multiple of a normal step.</summary>
    public float dashSpeed = 1;

    protected override void Strike(StateMachine machine)
    {
        Character owner = machine.Owner;
        if (Begin(machine) is not { } attack)
            machine.SetActionInProgress(false);
        else if (Character.ShouldUseAnimDrivenDashAttack(owner.Animator))
            DashByClip(machine, owner, attack);
        else
            machine.RunAction(Co_Dash(machine, machine.Enemy, attack));
    }

    static void DashByClip(StateMachine machine, Character owner, AttackData attack)
    {
        AiStats rhythm = machine.aiStats;
        Sound(owner, attack, "ready");
        if (
            !owner.PerformAnimDrivenDashAttackAction(
                attack,
                rhythm.animDrivenDashStartDelay,
                rhythm.animDrivenDashDuration,
                rhythm.animDrivenDashMaxTiles,
                () => Sound(owner, attack, "fire"),
                () => Rest(machine)
            )
        )
            machine.SetActionInProgress(false);
    }

    IEnumerator Co_Dash(StateMachine machine, Enemy owner, AttackData attack)
    {
        bool isOnItsWay = false;
        Sound(owner, attack, "ready");
        try
        {
            yield return Wait.Seconds(owner.WarnOfDash(attack, dashCount * owner.MoveSystem.StepSeconds / dashSpeed));
            isOnItsWay = owner.PerformDashAction(
                owner.Direction,
                dashCount,
                dashSpeed,
                () => Sound(owner, attack, "fire"),
                () =>
                {
                    // A dash that was cut short strikes earlier than its marks would end.
                    if (!owner.PerformAttackAction(attack, null, () => Rest(machine), owner.EndWarning))
                        machine.SetActionInProgress(false);
                }
            );
        }
        finally
        {
            owner.EndCrouch();
            if (!isOnItsWay)
                owner.EndWarning();
        }
        if (!isOnItsWay)
            machine.SetActionInProgress(false);
    }

    /// <summary>
    /// Some enemies dash like a rocket. For all others there is no such sound, and nothing is played.
    /// </summary>
    static void Sound(Character owner, AttackData attack, string moment) =>
        CharacterAudio.TryPlayBossPatternSound(owner.Object, $"{attack.Name}.rocket.{moment}", owner.Object.Position);
}
