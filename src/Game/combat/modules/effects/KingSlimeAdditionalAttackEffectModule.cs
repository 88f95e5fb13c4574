/// <summary>To spare newcomers, it does nothing in the very first stage of the campaign.</summary>
public sealed class KingSlimeAdditionalAttackEffectModule : CasterAdditionalAttackEffectModule
{
    public override void Execute(EffectContext context)
    {
        if (!FirstChapter.IsPlayed(0))
            base.Execute(context);
    }
}
