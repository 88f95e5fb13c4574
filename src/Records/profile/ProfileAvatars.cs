using System.Diagnostics.CodeAnalysis;
using System.Globalization;

/// <summary>
/// The ids of profile pictures, each of which shows a hero in one of his looks: "character_Archer_2".
/// </summary>
public static class ProfileAvatars
{
    const string Prefix = "character_";

    /// <summary>The heroes whose picture a player can choose, in the order in which they are shown.</summary>
    public static readonly IReadOnlyList<PlayerType> Offered =
    [
        PlayerType.Warrior,
        PlayerType.Mage,
        PlayerType.Archer,
        PlayerType.Dwarf,
        PlayerType.E100,
        PlayerType.Dudi,
        PlayerType.Silvia,
        PlayerType.Karon,
        PlayerType.Shaman,
        PlayerType.Shinobi,
        PlayerType.Niv,
    ];

    /// <param name="look">0 is the hero's usual look.</param>
    public static string IdOf(PlayerType hero, int look) =>
        string.Create(CultureInfo.InvariantCulture, $"{Prefix}{hero}_{look}");

    /// <summary>The hero may also stand there as a number.</summary>
    public static bool TryRead([NotNullWhen(true)] string? id, out PlayerType hero, out int look)
    {
        (hero, look) = (default, 0);
        if (id is null || !id.StartsWith(Prefix, StringComparison.Ordinal))
            return false;
        string rest = id[Prefix.Length..];
        int cut = rest.LastIndexOf('_');
        if (
            cut < 1
            || !Enum.TryParse(rest[..cut], out hero)
            || hero is < 0 or >= PlayerType.Total
            || !int.TryParse(rest[(cut + 1)..], NumberStyles.Integer, CultureInfo.InvariantCulture, out look)
        )
            return false;
        look = Math.Max(0, look);
        return true;
    }
}
