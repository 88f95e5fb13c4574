/*
 * Listens for pickaxes spent on walls and sometimes hands one back. The event and the item store
 * are global, so the effect needs no reference to the owner.
 */
using Engine;

/// <summary>Breaking a wall sometimes costs no pickaxe.</summary>
public sealed class DiggingSupportPassive : ActingSupportPassive
{
    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new BroganSupportPassiveEffect(value / 100);
}

public sealed class BroganSupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    readonly float _refundChance;

    public BroganSupportPassiveEffect(float refundChance)
    {
        _refundChance = refundChance;
        EventManager.Instance.OnWallPickaxeConsumed += GiveBack;
    }

    public void CleanUp() => EventManager.Instance.OnWallPickaxeConsumed -= GiveBack;

    void GiveBack(int consumed)
    {
        // A successful roll returns one pickaxe, whatever number was consumed.
        if (Game.Of<IChance>().Part() < _refundChance)
            ItemManager.Instance.AddPickaxes(1);
    }
}
