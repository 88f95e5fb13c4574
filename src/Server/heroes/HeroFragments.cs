using System.Reflection;

namespace Server;

/// <summary>
/// Pieces of heroes lie in the account's bag. "fragmentluen" and "fragment_luen" are the same ones, and later heroes
/// have longer names with theirs in it.
/// </summary>
static class HeroFragments
{
    static readonly IReadOnlyList<FieldInfo> _told = typeof(CharacterFragmentSnapshotFb).GetFields();

    /// <summary>Other spellings under which pieces came into bags, each with the one that counts.</summary>
    public static IReadOnlyDictionary<string, string> Spellings { get; } =
        AccountItems
            .In(ItemPlace.Heroes)
            .SelectMany(static known =>
            {
                string hero = $"{known.Item}"["Fragment".Length..];
                return new[]
                {
                    $"fragment_{hero.ToLowerInvariant()}",
                    $"fragment{hero.ToLowerInvariant()}",
                    $"fragment{hero}",
                }
                    .Where(name => name != known.Name)
                    .Select(name => KeyValuePair.Create(name, known.Name));
            })
            .ToDictionary(StringComparer.Ordinal);

    /// <summary>The heroes whose pieces are drawn.</summary>
    public static IReadOnlyList<PlayerType> Summoned { get; } =
    [.. Enum.GetValues<PlayerType>().Where(static hero => hero < PlayerType.Total)];

    public static ItemIDType ItemOf(PlayerType hero) => AccountItems.PiecesOf(hero)!.Item; // Each hero has pieces.

    /// <summary>The name of these pieces in the snapshot of all pieces.</summary>
    public static string NameOf(ItemIDType fragment) => $"f{$"{fragment}"[1..]}";

    public static CharacterFragmentSnapshotFb Tell(Account account)
    {
        var fragments = new CharacterFragmentSnapshotFb();
        foreach (FieldInfo field in _told)
            field.SetValue(
                fragments,
                (int)Math.Min(int.MaxValue, Own(account, field.Name).Sum(static item => (long)item.Value))
            );
        return fragments;
    }

    /// <summary>Takes so many pieces. False, and all are still there, when they are too few.</summary>
    public static bool TrySpend(Account account, PlayerType hero, int price)
    {
        List<KeyValuePair<string, int>> own = [.. Own(account, NameOf(ItemOf(hero)))];
        if (own.Sum(static item => (long)item.Value) < price)
            return false;
        int missing = price;
        foreach ((string name, int count) in own)
        {
            int taken = Math.Min(missing, count);
            Inventory.Of(account).Add(name, -taken);
            missing -= taken;
        }
        return true;
    }

    static IEnumerable<KeyValuePair<string, int>> Own(Account account, string fragment) =>
        Inventory
            .Of(account)
            .items.Where(item =>
                item.Key.Split('|')
                    .Any(part =>
                        part.Replace("_", "", StringComparison.Ordinal)
                            .Equals(fragment, StringComparison.OrdinalIgnoreCase)
                    )
            );
}
