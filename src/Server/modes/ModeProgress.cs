namespace Server;

/// <summary>The account's progress in the special modes.</summary>
static class ModeProgress
{
    /// <summary>
    /// The highest level that the player may enter. In most modes it is the one above the highest level won; in
    /// Stardust it follows from the gifts of Astra.
    /// </summary>
    public static int HighestOpen(Account account, GameModeType mode) =>
        Math.Min(
            mode == GameModeType.Stardust
                ? Math.Max(1, Astra.StardustLevel(account))
                : Won(account.Get<SpecialModes>(), mode) + 1,
            HighestOf(account, mode)
        );

    /// <summary>Whether the player may enter this mode at all.</summary>
    public static bool IsOpen(Account account, GameModeType mode)
    {
        if (account.IsDeveloper)
            return true;
        bool hasStar = mode != GameModeType.Stardust || Astra.StardustLevel(account) > 0;
        return hasStar && Campaign.HighestNormal(account) + 1 >= (TableOf(account, mode)?.fromStage ?? 0);
    }

    public static bool HasWon(Account account, GameModeType mode, int level) =>
        level >= 1 && level <= Won(account.Get<SpecialModes>(), mode);

    /// <summary>
    /// The highest open level of the classic challenge, and the highest floor reached there. The server only knows
    /// every tenth floor for certain, namely the last checkpoint paid; how far the player came beyond it is what the
    /// device reports.
    /// </summary>
    /// <returns>Both are 0 for a player who has never played it.</returns>
    public static (int Level, int Floor) FarthestInChallenge(Account account, int saidFloor)
    {
        int level = HighestOpen(account, GameModeType.Classic),
            paidFloor = account.Get<SpecialModes>().PaidFloor(level);
        bool hasPlayed = account
            .Get<EventEntries>()
            .entries.Exists(entry => entry.mode == GameModeType.Classic && entry.level == level);
        int nextCheckpoint = account
            .Economy.classicCheckpoints.Where(one => one.floor > paidFloor)
            .Select(static one => one.floor)
            .DefaultIfEmpty(paidFloor + 1)
            .Min();
        int floor = hasPlayed ? Math.Clamp(saidFloor, paidFloor, nextCheckpoint - 1) : paidFloor;
        return level == 1 && floor == 0 ? default : (level, floor);
    }

    public static void Win(Account account, GameModeType mode, int level)
    {
        SpecialModes modes = account.Get<SpecialModes>();
        if (Won(modes, mode) >= level)
            return;
        if (WonLevels.Of(mode) is { } own)
            own.Stored(modes) = level;
        Journey.Of(account).version++;
    }

    /// <summary>Notes up to which floor a level of the classic challenge has been paid.</summary>
    /// <returns>The star gems for checkpoints that hadn't been paid before.</returns>
    public static int TakeCheckpoints(Account account, int level, int floor)
    {
        SpecialModes modes = account.Get<SpecialModes>();
        SaveSnapshotClassicCheckpointClaimEntry? known = modes.classicCheckpoints.Find(one =>
            one.challengeLevel == level
        );
        if (known is null)
        {
            known = new() { challengeLevel = level };
            modes.classicCheckpoints.Add(known);
        }
        int before = known.claimedThroughFloor;
        known.claimedThroughFloor = Math.Max(before, floor);
        Journey.Of(account).version++;
        return account
            .Economy.classicCheckpoints.Where(one => one.floor > before && one.floor <= floor)
            .Sum(one => one.starGems);
    }

    /// <summary>Tells all of it, at each start of a game.</summary>
    public static void Tell(Account account, SaveSnapshotServerFields fields)
    {
        SpecialModes modes = account.Get<SpecialModes>();
        foreach (WonLevels own in WonLevels.All)
            own.TellAtStart(fields, own.Stored(modes), HighestOpen(account, own.Mode));
        fields.classicCheckpointClaimedThrough = modes.classicCheckpoints;
        fields.hasClassicCheckpointClaimedThrough = true;
        fields.challengeBestFloors = modes.challengeBestFloors;
        fields.hasChallengeBestFloors = true;
    }

    /// <summary>Tells of the mode that has paid, so that the game opens its next level at once.</summary>
    public static void Tell(Account account, RunClaimEventRewardResponse answer)
    {
        if (Requests.Named<GameModeType>(answer.mode) is not { } mode)
            return;
        SpecialModes modes = account.Get<SpecialModes>();
        WonLevels.Of(mode)?.TellWithReward(answer, Won(modes, mode), HighestOpen(account, mode));
        if (mode != GameModeType.Classic)
            return;
        answer.progressClassicCheckpointClaimedThroughAfter = modes.PaidFloor(answer.level);
        answer.progressChallengeBestFloorAfter = modes
            .challengeBestFloors.Find(one => one.challengeLevel == answer.level)
            ?.bestFloor1Based
            ?? 0;
    }

    public static List<StageReward> Rewards(Account account, GameModeType mode, int level) =>
        LevelsOf(account, mode).Find(row => row.level == level)?.clearRewards ?? [];

    static int HighestOf(Account account, GameModeType mode) =>
        LevelsOf(account, mode).Select(static row => row.level).Append(1).Max();

    static List<ModeLevel> LevelsOf(Account account, GameModeType mode) => TableOf(account, mode)?.rows ?? [];

    static ModeLevels? TableOf(Account account, GameModeType mode) =>
        account.Content.All<ModeLevels>().FirstOrDefault(table => table.mode == mode);

    static int Won(SpecialModes modes, GameModeType mode) => WonLevels.Of(mode)?.Stored(modes) ?? 0;
}
