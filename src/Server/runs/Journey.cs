namespace Server;

/// <summary>
/// The account's runs and what they have achieved. Devices may play offline and report later, so this also estimates
/// what is possible: a floor takes at least a few seconds, and the time since the last reported floor limits how many
/// new ones are accepted.
/// </summary>
sealed class Journey
{
    /// <summary>How many runs are stored. Stamina isn't enough for more during a week offline.</summary>
    const int Remembered = 64;

    /// <summary>
    /// The runs that haven't ended. The others are stored separately in <see cref="EndedRuns"/>, since this record is
    /// read very often.
    /// </summary>
    public List<Run> runs = [];

    /// <summary>
    /// How many floors were played in all ended runs. A floor with a reward multiplier counts that many times.
    /// </summary>
    public long floorsSeen;

    /// <summary>
    /// Star seeds that ended runs have earned but that haven't been paid yet. It is below zero if some were paid in
    /// advance.
    /// </summary>
    public long rewardLeft;

    /// <summary>Up to which moment the account's time has been used up by floors, in milliseconds since 1970.</summary>
    public long walkedUntil;
    public int deathCount,
        clearCount,
        chapterClearCount,
        highestChapterCleared = -1;
    public List<SaveSnapshotBestSurviveFloorEntry> bestFloors = [];

    /// <summary>Increases with each change of the player's progress.</summary>
    public long version = 1;

    public string Tag => $"{version}";

    public static Journey Of(Account account)
    {
        Journey journey = account.Get<Journey>();
        // The first run may have been played offline, right after the account was created.
        if (journey.walkedUntil == 0)
            journey.walkedUntil = account.MadeAtMs;
        account.BringBack(ref journey.walkedUntil, journey);
        return journey;
    }

    public Run? Find(Account account, string id) =>
        runs.Find(run => run.id == id) ?? account.Get<EndedRuns>().runs.Find(run => run.id == id);

    public void Open(Run run)
    {
        runs.Add(run);
        if (runs.Count > Remembered)
            runs.RemoveAt(0);
    }

    /// <summary>
    /// How many floors there have been on which something could be found: those of all paid runs, as far as there was
    /// time to play them.
    /// </summary>
    public long FloorsSeen(Account account) =>
        // The floor on which the player is standing counts too.
        floorsSeen + OpenFloors(Walkable(account) + 1).Sum(open => (long)open.Floors * open.Run.multiplier);

    /// <summary>Uses up the time that this many floors take at least. False if not enough time has passed.</summary>
    public bool TryWalk(Account account, int floors)
    {
        if (floors > Walkable(account))
            return false;
        walkedUntil = Start(account) + (long)(floors * account.Economy.fastestFloorSeconds * 1000);
        return true;
    }

    /// <param name="floors">How many floors were cleared.</param>
    public void End(Account account, Run run, RunState state, int floors)
    {
        run.state = state;
        run.cleared = 0;
        runs.Remove(run);
        Remember(account, run);
        Count(account, run, floors);
        // This is the floor on which the run has ended.
        if (state != RunState.GivenUp)
            floorsSeen += run.multiplier;
    }

    /// <summary>
    /// Counts the floors of an ended run. The same run may also be continued and ended on another machine; then only
    /// what was better there is added.
    /// </summary>
    public void Count(Account account, Run run, int floors)
    {
        version++;
        if (run.cleared < 0)
            return;
        // The floor on which a run ends isn't counted here: End adds it once.
        floorsSeen += (Math.Min(floors, run.floors - 1) - Math.Min(run.cleared, run.floors - 1)) * run.multiplier;
        rewardLeft += Campaign.StarSeeds(account, run, floors) - Campaign.StarSeeds(account, run, run.cleared);
        run.cleared = floors;
    }

    /// <summary>
    /// Ends all open runs without a reward, since nobody seems to continue them. What a machine without a connection
    /// has won in them still counts when it is reported.
    /// </summary>
    public void EndAll(Account account)
    {
        foreach (Run run in runs.ToArray())
            End(account, run, RunState.Lost, 0);
    }

    /// <summary>Notes the id of a run that must not be started any more.</summary>
    public static void Refuse(Account account, string id) =>
        Remember(account, new Run { id = id, state = RunState.GivenUp });

    public void Survived(int stageType, int floor)
    {
        SaveSnapshotBestSurviveFloorEntry? best = bestFloors.Find(one => one.stageType == stageType);
        if (best is null)
        {
            best = new() { stageType = stageType };
            bestFloors.Add(best);
        }
        best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor);
    }

    /// <summary>Pays star seeds for runs. A device may ask for them before it reports the end of the run.</summary>
    public bool TryTakeReward(Account account, long amount)
    {
        long fromOpenRuns = OpenFloors(Walkable(account))
            .Sum(open => (long)Campaign.StarSeeds(account, open.Run, open.Floors));
        if (amount > rewardLeft + fromOpenRuns)
            return false;
        rewardLeft -= amount;
        return true;
    }

    /// <summary>
    /// How many floors of each open run can have been played, if there was time for this many in all of them together.
    /// </summary>
    IEnumerable<(Run Run, int Floors)> OpenFloors(long walkable)
    {
        long left = walkable;
        foreach (Run run in runs)
        {
            int floors = (int)Math.Min(left, run.floors);
            left -= floors;
            yield return (run, floors);
        }
    }

    static void Remember(Account account, Run run)
    {
        List<Run> ended = account.Get<EndedRuns>().runs;
        ended.Add(run);
        if (ended.Count > Remembered)
            ended.RemoveAt(0);
    }

    long Walkable(Account account) =>
        (long)((account.NowMs - Start(account)) / (account.Economy.fastestFloorSeconds * 1000));

    /// <summary>
    /// The moment from which there is time for new floors. A device that was offline reports several runs at once, so
    /// this is the end of the last floor that was accepted, but at most as long ago as a device may be offline.
    /// </summary>
    long Start(Account account) =>
        Math.Max(walkedUntil, account.NowMs - account.Economy.longestOfflineDays * GameDays.DayMs);
}

/// <summary>The runs that have ended. They are remembered in case a device reports one again.</summary>
sealed class EndedRuns
{
    public List<Run> runs = [];
}
