/// <summary>
/// Gives a fixed number of pickaxes once, whatever the player already holds.
/// </summary>
public sealed class KarmaPositiveGrantPickaxeEffect : KarmaPositiveGiftEffect
{
    public required int amount;

    public override object[] GetDescriptionArguments() => [amount];

    protected override void Give(Player hero) => ItemManager.Instance.AddPickaxes(amount);
}
