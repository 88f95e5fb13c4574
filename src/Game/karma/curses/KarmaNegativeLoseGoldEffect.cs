/// <summary>
/// Books the loss as a negative gain of gold; without an ItemManager only the sign is shown.
/// </summary>
public sealed class KarmaNegativeLoseGoldEffect : KarmaNegativeLossEffect
{
    public int lossAmount = 100;

    public override void Apply(Player player)
    {
        ItemManager.Instance?.AddGold(-lossAmount);
        ShowOn(player);
    }

    public override object[] GetDescriptionArguments() => [lossAmount];
}
