public sealed class KarmaPositiveGrantKeyEffect : KarmaPositiveEffect
{
    public required int amount;

    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player) => ItemManager.Instance.AddKeys(amount);

    public override object[] GetDescriptionArguments() => [amount];
}
