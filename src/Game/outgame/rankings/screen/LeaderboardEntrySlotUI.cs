using System.Globalization;
using Engine;

/// <summary>A place on a board: one of the first three on their steps, one in the list, or the player's own.</summary>
public sealed class LeaderboardEntrySlotUI : Component
{
    /// <summary>Null on the three steps, which show their ranks themselves.</summary>
    public Text? rankText;
    public required Text displayNameText,
        scoreText;
    public required UserProfileImageView face;

    /// <summary>Marks the player's own entry.</summary>
    public Box? mySelfHighlight;

    /// <summary>A row shows either a whole entry or dots for those that were left out.</summary>
    public Box? whole,
        ellipsis;

    /// <param name="rankOverride">Shown instead of the entry's own rank if it is 1 or more.</param>
    public void Setup(LeaderboardEntryDto entry, bool isMine, int rankOverride)
    {
        whole?.Object.IsOn = true;
        ellipsis?.Object.IsOn = false;
        int rank = rankOverride >= 1 ? rankOverride : entry.rank;
        rankText?.Value = rank >= 1 ? AnimatedCurrencyDisplay.FormatNumber(rank) : "";
        DisplayNameFontApplicator.SetDisplayNameText(displayNameText, entry.displayName);
        scoreText.Value = Written(entry.scoreText);
        face.Setup(entry.avatarId, entry.frameId);
        mySelfHighlight?.Object.IsOn = isMine;
    }

    /// <summary>
    /// Shows the player's own entry, however far down he is. If he has no rank, the label takes its place.
    /// </summary>
    public void SetupAsMyOutOfTop(LeaderboardEntryDto entry, string outOfTopLabel, int rankOverride)
    {
        Setup(entry, isMine: true, rankOverride);
        if (rankOverride < 1 && entry.rank < 1)
            rankText?.Value = outOfTopLabel;
    }

    public void ShowEllipsis()
    {
        whole?.Object.IsOn = false;
        ellipsis?.Object.IsOn = true;
    }

    /// <summary>Writes a number in the way of the player's language, since the server has one form for all.</summary>
    static string Written(string score) =>
        long.TryParse(score, NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out long number)
            ? number.ToString("N0", Texts.Writing)
            : score;
}
