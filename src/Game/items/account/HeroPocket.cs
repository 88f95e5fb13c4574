/// <summary>
/// The gold, keys and pickaxes that the hero of a run carries. The server doesn't count them, so each call counts.
/// </summary>
public sealed class HeroPocket : IThingPlace
{
    public bool TryChangeAtOnce(ItemIDType thing, int amount, string reason, string? key)
    {
        ItemManager bag = ItemManager.Instance;
        switch (thing)
        {
            case ItemIDType.Key:
                bag.AddKeys(amount);
                break;
            case ItemIDType.PickAxe:
                bag.AddPickaxes(amount);
                break;
            default:
                bag.AddGold(amount);
                break;
        }
        return true;
    }

    public Task<bool> Change(ItemIDType thing, int amount, string reason, string? key) =>
        Task.FromResult(TryChangeAtOnce(thing, amount, reason, key));
}
