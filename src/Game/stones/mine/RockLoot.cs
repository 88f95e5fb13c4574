using Engine;

/// <summary>
/// The loot of a plain rock of the mine. It belongs to the player at once; the piece that flies to him is only for
/// show.
/// </summary>
static class RockLoot
{
    public static void Drop(Vector2Int place, RoomController room)
    {
        float roll = (float)Game.Of<IChance>().NextDouble();
        HiddenMineRewardTable table = MineRewards.Table;
        if (roll < table.nothingDropChance)
            return;
        ItemIDType item =
            roll < table.nothingDropChance + table.grindstoneDropChance ? ItemIDType.Grindstone : ItemIDType.StoneShard;
        int amount = MineRewards.InRock(item);
        // The first floors may have no shards.
        if (amount < 1)
            return;
        string name = item == ItemIDType.Grindstone ? "grindstone" : "stoneshard";
        Game.Own<FoundThings>().Give(item, amount, MineRules.Found, HiddenMineLocalState.KeyOf(name, place));
        var found = (CurrencyItem)DataManager.Instance.ItemDB.GetItemByID((int)item)!; // The game has both.
        ItemEntity.Drop(
            found.AsFoundInMine(amount),
            room,
            new(place.x, place.y, 0),
            RoomRngKeyUtility.BuildGridObjectKey(room.roomData, "hidden_mine_" + name, place) + "#0"
        );
    }
}
