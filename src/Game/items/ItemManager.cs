/// <summary>Asked for whatever the player has, and how much of it.</summary>
public partial class ItemManager : Singleton<ItemManager>;
