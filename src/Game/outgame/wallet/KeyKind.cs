using OutGame.Backend;

/// <summary>
/// One kind of keys to special modes. The save and the server's answers have fields of their own for each, and these
/// are named only here and in <see cref="AccountItems"/>.
/// </summary>
/// <param name="Told">The player's keys, in an answer about keys.</param>
/// <param name="ToldWithSatiety">The same in an answer about satiety.</param>
/// <param name="ToldEntries">How often an advertisement has replaced such a key today, in an answer.</param>
/// <param name="Entries">The same in the save.</param>
sealed record KeyKind(
    ItemIDType Item,
    Func<WalletKeyResponse, int> Told,
    Func<WalletSatietyResponse, int> ToldWithSatiety,
    Func<WalletKeyResponse, int> ToldEntries,
    CountInSave Entries
)
{
    public static IReadOnlyList<KeyKind> All { get; } =
    [
        new(
            ItemIDType.GoldenKey,
            static told => told.goldenKey,
            static told => told.goldenKey,
            static told => told.dailyEventModeAdGoldenKeyCount,
            static own => ref own.dailyEventModeAdGoldenKeyCount
        ),
        new(
            ItemIDType.DimensionKey,
            static told => told.dimensionKey,
            static told => told.dimensionKey,
            static told => told.dailyEventModeAdDimensionKeyCount,
            static own => ref own.dailyEventModeAdDimensionKeyCount
        ),
        new(
            ItemIDType.RootKey,
            static told => told.rootKey,
            static told => told.rootKey,
            static told => told.dailyEventModeAdRootKeyCount,
            static own => ref own.dailyEventModeAdRootKeyCount
        ),
    ];

    /// <summary>The server's name of such a key.</summary>
    public string Name { get; } = AccountItems.Of(Item)!.Name; // Each kind has a line there, with its count.

    /// <summary>The player's keys, in the save.</summary>
    public CountInSave Count { get; } = AccountItems.Of(Item)!.Count!; // As above.

    public static KeyKind? Of(ItemIDType item) => All.FirstOrDefault(kind => kind.Item == item);

    /// <summary>
    /// The kind that a text names. That may be the server's name, or "golden_key" or "GoldenKey", which older releases
    /// and other code write.
    /// </summary>
    public static KeyKind? Find(string? name) =>
        name?.Trim() is { } said
            ? All.FirstOrDefault(kind =>
                said == kind.Name || said == AccountItems.Underlined(kind.Item) || said == $"{kind.Item}"
            )
            : null;
}
