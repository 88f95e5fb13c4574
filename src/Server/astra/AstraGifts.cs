namespace Server;

/// <summary>
/// The gifts for each <see cref="AstraLevels.ForGift"/> levels, as far as the server counts with them. The game reads
/// more from the same file.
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
