/// <summary>An item that lay in a room, by cells from the room's corner.</summary>
public sealed class LyingItemSave
{
    public int itemId;

    /// <summary>Names what it came from.</summary>
    public string objectKey = "";
    public float x;
    public float y;
}
