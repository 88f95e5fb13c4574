public sealed class KarmaPositiveGrantPickaxeEffect : KarmaPositiveEffect
{
    public int amount = 1;

    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player) => ItemManager.Instance.AddPickaxes(amount);

    public override object[] GetDescriptionArguments() => [amount];
}
