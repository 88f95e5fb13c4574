public sealed class KarmaPositiveGrantGoldEffect : KarmaPositiveEffect
{
    public required int amount;

    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player) => ItemManager.Instance.AddGold(amount);

    public override object[] GetDescriptionArguments() => [amount];
}
