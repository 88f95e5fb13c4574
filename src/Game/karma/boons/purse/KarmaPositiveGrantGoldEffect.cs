public sealed class KarmaPositiveGrantGoldEffect : KarmaPositiveEffect
{
    public int amount = 100;

    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player) => ItemManager.Instance.AddGold(amount);

    public override object[] GetDescriptionArguments() => [amount];
}
