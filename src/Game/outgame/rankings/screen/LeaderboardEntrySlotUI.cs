using System.Globalization;
using Engine;

/// <summary>A place on a board: one of the first three on their steps, one in the list, or the player's own.</summary>
public sealed class LeaderboardEntrySlotUI : Component
{
    /// <summary>Left out where the step says it.</summary>
    public Text? rankText;
    public required Text displayNameText,
        scoreText;
    public required UserProfileImageView face;

    /// <summary>Seen around the player himself.</summary>
    public Box? mySelfHighlight;

    /// <summary>In its place stands only that others were left out.</summary>
    public Box? whole,
        ellipsis;

    /// <param name="rankOverride">1 or more, where the place is known better than by the entry.</param>
    public void Setup(LeaderboardEntryDto? entry, bool isMine, int rankOverride = 0)
    {
        if (whole is not null)
            whole.Object.IsOn = true;
        if (ellipsis is not null)
            ellipsis.Object.IsOn = false;
        int rank = rankOverride >= 1 ? rankOverride : entry?.rank ?? 0;
        if (rankText is not null)
            rankText.Value = rank >= 1 ? AnimatedCurrencyDisplay.FormatNumber(rank) : "";
        DisplayNameFontApplicator.SetDisplayNameText(displayNameText, entry?.displayName);
        scoreText.Value = Written(entry?.scoreText);
        face.Setup(entry?.avatarId, entry?.frameId);
        if (mySelfHighlight is not null)
            mySelfHighlight.Object.IsOn = isMine && entry is not null;
    }

    /// <summary>
    /// A place that is known is told, however far down it is. Only where there is none the label says so.
    /// </summary>
    public void SetupAsMyOutOfTop(LeaderboardEntryDto entry, string outOfTopLabel, int rankOverride)
    {
        Setup(entry, isMine: true, rankOverride);
        if (rankOverride < 1 && entry.rank < 1 && rankText is not null)
            rankText.Value = outOfTopLabel;
    }

    public void ShowEllipsis()
    {
        if (whole is not null)
            whole.Object.IsOn = false;
        if (ellipsis is not null)
            ellipsis.Object.IsOn = true;
    }

    /// <summary>A number is read as the player's language writes it. The server has one form for all.</summary>
    static string Written(string? score) =>
        long.TryParse(score, NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out long number)
            ? number.ToString("N0", Texts.Writing)
            : score ?? "";
}
