/// <summary>
/// Trades all pickaxes for gold, one for one: 7 pickaxes become 7 gold, and with none nothing
/// happens.
/// </summary>
public sealed class KarmaPositiveConvertPickaxesToGoldEffect : KarmaPositiveEffect
{
    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player)
    {
        if (ItemManager.Instance is not { } items) return;
        int pickaxes = items.Pickaxes;
        if (pickaxes < 1) return;
        items.AddPickaxes(-pickaxes);
        items.AddGold(pickaxes);
    }
}
