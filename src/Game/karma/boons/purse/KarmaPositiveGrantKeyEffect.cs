/// <summary>
/// Gives a fixed number of keys once, whatever the player already holds.
/// </summary>
public sealed class KarmaPositiveGrantKeyEffect : KarmaPositiveGiftEffect
{
    public required int amount;

    protected override void Give(Player hero) => ItemManager.Instance.AddKeys(amount);

    public override object[] GetDescriptionArguments() => [amount];
}
