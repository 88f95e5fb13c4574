namespace Server;

/// <summary>What the server sells for real money.</summary>
public enum StoreMode
{
    /// <summary>Nothing is sold, and the game shows no trace of a store.</summary>
    Closed,

    /// <summary>Everything can be bought, but no money is taken. For developers.</summary>
    Trial,
}
