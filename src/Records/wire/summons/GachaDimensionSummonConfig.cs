/// <summary>The banners of the dimension summon.</summary>
public sealed class GachaDimensionSummonConfigRequest
{
    public string appVersion = "";
}

public sealed class GachaDimensionSummonConfigResponse
{
    public bool ok;
    public List<GachaDimensionBannerFb> banners = [];
}

public sealed class GachaDimensionBannerFb
{
    public string id = "";
    public string name = "";
    public string characterType = "";
    public bool enabled;

    /// <summary>In seconds since 1970.</summary>
    public long endUtc;
    public string costType = "";

    /// <summary>The price of the first draw, the second and so on.</summary>
    public List<int> costs = [];
    public List<GachaDimensionBannerPoolItemFb> pool = [];

    /// <summary>Which part of the pool has chances of its own.</summary>
    public int specialPoolIndex;
    public List<double> specialProbabilities = [];
}

public sealed class GachaDimensionBannerPoolItemFb
{
    public string itemId = "";
    public int weight;
    public int amount;
    public string grade = "";
}
