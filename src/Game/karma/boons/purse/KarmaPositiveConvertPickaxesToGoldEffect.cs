/// <summary>
/// Gives one gold for each pickaxe, and is worthwhile from ten.
/// </summary>
public sealed class KarmaPositiveConvertPickaxesToGoldEffect : KarmaPositiveConvertPickaxesEffectBase
{
    protected override int LeastPickaxes => 10;

    protected override void Pay(ItemManager items, int pickaxes) => items.AddGold(pickaxes);
}
