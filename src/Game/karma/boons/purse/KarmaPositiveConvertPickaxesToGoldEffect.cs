public sealed class KarmaPositiveConvertPickaxesToGoldEffect : KarmaPositiveConvertPickaxesEffectBase
{
    protected override void Pay(ItemManager items, int pickaxes) => items.AddGold(pickaxes);
}
