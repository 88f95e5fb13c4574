using Engine;

/// <summary>A place on a board: one of the first three on their steps, one in the list, or the player's own.</summary>
public sealed partial class LeaderboardEntrySlotUI : Component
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

    /// <param name="place">Null for the dots.</param>
    public void Show(BoardPlace? place)
    {
        whole?.Object.IsOn = place is not null;
        ellipsis?.Object.IsOn = place is null;
        if (place is null)
            return;
        // Only the player himself may be shown without a rank: he is somewhere below all that the board tells.
        rankText?.Value =
            place.Rank >= 1
                ? AnimatedCurrencyDisplay.FormatNumber(place.Rank)
                : Game.Of<Texts>().Get("leaderboard_out_of_top");
        DisplayNameFontApplicator.SetDisplayNameText(displayNameText, place.Name);
        scoreText.Value = place.Score;
        face.Setup(place.Avatar, place.Frame);
        mySelfHighlight?.Object.IsOn = place.IsMine;
    }
}
