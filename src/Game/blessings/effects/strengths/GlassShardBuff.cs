/// <summary>
/// Applies the StatBuff bonus, announces the icon and returns null instead of an active effect.
/// </summary>
public sealed class GlassShardBuff : StatBuff
{
    public override IActiveBuffEffect? EnterEffect(Player player, BlessInstance instance)
    {
        base.EnterEffect(player, instance);
        EventManager.Instance.BroadcastBlessingEffect(instance.BaseData.itemIcon);
        return null;
    }
}
