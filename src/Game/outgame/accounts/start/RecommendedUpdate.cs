using System.Globalization;
using Engine;

namespace OutGame.Boot;

/// <summary>A newer version that nobody must have. It comes up once a week at most.</summary>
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
        bool isKnown =
            long.TryParse(
                Game.Of<KeyValueStore>().GetText(LastShownKey),
                NumberStyles.None,
                CultureInfo.InvariantCulture,
                out long last
            )
            && last > 0;
        return !isKnown || Game.Current.Clock.GetUtcNow().Ticks - last >= _between.Ticks;
    }

    /// <summary>Before it is seen: a game that is closed then has shown it too.</summary>
    public static void NoteShown()
    {
        KeyValueStore settings = Game.Of<KeyValueStore>();
        settings.SetText(LastShownKey, Game.Current.Clock.GetUtcNow().Ticks.ToString(CultureInfo.InvariantCulture));
        settings.Flush();
    }
}
