/// <summary>Finds the first mistake in a chapter.</summary>
public sealed partial class ChallengeChapterDefinition : IChecked, ICompleted
{
    public bool TryValidate(out string error)
    {
        error = FindMistake() ?? "";
        return error.Length == 0;
    }

    /// <summary>Also checks what only a run needs: the table of levels must hold every level.</summary>
    public bool TryValidateForEntry(out string error)
    {
        // The search for a missing level runs only in a chapter without mistakes, so a mistake is
        // reported first.
        error = FindMistake() ?? FindMissingLevel() ?? "";
        return error.Length == 0;
    }

    /// <summary>
    /// Sorts by Floor, not by the raw field, so a floor of 0 or less takes its place as floor 1.
    /// </summary>
    public void Complete() => checkpoints.Sort(static (one, other) => one.Floor.CompareTo(other.Floor));

    public void Check(ContentCheck check)
    {
        CheckBlanks(check);
        CheckNumbers(check);
        // A missing table or level only warns here, while the same gap makes TryValidateForEntry
        // fail. It isn't looked for while a mistake stands.
        if (FindMistake() is { } mistake)
            check.Mistake(mistake);
        else if (FindMissingLevel() is { } missing)
            check.Warn(missing, nameof(levelTable));
        // Compares the raw floorCount, because FloorCount would already have raised 0 or less to
        // 1.
        foreach (ChallengeChapterSegmentDefinition segment in segments)
            if (segment.floorCount != ChallengeRules.FloorsOfStage)
                check.Warn(
                    $"{segment.segmentId} has {segment.floorCount} floors, but every segment is played over "
                        + $"{ChallengeRules.FloorsOfStage}",
                    nameof(segments)
                );
    }

    /// <summary>
    /// Only Check comes through here. TryValidate and TryValidateForEntry don't test the number in
    /// the id or the upper bound of maxChallengeLevel.
    /// </summary>
    void CheckNumbers(ContentCheck check)
    {
        // The player reads this number in its title, and the list of chapters is in its order.
        int number = ChallengeChapterTitleUi.GetChapterNumber(chapterId.Trim());
        if (number < 2)
            check.Mistake($"\"{chapterId}\" must end with _ and the number of the chapter, from 2", nameof(chapterId));
        else if (
            check
                .AllBefore(this)
                .Any(other => ChallengeChapterTitleUi.GetChapterNumber(other.chapterId.Trim()) == number)
        )
            check.Mistake($"another file has chapter {number}", nameof(chapterId));
        // A run has no higher level, so nobody could win it.
        check.That(maxChallengeLevel <= ChallengeRules.Levels, maxChallengeLevel);
    }

    /// <summary>With a blank too much in its name, a chapter would no longer find its saved progress.</summary>
    void CheckBlanks(ContentCheck check)
    {
        string[] names =
        [
            chapterId,
            displayNameKey,
            leaderboardCategory,
            unlockCondition?.campaignChapterId ?? "",
            .. segments.Select(segment => segment.segmentId),
        ];
        // Reports each such name, where FindMistake stops at its first find.
        foreach (string name in names)
            if (name != name.Trim())
                check.Mistake($"\"{name}\" begins or ends with a blank");
    }

    string? FindMissingLevel()
    {
        if (levelTable is null)
            return $"{chapterId} has no table of levels.";
        // Every level from 1 up needs its own row: with a maximum of 3 and rows for 1 and 3, level
        // 2 is reported. Rows above the maximum are ignored. The check matters because GetRow
        // would quietly answer a missing level with the lowest row.
        for (int level = 1; level <= MaxChallengeLevel; level++)
            if (!levelTable.rows.Exists(row => row.level == level))
                return $"{chapterId}: the table of levels lacks level {level}.";
        return null;
    }

    /// <summary>
    /// The order counts, since only the first mistake is returned and later checks build on earlier
    /// ones. Null means that none was found.
    /// </summary>
    string? FindMistake()
    {
        if (string.IsNullOrWhiteSpace(chapterId))
            return "chapterId is empty.";
        // Must come before the next check, which refuses this id too, but with a message about its
        // letters.
        if (chapterId == ChallengeChapterRuntime.LegacyChapterId)
            return $"{chapterId} is the name of the first chapter.";
        if (!ChallengeChapterRuntime.IsAdditionalChapterId(chapterId))
            return $"{chapterId}: chapterId may be {ChallengeChapterRuntime.MaxChapterIdLength} small letters, digits, "
                + "_ and -, and begins with none of the last two.";
        if (segments.Count == 0)
            return $"{chapterId} has no segments.";
        // Shared by the calls for all segments, so that an id used twice is found across them.
        // Upper and lower case count as different.
        HashSet<string> segmentIds = [];
        for (int i = 0; i < segments.Count; i++)
            if (FindMistake(segments[i], i + 1, segmentIds) is { } mistake)
                return mistake;
        if (maxChallengeLevel < 1)
            return $"{chapterId}: maxChallengeLevel must be 1 or more.";
        // maxChallengeLevel is at least 1 by now, so the range is never empty. Both ends are
        // allowed.
        if (repeatRewardChallengeLevel < 0 || repeatRewardChallengeLevel > maxChallengeLevel)
            return $"{chapterId}: repeatRewardChallengeLevel must lie between 0 and {maxChallengeLevel}.";
        // A chapter without any unlockCondition is caught here as well.
        if (string.IsNullOrWhiteSpace(unlockCondition?.campaignChapterId))
            return $"{chapterId}: unlockCondition names no chapter of the campaign.";
        HashSet<int> floors = [];
        foreach (ChallengeChapterCheckpointDefinition checkpoint in checkpoints)
        {
            // Both sides use the clamped counts. With four segments of 10 floors, checkpoint 40
            // passes and 41 is a mistake.
            if (checkpoint.Floor > TotalFloors)
                return $"{chapterId}: checkpoint {checkpoint.Floor} lies behind the last floor, {TotalFloors}.";
            // Checkpoints with floor 0 and floor 1 clash here, since both mean floor 1.
            if (!floors.Add(checkpoint.Floor))
                return $"{chapterId}: checkpoint {checkpoint.Floor} stands there twice.";
        }
        return null;
    }

    string? FindMistake(ChallengeChapterSegmentDefinition segment, int number, HashSet<string> segmentIds)
    {
        if (segment.stageType == StageType.None)
            return $"{chapterId}: segment {number} has no stage.";
        if (string.IsNullOrWhiteSpace(segment.segmentId))
            return $"{chapterId}: segment {number} has no segmentId.";
        // Starts with the segment's own stage, so an alternative that repeats it counts as named
        // twice.
        HashSet<StageType> stages = [segment.stageType];
        foreach (StageType stage in segment.alternativeStageTypes)
        {
            if (stage == StageType.None)
                return $"{chapterId}: segment {number} may be drawn without a stage.";
            if (!stages.Add(stage))
                return $"{chapterId}: segment {number} names the stage {stage} twice.";
        }
        return segmentIds.Add(segment.segmentId) ? null : $"{chapterId}: two segments are called {segment.segmentId}.";
    }
}
