using Engine;

/// <summary>How long an event still lasts, and what the player has gathered: `event-corners.xml`.</summary>
public sealed class EventCornerTexts : Component
{
    public required Text remainingText,
        ownedText;
    public required Image currencyIcon;

    /// <param name="endsAtUtcMs">0 for an event without an end.</param>
    public void Show(long endsAtUtcMs, long owned)
    {
        long left = endsAtUtcMs - DailyResetPolicy.NowUtcMs;
        if (endsAtUtcMs < 1)
            remainingText.Value = "";
        else if (left <= 0)
            remainingText.Show("UI_Ended_Name");
        else
            remainingText.Show("time.left", new TimeLeft(left));
        ownedText.Value = owned.ToString("N0", Texts.Writing);
    }
}
