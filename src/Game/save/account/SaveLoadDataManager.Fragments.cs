/// <summary>
/// Counts of hero fragments and of the collection. The server's count always wins; callers still say which counts they raised
/// themselves, and nothing is kept of it.
/// </summary>
public partial class SaveLoadDataManager
{
    public static void SetPickupAuthorityFragmentFloor(ItemIDType item, int floor) { }
    public static void ClearPickupAuthorityFragmentFloors() { }
    public static int MergePickupAuthorityFragmentCount(int before, int fromServer, ItemIDType item) => Math.Max(0, fromServer);
    public static int MergePickupPersistentAuthorityCount(int current, int fromServer) => Math.Max(0, fromServer);
}
