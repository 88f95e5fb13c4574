public sealed class KarmaPositiveGrantGoldEffect : KarmaPositiveGiftEffect
{
    public required int amount;

    protected override void Give(Player hero) => ItemManager.Instance.AddGold(amount);

    public override object[] GetDescriptionArguments() => [amount];
}
