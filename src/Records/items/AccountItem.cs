/// <summary>Something that an account can own, or a hero in a run.</summary>
/// <param name="Name">As saves, requests and answers call it there.</param>
/// <param name="Count">
/// The field of the save that counts it. Without one, it has an entry of its own in the bag.
/// </param>
/// <param name="Others">Other names that it has, in any spelling.</param>
public sealed record AccountItem(
    ItemIDType Item,
    ItemPlace Place,
    string Name,
    CountInSave? Count = null,
    params IReadOnlyList<string> Others
)
{
    /// <summary>For pieces of a hero: which one.</summary>
    public PlayerType? Hero { get; init; }

    /// <summary>The name of the place in the server's answers.</summary>
    public string Channel =>
        Place switch
        {
            ItemPlace.Wallet or ItemPlace.Pass => "wallet",
            ItemPlace.Keys => "walletkey",
            ItemPlace.Collection => "persistent",
            _ => "inventory",
        };
}

public delegate ref int CountInSave(ServerAuthorityData own);

/// <summary>Where an item lies.</summary>
public enum ItemPlace
{
    /// <summary>The hero carries it loose, until his run ends.</summary>
    Run,
    Wallet,

    /// <summary>Keys to special modes.</summary>
    Keys,

    /// <summary>Food, coins and pieces that are collected.</summary>
    Collection,
    Bag,

    /// <summary>Pieces of heroes. They lie in the bag, but answers about heroes hold them too.</summary>
    Heroes,

    /// <summary>Points for the pass are no currency, but they are written like one.</summary>
    Pass,

    /// <summary>Each batch ends at another time.</summary>
    Batches,
}
