using System.Collections;
using Engine;

/// <summary>Makes the caster use another attack a moment later, which chooses its own targets.</summary>
public sealed class ChainAttackEffectModule : BaseEffectModule
{
    /// <summary>In seconds.</summary>
    public float delayTime = 0.5f;
    public required AttackData nextAttackData;

    public override void Execute(EffectContext context)
    {
        if (context.Caster is { IsActive: true } caster)
            caster.Run(Co_Strike(caster));
    }

    IEnumerator Co_Strike(Character caster)
    {
        if (delayTime > 0)
            yield return Wait.Seconds(delayTime);
        if (!caster.IsDie)
            caster.AttackSystem.GenerateAttack(nextAttackData, caster);
    }
}
