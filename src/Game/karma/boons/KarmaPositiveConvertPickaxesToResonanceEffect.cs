/// <summary>Half as many keys, whatever its name says.</summary>
public sealed class KarmaPositiveConvertPickaxesToResonanceEffect : KarmaPositiveEffect
{
    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player)
    {
        if (ItemManager.Instance is not { } items) return;
        int pickaxes = items.Pickaxes;
        if (pickaxes < 1) return;
        items.AddPickaxes(-pickaxes);
        // Whole-number division drops the remainder: 5 pickaxes give 2 keys. A single pickaxe
        // would give 0, so no keys are added then, though it has been taken.
        if (pickaxes > 1) items.AddKeys(pickaxes / 2);
    }

    public override object[] GetDescriptionArguments() => [50];
}
