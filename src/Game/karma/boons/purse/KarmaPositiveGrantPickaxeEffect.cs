public sealed class KarmaPositiveGrantPickaxeEffect : KarmaPositiveEffect
{
    public required int amount;

    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player) => ItemManager.Instance.AddPickaxes(amount);

    public override object[] GetDescriptionArguments() => [amount];
}
