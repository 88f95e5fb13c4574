/// <summary>
/// Gives a fixed amount of gold once, whatever the player already holds.
/// </summary>
public sealed class KarmaPositiveGrantGoldEffect : KarmaPositiveGiftEffect
{
    public required int amount;

    public override object[] GetDescriptionArguments() => [amount];

    protected override void Give(Player hero) => ItemManager.Instance.AddGold(amount);
}
