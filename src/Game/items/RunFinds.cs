using OutGame.Backend;

/// <summary>
/// What the hero has picked up for the player's account in this run, for its result. It is saved with the run, which
/// may go on after the server has counted all that was found before, or on another machine.
/// </summary>
public static class RunFinds
{
    public static void Note(ItemIDType item, int count)
    {
        List<ItemStackSave> finds = SaveLoadDataManager.Instance.ActiveRun.finds;
        if (finds.Find(known => known.itemId == (int)item) is { } known)
            known.quantity += count;
        else
            finds.Add(new() { itemId = (int)item, quantity = count });
    }
}
