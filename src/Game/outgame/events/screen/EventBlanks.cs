using System.Globalization;
using System.Text;
using Engine;

/// <summary>What the blanks in an event's own wording stand for, such as "{cap}".</summary>
/// <param name="balance">How many of its coins the player has.</param>
sealed class EventBlanks(GenericEventStatus status, string coin, long balance)
{
    /// <param name="value">What the page itself would say.</param>
    /// <param name="isOfMinigame">There "{0}" is the most that can be won, and elsewhere the name of the coin.</param>
    public string Fill(string template, string value, bool isOfMinigame)
    {
        if (!template.Contains('{', StringComparison.Ordinal))
            return template;
        TimeSpan left = TimeSpan.FromMilliseconds(
            status.endsAtUtcMs > 0 ? Math.Max(0, status.endsAtUtcMs - DailyResetPolicy.NowUtcMs) : 0
        );
        return new StringBuilder(template)
            .Replace("{0}", isOfMinigame ? $"{status.MinigameDisplayCap}" : coin)
            .Replace("{value}", value)
            .Replace("{currencyName}", coin)
            .Replace("{balance}", Number(balance))
            .Replace("{loginAmount}", Number(status.loginAmount))
            .Replace("{participationAmount}", Number(status.participationAmount))
            .Replace("{current}", Number(status.dailyDropCount))
            .Replace("{cap}", Number(status.dailyDropCap))
            .Replace("{minigameRemaining}", Number(status.minigameRemaining))
            .Replace("{minigameCap}", Number(status.MinigameDisplayCap))
            .Replace("{minigameGranted}", Number(status.MinigameDisplayGranted))
            .Replace("{minigameGrantedTotal}", Number(status.minigameGrantedTotal))
            .Replace("{minigameWeek}", (status.minigameWeekIndex + 1).ToString(CultureInfo.InvariantCulture))
            .Replace("{dropAmount}", Number(status.monsterDropAmount))
            .Replace("{days}", $"{left.Days}")
            .Replace("{hours}", $"{left.Hours:00}")
            .Replace("{minutes}", $"{left.Minutes:00}")
            .Replace("{seconds}", $"{left.Seconds:00}")
            .ToString();
    }

    static string Number(long value) => value.ToString("N0", Texts.Writing);
}
