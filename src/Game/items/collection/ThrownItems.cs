/// <summary>Throws items away. The server has to take them, or they would be back with its next answer.</summary>
public static class ThrownItems
{
    const string Reason = "collection_destroy";

    /// <summary>False when the server refuses or can't be reached. Then all items are still there.</summary>
    public static async Task<bool> Throw(ItemIDType item, int count)
    {
        if (count > ItemManager.Instance.GetItemCount(item) || ThingPlaces.Of(item) is not { } place)
            return false;
        await PurseCalls.TellEarned($"{item}");
        return await place.Change(item, -count, Reason, key: null);
    }
}
