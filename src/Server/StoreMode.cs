namespace Server;

/// <summary>What can be bought for money.</summary>
public enum StoreMode
{
    /// <summary>Nothing. Whoever plays never notices that there could be something.</summary>
    Closed,

    /// <summary>Everything, and nobody pays: for those who build the game.</summary>
    Trial,
}
