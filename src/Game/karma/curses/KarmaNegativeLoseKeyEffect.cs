/// <summary>
/// Books the loss as a negative gain of keys; without an ItemManager only the sign is shown.
/// </summary>
public sealed class KarmaNegativeLoseKeyEffect : KarmaNegativeLossEffect
{
    public int lossAmount = 1;

    public override void Apply(Player player)
    {
        ItemManager.Instance?.AddKeys(-lossAmount);
        ShowOn(player);
    }

    public override object[] GetDescriptionArguments() => [lossAmount];
}
