/// <summary>
/// Books the loss as a negative gain of pickaxes; without an ItemManager only the sign is shown.
/// </summary>
public sealed class KarmaNegativeLosePickaxeEffect : KarmaNegativeLossEffect
{
    public int lossAmount = 1;

    public override void Apply(Player player)
    {
        ItemManager.Instance?.AddPickaxes(-lossAmount);
        ShowOn(player);
    }

    public override object[] GetDescriptionArguments() => [lossAmount];
}
