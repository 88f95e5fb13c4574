/// <summary>
/// Doubles the pickaxes held at this moment by adding as many again. Later gains stay as they are.
/// </summary>
public sealed class KarmaPositiveDoublePickaxeGainEffect : KarmaPositiveGiftEffect
{
    public override object[] GetDescriptionArguments() => [2];

    protected override bool IsWorthIt => ItemManager.Instance.Pickaxes > 0;

    protected override void Give(Player hero)
    {
        ItemManager items = ItemManager.Instance;
        items.AddPickaxes(items.Pickaxes);
    }
}
