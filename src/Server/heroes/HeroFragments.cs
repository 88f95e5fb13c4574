using System.Reflection;

namespace Server;

/// <summary>The fragments with which heroes are unlocked. They are stored in the inventory.</summary>
static class HeroFragments
{
    static readonly IReadOnlyList<(FieldInfo Field, string Name)> _told =
    [
        .. AccountItems
            .In(ItemPlace.Heroes)
            // The snapshot has a field for each of them.
            .Select(static known => (typeof(CharacterFragmentSnapshotFb).GetField(NameOf(known.Item))!, known.Name)),
    ];

    /// <summary>The heroes whose fragments can be drawn.</summary>
    public static IReadOnlyList<PlayerType> Summoned { get; } =
    [.. Enum.GetValues<PlayerType>().Where(static hero => hero < PlayerType.Total)];

    public static ItemIDType ItemOf(PlayerType hero) => AccountItems.PiecesOf(hero)!.Item; // Each hero has some.

    /// <summary>The name of a hero's fragments in the snapshot, "fragmentLuen" for FragmentLuen.</summary>
    public static string NameOf(ItemIDType fragment) => $"f{$"{fragment}"[1..]}";

    /// <summary>
    /// The name under which the inventory stores an item. Fragments of heroes have several spellings, such as
    /// "FragmentLuen" and "fragment_luen", and are stored under only one. All other items keep their names.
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
