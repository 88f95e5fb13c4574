using System.Collections.Frozen;

namespace Server;

/// <summary>
/// Knows what a developer gives himself to try something out. It has no limit and uses up nothing that can be found.
/// From everybody else it is refused, also where the same could have been found.
/// </summary>
static class Cheats
{
    const string Key = "cheat:";

    /// <summary>The reasons that the developer panel gives, and the screens to try things in.</summary>
    static readonly FrozenSet<string> _reasons = FrozenSet.Create(
        StringComparer.Ordinal,
        "cheat",
        "cheat_meta_fill",
        "Cheat_HiddenMine",
        "tryout"
    );

    public static bool IsOne(string reason, string wish) =>
        _reasons.Contains(reason) || wish.StartsWith(Key, StringComparison.Ordinal);
}
