namespace Server;

/// <summary>
/// The gifts that come with every <see cref="AstraLevels.ForGift"/> levels. The server reads only these fields; the
/// game reads more from the same file.
/// </summary>
[Folder("astra/rewards")]
public sealed class AstraGifts : ContentRecord
{
    public const string ResourcePath = "AstraRewardTable";

    public List<AstraGift> rewards = [];
}

public sealed class AstraGift
{
    public AstraRewardType rewardType;
    public float value;
}
