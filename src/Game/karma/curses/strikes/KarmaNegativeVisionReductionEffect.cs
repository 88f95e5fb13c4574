public sealed class KarmaNegativeVisionReductionEffect : KarmaNegativeEffect
{
    public required float reduction;

    public override void Apply(Player player)
    {
        Reapply(player);
        ShowOn(player);
    }

    public override void Reapply(Player player) => PlayerVisionModifiers.For(player).Set(this, -reduction);

    public override void CleanUp(Player player)
    {
        PlayerVisionModifiers.For(player).Remove(this);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(reduction)];
}
