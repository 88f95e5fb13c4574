/*
 * Answers for a later chapter from two sources: the definition says which levels, floors and
 * checkpoints there are, and ChallengeChapterProgressService says what the player has reached.
 * Those answers come from what was last told, so ReadProgress must run to renew them.
 */
using Engine;

/// <summary>A chapter of the challenge after the first. The server keeps how far the player came there.</summary>
sealed record LaterChallenge(ChallengeChapterDefinition Chapter) : ChallengeEntry
{
    public override string Id => Chapter.chapterId;

    /// <summary>
    /// The limit is applied here because GetSelectedLevel ignores its maxLevel. With 12 told and a
    /// maximum of 10, this gives 10.
    /// </summary>
    public override int HighestOpenLevel =>
        Math.Min(
            ChallengeChapterProgressService.GetSelectedLevel(Id, Chapter.MaxChallengeLevel),
            Chapter.MaxChallengeLevel
        );

    public override Task ReadProgress() => ChallengeChapterProgressService.ReadAsync(Chapter);

    public override int BestFloorOn(int level) =>
        ChallengeChapterProgressService.GetBestFloor(Id, level, Chapter.TotalFloors);

    /// <summary>
    /// A checkpoint without rewards gets no line, and of several rewards only the first is shown.
    /// With floor 20 claimed, the lines for floors 10 and 20 count as taken, and that for 30
    /// doesn't.
    /// </summary>
    public override IReadOnlyList<ModeRewards.Line> RewardsOn(int level)
    {
        int claimed = ChallengeChapterProgressService.GetClaimedThrough(Id, level, Chapter.TotalFloors);
        return
        [
            .. Chapter
                .Checkpoints.Where(static checkpoint => checkpoint.Rewards.Count > 0)
                .Select(checkpoint => new ModeRewards.Line(
                    checkpoint.Rewards[0].itemType,
                    checkpoint.Rewards[0].amount,
                    checkpoint.Floor,
                    checkpoint.Floor <= claimed
                )),
        ];
    }

    protected override bool TryChooseStages()
    {
        // The content check only warns of a level that the chapter's table lacks.
        if (Chapter.TryValidateForEntry(out string mistake))
            return StageManager.Instance.Segments.Prepare(Chapter, forceReset: true);
        Log.Warning("[ChallengeChapter] the chapter can't be played: " + mistake);
        return false;
    }
}
