/// <summary>Something that the server has given, and where it was put.</summary>
public sealed class RoutedRewardEntryDto
{
    public string itemId = "";
    public int count;
    public string channel = "";

    /// <summary>How many there are now; -1 when it isn't told.</summary>
    public int finalCount = -1;
}
