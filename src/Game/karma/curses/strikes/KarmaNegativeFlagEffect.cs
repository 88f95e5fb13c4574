/// <summary>Only sets a flag on the hero. What the curse is about, such as healing, asks for that flag.</summary>
public abstract class KarmaNegativeFlagEffect(KarmaNegativeFlag flag) : KarmaNegativeEffect
{
    public override void Apply(Player player)
    {
        Reapply(player);
        ShowOn(player);
    }

    public override void Reapply(Player player) => KarmaNegativeRuntimeState.For(player).Add(this, flag);

    public override void CleanUp(Player player)
    {
        KarmaNegativeRuntimeState.For(player).Remove(this);
        base.CleanUp(player);
    }
}
