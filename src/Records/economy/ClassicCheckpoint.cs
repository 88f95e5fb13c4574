/// <summary>A floor of the old classic challenge whose boss pays when he is beaten, once for each level.</summary>
public sealed class ClassicCheckpoint
{
    /// <summary>Counted from 1 through the whole run.</summary>
    public int floor;
    public int starGems;
}
