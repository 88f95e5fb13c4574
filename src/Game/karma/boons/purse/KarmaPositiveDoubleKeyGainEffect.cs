/// <summary>
/// Doubles the keys held at this moment by adding as many again. Later gains stay as they are.
/// </summary>
public sealed class KarmaPositiveDoubleKeyGainEffect : KarmaPositiveGiftEffect
{
    public override object[] GetDescriptionArguments() => [2];

    protected override bool IsWorthIt => ItemManager.Instance.Keys > 0;

    protected override void Give(Player hero)
    {
        ItemManager items = ItemManager.Instance;
        items.AddKeys(items.Keys);
    }
}
