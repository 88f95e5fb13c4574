using OutGame.Backend;

/// <summary>
/// One kind of keys to special modes. The save and the server's answers have fields of their own for each, and these
/// are named only here and in <see cref="AccountItems"/>.
/// </summary>
/// <param name="Told">The player's keys, in an answer.</param>
/// <param name="ToldEntries">How often an advertisement has replaced such a key today, in an answer.</param>
/// <param name="Entries">The same in the save.</param>
sealed record KeyKind(
    ItemIDType Item,
    Func<WalletKeyResponse, int> Told,
    Func<WalletKeyResponse, int> ToldEntries,
    CountInSave Entries
)
{
    public static IReadOnlyList<KeyKind> All { get; } =
    [
        new(
            ItemIDType.GoldenKey,
            static told => told.goldenKey,
            static told => told.dailyEventModeAdGoldenKeyCount,
            static own => ref own.dailyEventModeAdGoldenKeyCount
        ),
        new(
            ItemIDType.DimensionKey,
            static told => told.dimensionKey,
            static told => told.dailyEventModeAdDimensionKeyCount,
            static own => ref own.dailyEventModeAdDimensionKeyCount
        ),
        new(
            ItemIDType.RootKey,
            static told => told.rootKey,
            static told => told.dailyEventModeAdRootKeyCount,
            static own => ref own.dailyEventModeAdRootKeyCount
        ),
    ];

    /// <summary>The server's name of such a key.</summary>
    public string Name { get; } = AccountItems.Of(Item)!.Name; // All three have a line there.

    /// <param name="keyType">In any spelling that <see cref="KeyPurse.NameOf"/> knows.</param>
    public static KeyKind? Find(string? keyType)
    {
        string name = KeyPurse.NameOf(keyType);
        return All.FirstOrDefault(kind => kind.Name == name);
    }
}
