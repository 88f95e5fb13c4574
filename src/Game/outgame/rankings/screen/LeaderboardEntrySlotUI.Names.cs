/// <summary>Members for others, who show an entry as the server has told it.</summary>
public sealed partial class LeaderboardEntrySlotUI
{
    /// <param name="rankOverride">Shown instead of the entry's own rank if it is 1 or more.</param>
    public void Setup(LeaderboardEntryDto entry, bool isMine, int rankOverride) =>
        Show(
            new(
                rankOverride >= 1 ? rankOverride : entry.rank,
                entry.displayName,
                entry.avatarId,
                entry.frameId,
                RankedBoard.Write(entry.scoreText),
                isMine
            )
        );

    /// <summary>Shows the player's own entry. If he has no rank, the label takes its place.</summary>
    public void SetupAsMyOutOfTop(LeaderboardEntryDto entry, string outOfTopLabel, int rankOverride)
    {
        Setup(entry, isMine: true, rankOverride);
        if (rankOverride < 1 && entry.rank < 1)
            rankText?.Value = outOfTopLabel;
    }
}
