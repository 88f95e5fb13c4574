/// <summary>What the player has drawn from each banner. Nothing comes twice.</summary>
public sealed class GachaDimensionSummonProgressResponse
{
    public bool ok;
    public List<GachaDimensionSummonProgressEntryFb> entries = [];
}

public sealed class GachaDimensionSummonProgressEntryFb
{
    public string bannerId = "";

    /// <summary>Which parts of its pool.</summary>
    public List<int> drawnIndices = [];
}
