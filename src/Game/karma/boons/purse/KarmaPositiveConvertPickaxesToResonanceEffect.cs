/// <summary>Gives half as many keys, whatever this name says.</summary>
public sealed class KarmaPositiveConvertPickaxesToResonanceEffect : KarmaPositiveConvertPickaxesEffectBase
{
    public override object[] GetDescriptionArguments() => [50];

    protected override void Pay(ItemManager items, int pickaxes) => items.AddKeys(pickaxes / 2);
}
