using System.Globalization;
using Engine;

namespace OutGame.Boot;

/// <summary>Recommends a newer version that isn't required, once a week at most.</summary>
static class RecommendedUpdate
{
    const string LastShownKey = "m8.recommendedUpdateLastUtcTicks";

    static readonly TimeSpan _between = TimeSpan.FromDays(7);

    public static bool IsDue(StartupGateResult result)
    {
        if (
            string.IsNullOrWhiteSpace(result.RecommendedVersion)
            || StartupGateVersions.Compare(Application.Version, result.RecommendedVersion) >= 0
        )
            return false;
        // Without a readable time it is 0, which is long ago.
        long.TryParse(
            Game.Of<KeyValueStore>().GetText(LastShownKey),
            NumberStyles.None,
            CultureInfo.InvariantCulture,
            out long last
        );
        return Game.Current.Clock.GetUtcNow().Ticks - last >= _between.Ticks;
    }

    /// <summary>Called before the page opens, so that it counts also when the game is closed over it.</summary>
    public static void NoteShown()
    {
        KeyValueStore settings = Game.Of<KeyValueStore>();
        settings.SetText(LastShownKey, Game.Current.Clock.GetUtcNow().Ticks.ToString(CultureInfo.InvariantCulture));
        settings.Flush();
    }
}
