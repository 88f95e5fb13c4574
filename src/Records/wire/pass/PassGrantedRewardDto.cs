/// <summary>Something that a pass has given.</summary>
public sealed class PassGrantedRewardDto
{
    public string itemId = "";
    public int count;

    /// <summary>Where it was put.</summary>
    public string channel = "";

    /// <summary>How many there are now; -1 when it isn't told.</summary>
    public int finalCount = -1;
}
