/// <summary>Makes the Potraken cast a pattern as part of one of its attacks.</summary>
public sealed class PotrakenAttackEffectModule : BaseEffectModule
{
    public EnemyPotraken.Pattern mode;

    public override void Execute(EffectContext context) =>
        (context.Caster as EnemyPotraken)?.Cast(mode, context.effectPosition);
}
