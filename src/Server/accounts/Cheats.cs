using System.Collections.Frozen;

namespace Server;

/// <summary>
/// Recognises gains that the developer panel grants. Developers may take any amount, and it isn't counted against what
/// can be found in the game. Other accounts are refused, even if they could have found the same thing.
/// </summary>
static class Cheats
{
    const string Key = "cheat:";

    /// <summary>The reasons that the developer panel and the try-out screens send.</summary>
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
