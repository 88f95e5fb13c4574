using Engine;

/// <summary>The shop that a hero meets in a run. What it has is kept with the room, so that a second look finds the same goods.</summary>
public sealed class ShopPopupController : Component
{
    /// <summary>Null for a shop that nobody has looked into yet.</summary>
    public ZerizShopStockSave? Stock { get; private set; }

    /// <param name="customLootTable">Null for the usual goods.</param>
    public void Open(Player player, LootTable? customLootTable, string shopObjectKey, RoomController? shopRoomController) =>
        Stock = shopRoomController?.Records.TryGetZerizShopStock(shopObjectKey, out ZerizShopStockSave? stock) == true ? stock : null;
}
