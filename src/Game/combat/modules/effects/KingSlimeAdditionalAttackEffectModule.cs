/// <summary>Newcomers are spared: in the very first stage of the campaign it does nothing.</summary>
public sealed class KingSlimeAdditionalAttackEffectModule : CasterAdditionalAttackEffectModule
{
    public override void Execute(EffectContext context)
    {
        if (!FirstChapter.IsPlayed(0))
            base.Execute(context);
    }
}
