using System.Reflection;

namespace Server;

/// <summary>Pieces of heroes lie in the account's bag.</summary>
static class HeroFragments
{
    static readonly IReadOnlyList<(FieldInfo Field, string Name)> _told =
    [
        .. AccountItems
            .In(ItemPlace.Heroes)
            // The snapshot has a field for each.
            .Select(static known => (typeof(CharacterFragmentSnapshotFb).GetField(NameOf(known.Item))!, known.Name)),
    ];

    /// <summary>The heroes whose pieces are drawn.</summary>
    public static IReadOnlyList<PlayerType> Summoned { get; } =
    [.. Enum.GetValues<PlayerType>().Where(static hero => hero < PlayerType.Total)];

    public static ItemIDType ItemOf(PlayerType hero) => AccountItems.PiecesOf(hero)!.Item; // Each hero has pieces.

    /// <summary>The name of these pieces in the snapshot of all pieces.</summary>
    public static string NameOf(ItemIDType fragment) => $"f{$"{fragment}"[1..]}";

    /// <summary>
    /// The one name under which the bag keeps a hero's pieces: "FragmentLuen" and "fragment_luen" are the same ones.
    /// Other things keep the name that they have.
    /// </summary>
    public static string NameInBag(string name) =>
        AccountItems.Find(name) is { Place: ItemPlace.Heroes } pieces ? pieces.Name : name;

    public static CharacterFragmentSnapshotFb Tell(Account account)
    {
        Inventory own = Inventory.Of(account);
        var fragments = new CharacterFragmentSnapshotFb();
        foreach ((FieldInfo field, string name) in _told)
            field.SetValue(fragments, own.items.GetValueOrDefault(name));
        return fragments;
    }
}
