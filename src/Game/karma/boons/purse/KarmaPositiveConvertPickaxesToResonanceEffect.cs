/// <summary>Despite its name it gives keys, one for two pickaxes.</summary>
public sealed class KarmaPositiveConvertPickaxesToResonanceEffect : KarmaPositiveConvertPickaxesEffectBase
{
    /// <summary>How many keys there are for a hundred pickaxes.</summary>
    public override object[] GetDescriptionArguments() => [50];

    protected override int LeastPickaxes => 2;

    protected override void Pay(ItemManager items, int pickaxes) => items.AddKeys(pickaxes / 2);
}
